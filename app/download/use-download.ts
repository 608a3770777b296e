import { useCallback, useEffect, useRef, useState } from "react";
import { downloadFile } from "../service/download.ts";

export interface DownloadNotices {
  onStart?: (url: string) => void;
  onEnd?: (url: string, success: boolean) => void;
}

export interface Downloads {
  /** Whether this address is on its way; without one, whether any is. */
  isDownloading: (url?: string) => boolean;
  downloadingUrls: ReadonlySet<string>;
  /** `downloadFile` of the service, but never twice at once; rejects when it fails. */
  downloadFile: typeof downloadFile;
}

/** The downloads that one component starts. */
export function useDownload(notices: DownloadNotices = {}): Downloads {
  const [downloadingUrls, setUrls] = useState<ReadonlySet<string>>(new Set());
  // A second press may come before the next render.
  const current = useRef(downloadingUrls);
  const told = useRef(notices);
  useEffect(() => {
    told.current = notices;
  });

  const isDownloading = useCallback(
    (url?: string) => (url ? current.current.has(url) : current.current.size > 0),
    [],
  );
  const download = useCallback<typeof downloadFile>(
    async (url, fileName, isDirectlyDownload = true) => {
      const change = (next: ReadonlySet<string>) => {
        current.current = next;
        setUrls(next);
      };
      if (isDownloading(url)) {
        console.warn(`"${url}" is being downloaded already`);
        return;
      }
      change(new Set([...current.current, url]));
      told.current.onStart?.(url);
      try {
        await downloadFile(url, fileName, isDirectlyDownload);
        told.current.onEnd?.(url, true);
      } catch (error) {
        console.error(`"${url}" was not downloaded`, error);
        told.current.onEnd?.(url, false);
        throw error;
      } finally {
        change(new Set([...current.current].filter((one) => one !== url)));
      }
    },
    [isDownloading],
  );
  return { isDownloading, downloadingUrls, downloadFile: download };
}
