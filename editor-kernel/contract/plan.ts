/** What must be decoded when: the engine's answer for a draft, as plain records. */

import type { VideoAssetModel } from "#draft";
import type { SecondsRange } from "./measures.ts";

export interface DecodeProjects {
  main: DecodeProject;
  /** By the id of the main-track clip that a template stands in for, as text, in the engine's order. */
  templates: Map<string, DecodeProject>;
}

export interface DecodeProject {
  frameRate: number;
  videoAssets: DecodeVideoAsset[];
  /** Media with an address and source range of their own. */
  videoMaterials: DecodeMaterial[];
}

/**
 * An asset that is seen between two frame points: seconds × frame rate, rounded to 6 decimals, so
 * that the end of one clip equals the start of the next exactly.
 */
export interface DecodeVideoAsset {
  assetId: string;
  inPoint: number;
  outPoint: number;
}

export interface DecodeMaterial extends DecodeVideoAsset {
  assetType: DecodeAssetType;
  path: string;
  /** Source seconds. */
  clipRangeStart: number;
  clipRangeEnd: number;
}

export enum DecodeAssetType {
  kDecodeAssetTypeUnknown = 0,
  kDecodeAssetTypeVideo = 1,
  kDecodeAssetTypeImage = 2,
  kDecodeAssetTypeAudio = 3,
}

/** One span of a source that is seen or heard, with the place it has on the timeline. */
export interface DecodeTimespan {
  /** The wrapper's `path`, else the inner one: a web address or a path in the engine's file system. */
  assetPath: string;
  /** Id of the asset as text. */
  referenceId: string;
  /** Source seconds, widened where a transition shows more of the source. */
  assetClipRange: SecondsRange;
  /** Timeline seconds. */
  playRange: SecondsRange;
  isSingleImage: boolean;
  onMainTrack: boolean;
}

/** A decoded picture of an asset at a time. */
export interface DecodedImageUnit {
  /** Id of the asset as text; followed by "_bg_video" for the picture behind the asset. */
  referenceId: string;
  /** Set for the background video of a template only. */
  onMainTrack: boolean;
  /** Source seconds that the picture shows. */
  assetPts: number;
}

/** Where the medium of an asset is read from: its stream address, else its file; "" for none. */
export function mediaAddress(asset: { path?: string; base?: { base?: VideoAssetModel } }): string {
  return asset.path || asset.base?.base?.path || "";
}
