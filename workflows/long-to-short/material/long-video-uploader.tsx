import { useEffect, useState } from "react";
import { secondToTime } from "#app";
import { useTranslation } from "#i18n";
import { QIconComponent } from "#ui";
import { VideoPreviewModal } from "../../preview/video-preview-modal.tsx";
import { FileCard } from "../../upload/file-card.tsx";
import { FileDropArea } from "../../upload/file-drop-area.tsx";
import { LONG_VIDEO_TYPES } from "./long-video-file.ts";
import type { LongVideoItem } from "./use-long-video.ts";

interface LongVideoUploaderProps {
  item?: LongVideoItem;
  isDisabled?: boolean;
  onFile: (file: File) => void;
  onDelete: () => void;
}

/** Takes one film, and shows how far it is. */
export function LongVideoUploader({
  item,
  isDisabled = false,
  onFile,
  onDelete,
}: LongVideoUploaderProps) {
  const { t } = useTranslation();
  const [preview, setPreview] = useState<string>();
  // Does nothing to an address that isn't local.
  useEffect(() => () => URL.revokeObjectURL(preview ?? ""), [preview]);
  if (!item || item.status === "reject") {
    return (
      <FileDropArea
        accept={LONG_VIDEO_TYPES}
        onFile={onFile}
        hint={t("only supports mp4、mov, video length up to 60 minutes")}
        dropPrompt={t("Drag here to upload")}
        error={item?.error && t(item.error)}
        disabled={isDisabled}
      />
    );
  }
  const { name, duration, thumbnail, source, error } = item;
  return (
    <div className="flex flex-col gap-1">
      <FileCard
        name={name}
        detail={duration > 0 ? secondToTime(duration / 1000, false) : undefined}
        thumbnail={thumbnail}
        onDelete={onDelete}
        onPreview={source ? () => setPreview(addressOf(source)) : undefined}
        isFailed={item.status === "error"}
        disabled={isDisabled}
      >
        {item.status !== "completed" && <UploadState {...item} />}
      </FileCard>
      {error && (
        <p role="alert" className="text-negative text-xs">
          {t(error)}
        </p>
      )}
      {!source && (
        <p className="text-foreground-tertiary text-xs">
          {t(
            "Using video you don’t own may violate copyright laws. By continuing, you confirm this is your own original content.",
          )}
        </p>
      )}
      {preview && (
        <VideoPreviewModal src={preview} title={name} onClose={() => setPreview(undefined)} />
      )}
    </div>
  );
}

const addressOf = (source: File | string) =>
  typeof source === "string" ? source : URL.createObjectURL(source);

/** Lies over the picture until the film is there. */
function UploadState({ status, progress = 0 }: LongVideoItem) {
  if (status === "error") {
    return <QIconComponent name="lumora_common_system_imagegenerationfailed" size={20} />;
  }
  return (
    <>
      <QIconComponent name="lumora_common_system_loading02" size={16} className="animate-spin" />
      {status === "uploading" && `${Math.round(progress)}%`}
    </>
  );
}
