import { useCallback } from "react";
import { useDownload, useErrorToast } from "#app";
import { fileNameOf } from "./file-name.ts";

interface DownloadableResult {
  url: string;
  title: string;
  format?: string;
}

/** Downloads chosen results one after another. The first that fails ends the batch, with a notice. */
export function useResultDownloads() {
  const { downloadFile, isDownloading } = useDownload();
  const showError = useErrorToast();
  const downloadAll = useCallback(
    async (results: readonly DownloadableResult[]) => {
      try {
        for (const result of results) await downloadFile(result.url, fileNameOf(result));
      } catch (error) {
        showError(error);
      }
    },
    [downloadFile, showError],
  );
  return { downloadAll, isDownloading: isDownloading() };
}
