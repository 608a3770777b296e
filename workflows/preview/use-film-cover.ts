import { useEffect, useState } from "react";
import { getVideoFrameCover } from "./frame-covers.ts";

/** The cover of a film, or else a picture of the film as soon as there is one. */
export function useFilmCover(filmUrl = "", coverUrl = ""): string | undefined {
  const [frame, setFrame] = useState({ filmUrl, url: "" });
  useEffect(() => {
    if (coverUrl || !filmUrl) return;
    let isGone = false;
    void getVideoFrameCover(filmUrl).then((url) => {
      if (!isGone) setFrame({ filmUrl, url });
    });
    return () => {
      isGone = true;
    };
  }, [filmUrl, coverUrl]);
  const frameUrl = frame.filmUrl === filmUrl ? frame.url : "";
  return coverUrl || frameUrl || undefined;
}
