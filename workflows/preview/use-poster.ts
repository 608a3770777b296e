import { useEffect, useState } from "react";
import { getVideoFrameCover } from "./frame-covers.ts";

/** The cover, or else a picture of the film as soon as there is one. */
export function usePoster(src: string, coverUrl: string | undefined): string | undefined {
  const [frame, setFrame] = useState({ src, url: "" });
  useEffect(() => {
    if (coverUrl) return;
    let isGone = false;
    void getVideoFrameCover(src).then((url) => !isGone && setFrame({ src, url }));
    return () => {
      isGone = true;
    };
  }, [src, coverUrl]);
  return coverUrl || (frame.src === src && frame.url) || undefined;
}
