import { useEffect, useEffectEvent, useId, useState } from "react";
import { formatFileSize, LanguageOptions, MaxVideoFileDuration, MaxVideoFileSize } from "#app";
import { useTranslation } from "#i18n";
import { QIconComponent, SimpleSelect } from "#ui";
import { FileCard } from "../upload/file-card.tsx";
import type { CaptionFileInfo } from "./file-info.ts";
import { useFilmUpload } from "./use-film-upload.ts";
import { VideoUploader } from "./video-uploader.tsx";

export interface CaptionOptions {
  /** The film, once the service has it. */
  fileInfo?: CaptionFileInfo;
  /** One of `LanguageOptions`. */
  lang: string;
}

interface OptionsViewProps {
  onChange: (options: CaptionOptions) => void;
  /** While a job is made of what was chosen. */
  disabled?: boolean;
}

/** Takes the film and the language that is spoken in it; tells every change of them. */
export function OptionsView({ onChange, disabled }: OptionsViewProps) {
  const { t } = useTranslation();
  const { upload, error, take, remove } = useFilmUpload();
  const [lang, setLang] = useState<string>(LanguageOptions[0].value);
  const languageLabel = useId();

  const fileInfo = upload?.progress === "completed" ? upload.fileInfo : undefined;
  const report = useEffectEvent(onChange);
  useEffect(() => report({ fileInfo, lang }), [fileInfo, lang]);

  return (
    <div className="flex flex-col gap-5">
      <section className="flex flex-col gap-2">
        <h3 className="font-medium text-sm">{t("Upload video")}</h3>
        {upload ? (
          <FileCard
            name={upload.fileInfo.file_name}
            detail={formatFileSize(upload.fileInfo.size)}
            thumbnail={upload.fileInfo.thumbnail_url}
            onDelete={remove}
            disabled={disabled}
          >
            {upload.progress !== "completed" && (
              <>
                <QIconComponent
                  name="lumora_common_system_loading02"
                  size={16}
                  className="animate-spin"
                />
                {upload.progress === "parsing" ? t("Parsing") : `${Math.round(upload.progress)}%`}
              </>
            )}
          </FileCard>
        ) : (
          <VideoUploader
            maxSize={MaxVideoFileSize}
            maxDuration={MaxVideoFileDuration}
            invalidMessage={error && t(error)}
            onUploaded={(film) => void take(film)}
          />
        )}
      </section>
      <section className="flex flex-col gap-2">
        <h3 id={languageLabel} className="font-medium text-sm">
          {t("Language in this video")}
        </h3>
        <SimpleSelect
          aria-labelledby={languageLabel}
          placeholder={t("Select language")}
          options={LanguageOptions}
          value={lang}
          onValueChange={setLang}
          disabled={disabled}
        />
      </section>
    </div>
  );
}
