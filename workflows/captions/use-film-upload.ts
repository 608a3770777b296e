import { useState } from "react";
import { getErrorInfoWithError, projectUploadComplete, uploadFile, useSingleUpload } from "#app";
import type { SourceText } from "#i18n";
import type { FilmFile } from "../upload/read-film.ts";
import type { CaptionFileInfo } from "./file-info.ts";

interface FilmUpload {
  fileInfo: CaptionFileInfo;
  /** Percent stored, until the service looks at the film. */
  progress: number | "parsing" | "completed";
}

/** Uploads the film of one project at a time. */
export function useFilmUpload() {
  const [upload, setUpload] = useState<FilmUpload>();
  const [error, setError] = useState<SourceText>();
  const { start, cancel } = useSingleUpload();

  const take = async (film: FilmFile) => {
    const fileInfo = provisionalInfo(film);
    const show = (progress: FilmUpload["progress"]) => setUpload({ fileInfo, progress });
    setError(undefined);
    show(0);
    try {
      const project = await start(async (abortController) => {
        const place = await uploadFile(
          film.file,
          { scene: "project_source" },
          { abortController, onProgress: show },
        );
        show("parsing");
        return projectUploadComplete({ project_id: place.businessId, file_name: place.filename });
      });
      if (!project) return;
      const { project_id, file_name = fileInfo.file_name, media_info } = project;
      const completed = { ...fileInfo, project_id, file_name, ...media_info };
      setUpload({ fileInfo: completed, progress: "completed" });
    } catch (failure) {
      console.error(`"${film.file.name}" was not uploaded`, failure);
      setUpload(undefined);
      const { text = "Failed to upload video, please try again later" } =
        getErrorInfoWithError(failure);
      setError(text);
    }
  };

  const remove = () => {
    cancel();
    setUpload(undefined);
    setError(undefined);
  };
  return { upload, error, take, remove };
}

const provisionalInfo = ({ file, duration, coverUrl }: FilmFile): CaptionFileInfo => ({
  project_id: "",
  file_name: file.name,
  file_path: "",
  url: "",
  width: 0,
  height: 0,
  size: file.size,
  duration,
  thumbnail_url: coverUrl,
});
