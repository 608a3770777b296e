import { getVideoInfo } from "#app";

/** By the film's address. */
const covers = new Map<string, Promise<string>>();

/** A picture of a film, for where it has no cover; empty when none can be taken. */
export function getVideoFrameCover(videoUrl: string): Promise<string> {
  const known = covers.get(videoUrl);
  if (known) return known;
  const cover = getVideoInfo(videoUrl).then(
    ({ thumbnail }) => thumbnail,
    (error) => {
      console.warn(`No picture of "${videoUrl}" could be taken`, error);
      covers.delete(videoUrl);
      return "";
    },
  );
  covers.set(videoUrl, cover);
  return cover;
}

/** Forgets all pictures taken so far. Those that are shown stay. */
export function releaseVideoFrameCovers(): void {
  covers.clear();
}
