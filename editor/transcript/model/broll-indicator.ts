import type { TrackKind } from "../../model/track-model.ts";

/** Sound effect, picture, video over the film, emoji. */
export type BrollType = "audio" | "photo" | "video" | "emoji";

export type MaterialType = "MATERIAL_TYPE_AUDIO" | "MATERIAL_TYPE_IMAGE" | "MATERIAL_TYPE_VIDEO";

/** `assetId` of a mark whose clip is still to be made. */
export const PENDING_ASSET_ID = Number.MIN_SAFE_INTEGER;

/** The mark on a word for material that starts where the word is spoken. */
export interface BrollIndicator {
  brollType: BrollType;
  mediaType: MaterialType;
  trackPosition: {
    trackType: BrollTrackKind;
    /** Index of the track within its kind when the clip was placed; find the clip by `assetId`. */
    track: number;
    assetId: number;
    /** Start of the clip on the timeline, in seconds. */
    startTime: number;
  };
}

/** Marks by the key of their word, as they are stored. */
export type BrollMarks = Record<string, unknown[]>;

/** The kinds of tracks that hold marked clips. */
export const BrollTrackTypes = ["video", "sticker", "audio"] as const satisfies TrackKind[];
export type BrollTrackKind = (typeof BrollTrackTypes)[number];

export function isBrollIndicator(entry: unknown): entry is BrollIndicator {
  if (typeof entry !== "object" || entry === null || !("trackPosition" in entry)) return false;
  const position = entry.trackPosition;
  return typeof position === "object" && position !== null && "assetId" in position;
}
