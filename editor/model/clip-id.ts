import type { ClipType, TrackClip, TrackKind, TrackModel } from "./track-model.ts";
import { tracksOf } from "./track-model.ts";

interface ClipAddress {
  trackType: TrackKind;
  trackIndex: number;
  /** Position in the track. */
  clipIndex: number;
  clipType: ClipType;
}

/** The address of a clip; valid until the track that it points into changes. */
export class ClipId implements ClipAddress {
  readonly trackType: TrackKind;
  readonly trackIndex: number;
  readonly clipIndex: number;
  readonly clipType: ClipType;
  /** The same for equal addresses. */
  readonly key: string;

  constructor({ trackType, trackIndex, clipIndex, clipType }: ClipAddress) {
    this.trackType = trackType;
    this.trackIndex = trackIndex;
    this.clipIndex = clipIndex;
    this.clipType = clipType;
    this.key = `${trackType}_${trackIndex}_${clipIndex}_${clipType}`;
  }

  equals(other: ClipId): boolean {
    return this.key === other.key;
  }

  isIn(ids: readonly ClipId[]): boolean {
    return ids.some(({ key }) => key === this.key);
  }
}

/** The clip at an address; nothing when the track has changed since and has no such clip any more. */
export function clipAt(model: TrackModel, id: ClipAddress): TrackClip | undefined {
  const clip = tracksOf(model, id.trackType)[id.trackIndex]?.[id.clipIndex];
  return clip?.type === id.clipType ? clip : undefined;
}

/** Where a clip lies now. */
export function findClip(
  model: TrackModel,
  trackType: TrackKind,
  assetId: number,
): ClipId | undefined {
  for (const [trackIndex, track] of tracksOf(model, trackType).entries()) {
    const clipIndex = track.findIndex(({ base }) => base.base.id === assetId);
    if (clipIndex >= 0)
      return new ClipId({ trackType, trackIndex, clipIndex, clipType: track[clipIndex].type });
  }
  return undefined;
}
