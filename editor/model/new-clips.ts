/**
 * New clips. Their key frames hold a placement alone: masks and colour values that change nothing would
 * be most of what each edit sends to the engine.
 */

import type { AssetTransform, Size } from "#draft";
import { ModelUtility } from "#editor-kernel/draft";
import { roundTime } from "./film-time.ts";
import type { RawMaterial } from "./raw-material.ts";
import { MIN_CLIP_DURATION } from "./time-grid.ts";
import type {
  ClipSource,
  FilmClip,
  SoundClip,
  StickerClip,
  TextClip,
  TimeRange,
} from "./track-model.ts";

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
export function newMainClip({ url, width, height, duration }: Film): FilmClip {
  return filmClip("video", url, { width, height }, newSource(0, duration));
}

interface NewText extends TimeRange {
  text: string;
  /** Percent of the frame's height. */
  positionY: number;
  fontId: string;
  /** Line height, percent of the frame's shorter side. */
  scale: number;
}

export function newTextClip(
  { text, positionY, fontId, scale, startTime, endTime }: NewText,
  type: TextClip["type"],
): TextClip {
  const source = newSource(startTime, roundTime(endTime - startTime));
  const textInfo = {
    text,
    fontId,
    textColor: 0xffffff,
    textColorAlpha: 100,
    alignType: ModelUtility.TEXT_ALIGN_TYPE_CENTER,
  };
  const assetTransform = { positionX: 50, positionY, scaleX: scale, scaleY: scale };
  const compInfo = { layerInfos: [{ textInfo }] };
  return { type, base: { base: source, compInfo, propertyKeyFrames: [{ assetTransform }] } };
}

/** A video or picture over the film. */
export function newOverlayClip(material: RawMaterial, startTime: number): FilmClip {
  const type = material.mediaType === "MATERIAL_TYPE_VIDEO" ? "video" : "image";
  const source = newSource(startTime, material.duration);
  const clip = filmClip(type, material.previewHls.url, material, source);
  return { ...clip, name: material.materialName };
}

export function newStickerClip(material: RawMaterial, startTime: number): StickerClip {
  const { width: outputWidth, height: outputHeight, duration } = material;
  const base = newSource(startTime, duration);
  const propertyKeyFrames = [{ assetTransform: centred(STICKER_SCALE) }];
  return {
    type: "image",
    path: material.previewHls.url,
    name: material.materialName,
    base: { base, duration, outputWidth, outputHeight, propertyKeyFrames },
  };
}

export function newSoundClip(
  material: RawMaterial,
  startTime: number,
  length = material.duration,
): SoundClip {
  const { audioInfo, previewHls, materialName, volume = 1, duration } = material;
  return {
    type: "audio",
    path: audioInfo?.url ?? previewHls.url,
    name: materialName,
    base: { base: newSource(startTime, duration, length), volume },
  };
}

/**
 * Adds a piece of music after those that the track holds. It ends with the film, or plays in full when
 * there is no film left under it.
 */
export function appendMusicTrackClip(
  track: SoundClip[],
  material: RawMaterial,
  projectDuration: number,
): void {
  const startTime = track.at(-1)?.base.base.displayRange.endTime ?? 0;
  const room = projectDuration - startTime;
  const length = room >= MIN_CLIP_DURATION ? Math.min(room, material.duration) : material.duration;
  track.push(newSoundClip(material, startTime, length));
}

/** An emoji as large as the frame would hide the speaker. */
const STICKER_SCALE = 30;

function centred(scale: number): AssetTransform {
  return { positionX: 50, positionY: 50, scaleX: scale, scaleY: scale };
}

function filmClip(
  type: FilmClip["type"],
  path: string,
  { width: outputWidth, height: outputHeight }: Size,
  base: ClipSource,
): FilmClip {
  const propertyKeyFrames = [{ assetTransform: centred(100) }];
  const paddingAreaOptions = ModelUtility.createDefaultPaddingAreaOptions();
  return {
    type,
    path,
    base: { base, outputWidth, outputHeight, volume: 1, propertyKeyFrames, paddingAreaOptions },
  };
}

function newSource(startTime: number, duration: number, length = duration): ClipSource {
  return {
    id: ModelUtility.generateAssetId(),
    duration,
    clipRange: { startTime: 0, endTime: length },
    displayRange: { startTime, endTime: roundTime(startTime + length) },
  };
}
