import type { ProjectSprite } from "#app/contract";
import type { BMVideoProjectModel } from "#draft";
import type { AspectRatio } from "../state/model.ts";
import { toCome } from "../to-come.ts";
import type { AudioInfo, SpriteSheet, TrackModel } from "./track-model.ts";

/** The service's record of the film's sheets of small pictures; without `urls` entries there are none yet. */
export type SpriteRecord = Partial<ProjectSprite> & { urls: string[] };

/** Takes the path of an asset and gives the one to write. */
export type PathConverter = (path: string) => string;

/** A stored draft, sorted by tracks. */
export function draft2TrackModel(
  draft: BMVideoProjectModel,
  sprite: SpriteRecord,
  waveformUrl?: string,
): TrackModel {
  return toCome(draft, sprite, waveformUrl);
}

/** The draft for the preview, a save or an export. It shares nothing that the kernel writes into. */
export function trackModel2Draft(
  model: TrackModel,
  aspectRatio?: AspectRatio,
  pathConverters: PathConverter[] = [],
): BMVideoProjectModel {
  return toCome(model, aspectRatio, pathConverters);
}

export function formatSpriteInfo(sprite: SpriteRecord): SpriteSheet[] {
  return toCome(sprite);
}

export function formatAudioInfo(waveformUrl?: string): AudioInfo {
  return { audioWaveformUrl: waveformUrl };
}
