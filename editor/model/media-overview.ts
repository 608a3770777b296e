/**
 * Thumbnails and waveform of the film. They come after the project is opened and are no edit: no step of
 * the history is made for them, and no Undo takes them away.
 */

import type { FilmClip, TrackModel } from "./track-model.ts";
import { sealModel, trackKinds } from "./track-model.ts";

export type MediaOverview = Pick<FilmClip, "spriteInfo" | "audioInfo">;

/** Whether two models hold the same edit. */
export function isSameEdit(a: TrackModel, b: TrackModel): boolean {
  return trackKinds.every((kind) =>
    kind === "main" ? isSameFilm(a.main, b.main) : a[kind] === b[kind],
  );
}

function isSameFilm(a: FilmClip[][], b: FilmClip[][]): boolean {
  const clips = a.flat();
  const others = b.flat();
  return (
    a.length === b.length &&
    clips.length === others.length &&
    clips.every((clip, index) => clip.base === others[index].base)
  );
}

/** The model with these thumbnails and this waveform; the same object where it has them. */
export function withMediaOverview(model: TrackModel, overview: MediaOverview): TrackModel {
  const { spriteInfo, audioInfo } = overview;
  const isShown = (clip: FilmClip) =>
    clip.spriteInfo === spriteInfo && clip.audioInfo === audioInfo;
  // Until there are any, nothing can be missing.
  if ((!spriteInfo && !audioInfo) || model.main.flat().every(isShown)) return model;
  const main = model.main.map((track) =>
    track.map((clip) => (isShown(clip) ? clip : { ...clip, ...overview })),
  );
  return sealModel({ ...model, main });
}
