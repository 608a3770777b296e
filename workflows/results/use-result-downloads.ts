import { useDownload } from "#app";

interface DownloadableResult {
  url: string;
  title: string;
  format?: string;
}

/** Downloads chosen results one after another. */
export function useResultDownloads() {
  const { downloadFile, isDownloading } = useDownload();
  const downloadAll = async (results: readonly DownloadableResult[]) => {
    for (const { url, title, format } of results) {
      await downloadFile(url, `${title}.${format || "mp4"}`);
    }
  };
  return { downloadAll, isDownloading: isDownloading() };
}
