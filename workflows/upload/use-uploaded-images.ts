import { useCallback, useEffect, useEffectEvent, useRef, useState } from "react";
import {
  fetchPicture,
  getImageInfo,
  isValidFileType,
  newUploadId,
  type PictureWay,
  type UploadItem,
  type UploadOwner,
  UploadQueue,
  useLatest,
} from "#app";
import { useTranslation } from "#i18n";

/** A picture of a list. */
export interface UploadedPicture extends Omit<UploadItem, "errMsg"> {
  /** Why it was refused or failed, in the user's language. */
  errMsg?: string;
  /** A local address, and the size in pixels. */
  originUrl?: string;
  width?: number;
  height?: number;
  /** Where the stored picture can be seen. */
  remoteUrl?: string;
}

export interface UploadedImagesOptions extends UploadOwner {
  /** Media types as a file input takes them. */
  accept: string;
  maxNumber: number;
  /** Before a picture is sent. False and a text refuse it; the text says why. */
  onBeforeUpload?: (picture: UploadedPicture & { file: File }) => boolean | string | undefined;
  /** Once a picture is stored. May answer a secure address to show. */
  onUploadComplete?: (picture: UploadedPicture) => unknown;
  onImagesChange?: (pictures: readonly UploadedPicture[]) => void;
}

/** The pictures of a list that is uploaded one after another. */
export function useUploadedImages(options: UploadedImagesOptions) {
  const { t } = useTranslation();
  const latest = useLatest({ ...options, t });
  const [images, showImages] = useState<readonly UploadedPicture[]>([]);
  /** Why the last pictures were not added. */
  const [error, setError] = useState<string>();
  // Several changes may come before the next render.
  const list = useRef(images);

  const setImages = useCallback((next: readonly UploadedPicture[]) => {
    list.current = next;
    showImages(next);
  }, []);
  const change = useCallback(
    (id: string, update: Partial<UploadedPicture>) => {
      const failed = update.errMsg ? { originUrl: undefined } : undefined;
      setImages(
        list.current.map((one) => {
          if (one.id !== id) return one;
          if (failed) release(one);
          return { ...one, ...update, ...failed };
        }),
      );
    },
    [setImages],
  );

  const [queue] = useState(
    () =>
      new UploadQueue({
        scene: options.scene,
        sessionId: options.sessionId,
        onChange(id, { errMsg, ...update }) {
          if (errMsg) change(id, { ...update, errMsg: latest.current.t(errMsg) });
          else change(id, update);
        },
        async onStored(id) {
          const picture = list.current.find((one) => one.id === id);
          const address = picture && (await latest.current.onUploadComplete?.(picture));
          if (typeof address === "string" && address.startsWith("https://")) {
            change(id, { remoteUrl: address });
          }
        },
      }),
  );
  useEffect(
    () => () => {
      queue.clear();
      for (const picture of list.current) release(picture);
    },
    [queue],
  );
  const report = useEffectEvent(() => options.onImagesChange?.(images));
  // biome-ignore lint/correctness/useExhaustiveDependencies: told with each change.
  useEffect(() => report(), [images]);

  /** Lists pictures before their files are there, if there is room for all of them. */
  const announce = (names: string[]) => {
    const { maxNumber } = options;
    const isTooMany = list.current.length + names.length > maxNumber;
    setError(
      isTooMany ? t({ text: "up to {maxNumber} images", params: { maxNumber } }) : undefined,
    );
    if (isTooMany) return [];
    const added = names.map(
      (name): UploadedPicture => ({ id: newUploadId(), name, status: "preparing", progress: 0 }),
    );
    setImages([...list.current, ...added]);
    return added.map(({ id }) => ({ id, signal: queue.announce(id) }));
  };

  /** Refuses a file, or finds out how to show it. Answers whether it may be uploaded. */
  const check = async (id: string, file: File, signal: AbortSignal): Promise<boolean> => {
    const isKnown = isValidFileType(file, latest.current.accept);
    const info = isKnown ? await getImageInfo(file) : undefined;
    if (signal.aborted) {
      if (info) URL.revokeObjectURL(info.originUrl);
      return false;
    }
    change(id, { file, ...info });
    if (!info) {
      refuse(id, t("Unsupported formats"));
      return false;
    }
    const picture = list.current.find((one) => one.id === id);
    const verdict = picture && latest.current.onBeforeUpload?.({ ...picture, file });
    if (verdict !== false && typeof verdict !== "string") return true;
    refuse(id, verdict || t("Unsupported formats"));
    return false;
  };
  const refuse = (id: string, errMsg: string) => {
    queue.remove(id);
    change(id, { status: "error", errMsg });
  };

  const add = async (files: readonly File[]) => {
    const announced = announce(files.map(({ name }) => name));
    const checked = await Promise.all(
      announced.map(async ({ id, signal }, index) => {
        const file = files[index];
        return file && (await check(id, file, signal)) ? [{ id, file }] : [];
      }),
    );
    await queue.add(checked.flat());
  };

  const addAddress = async (address: string, way: PictureWay) => {
    const name = `${way}-image.png`;
    const [announced] = announce([name]);
    if (!announced) return;
    const { id, signal } = announced;
    try {
      const file = await fetchPicture(address, name, signal);
      if (await check(id, file, signal)) await queue.add([{ id, file }]);
    } catch (failure) {
      if (signal.aborted) return;
      console.error(`Failed to fetch ${way} image:`, failure);
      refuse(
        id,
        way === "pasted" ? t("Failed to paste image") : t("Failed to process dropped image"),
      );
    }
  };

  const remove = (id: string) => {
    setError(undefined);
    queue.remove(id);
    for (const one of list.current) if (one.id === id) release(one);
    setImages(list.current.filter((one) => one.id !== id));
  };

  /** Puts other pictures in the place of all there are. */
  const reset = (next: readonly UploadedPicture[]) => {
    setError(undefined);
    for (const { id } of list.current) remove(id);
    setImages(next);
  };

  return { images, error, add, addAddress, remove, reset };
}

function release({ originUrl }: UploadedPicture) {
  if (originUrl) URL.revokeObjectURL(originUrl);
}
