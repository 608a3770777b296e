import { useEffect, useEffectEvent, useRef } from "react";
import { pictureAddressIn } from "./picture-sources.ts";
import { useFileDrop } from "./use-file-drop.ts";

/** How a picture of another page came, which is also a part of its file's name. */
export type PictureWay = "dropped" | "pasted";

interface PictureTakers {
  onFiles: (files: File[]) => void;
  onAddress: (address: string, way: PictureWay) => void;
  /** False leaves pictures alone that are dragged in out of a page. */
  takesDraggedAddresses?: boolean;
}

/** For a box that takes pictures by drop, and by paste while the pointer is over it. */
export function usePictureSources({
  onFiles,
  onAddress,
  takesDraggedAddresses = true,
}: PictureTakers) {
  const { isDraggedOver, dropEvents } = useFileDrop((data) => {
    const address = takesDraggedAddresses && pictureAddressIn(data);
    if (data.files.length > 0) onFiles([...data.files]);
    else if (address) onAddress(address, "dropped");
  });

  const isPointedAt = useRef(false);
  const paste = useEffectEvent((event: ClipboardEvent) => {
    if (!isPointedAt.current || !event.clipboardData) return;
    const pictures = [...event.clipboardData.files].filter(({ type }) => type.startsWith("image/"));
    const address = pictureAddressIn(event.clipboardData);
    // A pasted text is for the field that is being written in.
    if (pictures.length === 0 && !address) return;
    event.preventDefault();
    if (pictures.length > 0) onFiles(pictures);
    else if (address) onAddress(address, "pasted");
  });
  useEffect(() => {
    const listener = (event: ClipboardEvent) => paste(event);
    document.addEventListener("paste", listener);
    return () => document.removeEventListener("paste", listener);
  }, []);

  return {
    isDraggedOver,
    boxEvents: {
      ...dropEvents,
      onPointerEnter() {
        isPointedAt.current = true;
      },
      onPointerLeave() {
        isPointedAt.current = false;
      },
    },
  };
}
