import { useEffect, useRef, useState } from "react";
import { useTranslation } from "#i18n";
import { useFollowedValue } from "#ui";
import { isValidFileType } from "../lib/files.ts";
import { useLatest } from "../lib/use-latest.ts";
import { toast } from "../toast.ts";
import { uploadFailure } from "../upload/upload-failure.ts";
import { type UploadOwner, uploadFile } from "../upload/upload-file.ts";
import { useSingleUpload } from "../upload/use-single-upload.ts";
import { fetchPicture } from "./picture-sources.ts";
import type { PictureWay } from "./use-picture-sources.ts";

export interface UploadedImage {
  /** The storage key. */
  filePath: string;
  /** A local address is released once the box shows another picture, or none. */
  url: string;
  width: number;
  height: number;
}

/** False and a text refuse a picture; the text says why. */
type Verdict = boolean | string | undefined | null;

export interface PictureRules extends UploadOwner {
  accept: string;
  /** The owner's picture. A change of it replaces what is shown. */
  src?: string;
  /** Before anything is sent. */
  onBeforeUpload?: (file: File) => Verdict | Promise<Verdict>;
  /** After the file is stored. May answer a secure address to show; else the local file is shown. */
  onUploadComplete?: (stored: { id: string; key: string }) => unknown;
  /** Once the picture can be shown. */
  onAfterUpload?: (size: { width: number; height: number }) => Verdict | Promise<Verdict>;
  /** Gets null when the box has lost its picture, or is about to take another. */
  onSrcChange?: (image: UploadedImage | null) => void;
  onUploadError?: (error: unknown) => void;
}

/** Why a picture is not taken, as the user reads it. */
class Refused extends Error {}

/** Takes one picture at a time: checks it, stores it and finds out how to show it. */
export function usePictureUpload(rules: PictureRules) {
  const { t } = useTranslation();
  const latest = useLatest(rules);
  const [shown, show] = useFollowedValue(rules.src ?? "");
  /** An empty text is an error without words. */
  const [error, setError] = useState<string>();
  const [progress, setProgress] = useState(0);
  const { isUploading, start, cancel } = useSingleUpload();
  const localAddress = useRef("");
  // A picture that the owner brings while another is stored is the later one.
  useEffect(() => {
    if (rules.src) cancel();
  }, [rules.src, cancel]);

  const empty = () => {
    URL.revokeObjectURL(localAddress.current);
    show("");
    latest.current.onSrcChange?.(null);
  };

  const store = async (file: File, abortController: AbortController): Promise<UploadedImage> => {
    const { signal } = abortController;
    const ask = async (verdict: Verdict | Promise<Verdict>) => {
      const answer = await verdict;
      signal.throwIfAborted();
      if (answer === false || typeof answer === "string") throw new Refused(answer || "");
    };

    await ask(latest.current.onBeforeUpload?.(file));
    if (!isValidFileType(file, latest.current.accept)) throw new Refused(t("Unsupported formats"));
    setProgress(10);
    const { key, businessId } = await uploadFile(file, latest.current, {
      abortController,
      onProgress: (percent) => setProgress(30 + percent / 2),
    });
    const address = await latest.current.onUploadComplete?.({ id: businessId, key });
    signal.throwIfAborted();
    setProgress(100);

    const isSecure = typeof address === "string" && address.startsWith("https://");
    const url = isSecure ? address : URL.createObjectURL(file);
    try {
      const size = await sizeOf(url);
      signal.throwIfAborted();
      if (!size) {
        // Its owner has noted the stored file already.
        latest.current.onSrcChange?.(null);
        throw new Refused(t("Unsupported formats"));
      }
      await ask(latest.current.onAfterUpload?.(size));
      return { filePath: key, url, ...size };
    } catch (failure) {
      URL.revokeObjectURL(url);
      throw failure;
    }
  };

  const take = async (file: File) => {
    empty();
    setError(undefined);
    setProgress(0);
    try {
      const image = await start((abortController) => store(file, abortController));
      if (!image) return;
      localAddress.current = image.url;
      show(image.url);
      latest.current.onSrcChange?.(image);
    } catch (failure) {
      if (failure instanceof Refused) return setError(failure.message);
      setError(t(uploadFailure(failure, "upload failed, please try again")));
      latest.current.onUploadError?.(failure);
    }
  };

  const takeAddress = async (address: string, way: PictureWay) => {
    setProgress(0);
    try {
      const file = await start(({ signal }) => fetchPicture(address, `${way}-image.png`, signal));
      if (file) await take(file);
    } catch (failure) {
      console.error(`Failed to fetch ${way} image:`, failure);
      // The owner may still wait for an upload that this picture has ended.
      if (!shown) latest.current.onSrcChange?.(null);
      if (way === "pasted") toast.error(t("Failed to paste image"));
      else setError(t("Failed to process dropped image"));
    }
  };

  const remove = () => {
    cancel();
    empty();
  };

  return { shown, error, progress, isUploading, take, takeAddress, remove };
}

async function sizeOf(address: string): Promise<{ width: number; height: number } | undefined> {
  const image = new Image();
  image.src = address;
  try {
    await image.decode();
    return { width: image.naturalWidth, height: image.naturalHeight };
  } catch {
    return undefined;
  }
}
