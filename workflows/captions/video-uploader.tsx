import { useState } from "react";
import { useSingleUpload } from "#app";
import { useTranslation } from "#i18n";
import { FileDropArea } from "../upload/file-drop-area.tsx";
import { FILM_TYPES, type FilmFile, type FilmLimits, readFilm } from "../upload/read-film.ts";

interface VideoUploaderProps extends FilmLimits {
  /** Why the last film didn't arrive. */
  invalidMessage?: string;
  /** Gets a film that may be uploaded. */
  onUploaded: (film: FilmFile) => void;
}

/** Takes a film that can be captioned. */
export function VideoUploader({ invalidMessage, onUploaded, ...limits }: VideoUploaderProps) {
  const { t } = useTranslation();
  const [isRefused, setRefused] = useState(false);
  // Of two films that are looked into, the later counts, and none once the dialog is closed.
  const { start } = useSingleUpload();
  const take = async (file: File) => {
    setRefused(false);
    try {
      const film = await start(() => readFilm(file, limits));
      if (film) onUploaded(film);
    } catch (error) {
      console.warn(`"${file.name}" can't be captioned`, error);
      setRefused(true);
    }
  };
  const message = [
    isRefused && t("Supported video formats: MP4, MOV. Max duration: 30 min. Max file size: 1GB."),
    invalidMessage,
  ];
  return (
    <FileDropArea
      accept={FILM_TYPES}
      onFile={(file) => void take(file)}
      error={message.filter(Boolean).join(" ") || undefined}
    />
  );
}
