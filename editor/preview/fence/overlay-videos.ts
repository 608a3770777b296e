/** The films over the main one, as elements from which single pictures are taken. */

import { blockmere } from "../engine/blockmere.ts";

const elements = new Map<string, HTMLVideoElement>();

/** The element of a clip's film, made when it is first asked for. */
export function getOverlayVideo(path: string): HTMLVideoElement {
  const known = elements.get(path);
  // After a failure it never tries again by itself.
  if (known && !known.error) return known;
  const video = document.createElement("video");
  // Without it the picture couldn't be copied.
  video.crossOrigin = "anonymous";
  video.muted = true;
  video.preload = "auto";
  video.src = blockmere.getAbsoluteUrl(path);
  elements.set(path, video);
  return video;
}

/** Drops the elements of films that aren't used any more. */
export function syncOverlayVideos(paths: readonly string[]): void {
  for (const [path, video] of elements) {
    if (paths.includes(path)) continue;
    elements.delete(path);
    video.removeAttribute("src");
    video.load();
  }
}

export function clearOverlayVideos(): void {
  syncOverlayVideos([]);
}
