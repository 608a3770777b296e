import { useCallback, useEffect, useRef, useState } from "react";
import { isUploadCanceled } from "./is-upload-canceled.ts";

/** The work of one attempt: checks, the upload itself, and what follows it. */
type UploadWork<Result> = (abortController: AbortController) => Promise<Result>;

interface SingleUpload {
  isUploading: boolean;
  /**
   * Starts an attempt, which ends the one before. Answers nothing when it was given up, and rejects
   * when it failed.
   */
  start: <Result>(work: UploadWork<Result>) => Promise<Result | undefined>;
  /** Gives up the attempt under way, as leaving the page does. */
  cancel: () => void;
}

/** For a box that holds one file: at most one attempt is under way, and no other reports back. */
export function useSingleUpload(): SingleUpload {
  const [isUploading, setUploading] = useState(false);
  const current = useRef<AbortController>(null);

  const cancel = useCallback(() => {
    current.current?.abort();
    current.current = null;
    setUploading(false);
  }, []);
  useEffect(() => cancel, [cancel]);

  const start = useCallback(
    async <Result>(work: UploadWork<Result>) => {
      cancel();
      const own = new AbortController();
      current.current = own;
      setUploading(true);
      try {
        const result = await work(own);
        return own.signal.aborted ? undefined : result;
      } catch (error) {
        if (own.signal.aborted || isUploadCanceled(error)) return undefined;
        throw error;
      } finally {
        // An attempt that was given up ends later than the next one starts.
        if (current.current === own) {
          current.current = null;
          setUploading(false);
        }
      }
    },
    [cancel],
  );
  return { isUploading, start, cancel };
}
