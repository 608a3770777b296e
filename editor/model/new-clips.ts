import { toCome } from "../to-come.ts";
import type { RawMaterial } from "./raw-material.ts";
import type { FilmClip, SoundClip, TextClip } from "./track-model.ts";

export interface Film {
  /** Address of the film. */
  url: string;
  /** In pixels. */
  width: number;
  height: number;
  /** In seconds. */
  duration: number;
}

/** The whole film as one clip of the main track. */
export function newMainClip(film: Film): FilmClip {
  return toCome(film);
}

export interface NewText {
  text: string;
  startTime: number;
  endTime: number;
  /** Percent of the frame's height. */
  positionY: number;
  fontId: string;
  /** Line height, percent of the frame's shorter side. */
  scale: number;
}

export function newTextClip(text: NewText, type: TextClip["type"]): TextClip {
  return toCome(text, type);
}

/** Adds a piece of music after those that the track holds; it ends with the film if there is room. */
export function appendMusicTrackClip(
  track: SoundClip[],
  material: RawMaterial,
  projectDuration: number,
): void {
  toCome(track, material, projectDuration);
}
