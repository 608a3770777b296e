import { useState } from "react";
import { uploadFailure, uploadFile, useSingleUpload } from "#app";
import type { SourceText } from "#i18n";
import type { LongVideoDescriptor } from "../options/long-to-short-config.ts";
import { readLongVideo } from "./long-video-file.ts";

/** What the box shows. */
export interface LongVideoItem {
  /** "reject" is for a file that isn't uploaded. */
  status: "preparing" | "uploading" | "completed" | "error" | "reject";
  name: string;
  /** In milliseconds. */
  duration: number;
  /** Address of a picture. */
  thumbnail?: string;
  /** Percent stored. */
  progress?: number;
  /** Why it was refused or failed. */
  error?: SourceText;
  /** What a preview plays: a chosen file, or the address of a sample. */
  source?: File | string;
}

/** Holds one film, which is uploaded or comes from elsewhere. */
export function useLongVideo(
  sessionId: string,
  /** Called when the film is complete, and without one when it goes. */
  onVideoUpload: (video?: LongVideoDescriptor) => void,
) {
  const [item, show] = useState<LongVideoItem>();
  const { isUploading, start, cancel } = useSingleUpload();

  const take = async (file: File) => {
    const read = await start(() => readLongVideo(file));
    if (!read) return;
    const { error, ...facts } = read;
    const film = { ...facts, name: file.name, source: file };
    if (error) {
      show({ ...film, status: "reject", error });
      return;
    }
    show({ ...film, status: "preparing" });
    try {
      const place = await start((abortController) =>
        uploadFile(
          file,
          { scene: "long2short", sessionId },
          {
            abortController,
            onProgress(progress) {
              if (!abortController.signal.aborted) show({ ...film, status: "uploading", progress });
            },
          },
        ),
      );
      if (!place) return;
      show({ ...film, status: "completed" });
      onVideoUpload({
        file_id: place.businessId,
        file_bs_key: place.key,
        title: file.name,
        duration: facts.duration,
      });
    } catch (failure) {
      console.error(`"${file.name}" was not uploaded`, failure);
      const error = uploadFailure(failure, "An error occurred while uploading the file.");
      show({ ...film, status: "error", error });
    }
  };

  const resetVideo = () => {
    cancel();
    show(undefined);
    onVideoUpload();
  };
  return { item, show, isUploading, take: (file: File) => void take(file), resetVideo };
}
