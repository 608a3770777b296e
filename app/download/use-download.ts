import { useCallback, useRef, useState } from "react";
import { useLatest } from "../lib/use-latest.ts";
import { downloadFile } from "../service/download.ts";

export interface DownloadNotices {
  onStart?: (url: string) => void;
  onEnd?: (url: string, success: boolean) => void;
}

export interface Downloads {
  /** Whether an address is being downloaded; without one, whether any is. */
  isDownloading: (url?: string) => boolean;
  downloadingUrls: ReadonlySet<string>;
  /** Ignores an address that is being downloaded already. Rejects when the download fails. */
  downloadFile: typeof downloadFile;
}

/** The downloads of one component. */
export function useDownload(notices: DownloadNotices = {}): Downloads {
  const latest = useLatest(notices);
  const [downloadingUrls, setDownloadingUrls] = useState<ReadonlySet<string>>(new Set());
  // A second press may come before the next render.
  const running = useRef(downloadingUrls);

  const isDownloading = useCallback(
    (url?: string) => (url ? running.current.has(url) : running.current.size > 0),
    [],
  );

  const download = useCallback<typeof downloadFile>(
    async (url, ...rest) => {
      const change = (urls: Iterable<string>) => {
        running.current = new Set(urls);
        setDownloadingUrls(running.current);
      };
      if (isDownloading(url)) {
        console.warn(`"${url}" is being downloaded already`);
        return;
      }
      change([...running.current, url]);
      latest.current.onStart?.(url);
      try {
        await downloadFile(url, ...rest);
        latest.current.onEnd?.(url, true);
      } catch (error) {
        console.error(`"${url}" was not downloaded`, error);
        latest.current.onEnd?.(url, false);
        throw error;
      } finally {
        change([...running.current].filter((other) => other !== url));
      }
    },
    [isDownloading, latest],
  );

  return { isDownloading, downloadingUrls, downloadFile: download };
}
