/**
 * Thumbnails and waveform of the film. They come after the project is opened and are no edit: no step of
 * the history is made for them, and no Undo takes them away.
 */

import type { FilmClip, TrackModel } from "./track-model.ts";
import { sealModel, trackKinds } from "./track-model.ts";

/** Whether two models hold the same edit. */
export function isSameEdit(a: TrackModel, b: TrackModel): boolean {
  return trackKinds.every((kind) =>
    kind === "main" ? isSameFilm(a.main, b.main) : a[kind] === b[kind],
  );
}

function isSameFilm(a: FilmClip[][], b: FilmClip[][]): boolean {
  const [clips, others] = [a.flat(), b.flat()];
  return (
    a.length === b.length &&
    clips.length === others.length &&
    clips.every((clip, index) => clip.base === others[index].base)
  );
}

/** An earlier model with the thumbnails and waveform of the present one. */
export function keepMediaOverview(earlier: TrackModel, present: TrackModel): TrackModel {
  const shown = present.main.flat()[0];
  if (!shown) return earlier;
  const { spriteInfo, audioInfo } = shown;
  const isShown = (clip: FilmClip) =>
    clip.spriteInfo === spriteInfo && clip.audioInfo === audioInfo;
  if (earlier.main.flat().every(isShown)) return earlier;
  const main = earlier.main.map((track) =>
    track.map((clip) => (isShown(clip) ? clip : { ...clip, spriteInfo, audioInfo })),
  );
  return sealModel({ ...earlier, main });
}
