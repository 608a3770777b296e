import {
  BMAssetMediaType,
  type BMVideoProjectModel,
  PaddingAreaOptionsType,
  POSITIONING_COVER,
  pictureSize,
  type Size,
} from "#draft";
import { chooseShots, type Material } from "./shots.ts";
import { captionsOf } from "./spoken-sentences.ts";

/** A sentence with the sound of its voice. */
export interface SpokenSentence {
  text: string;
  address: string;
  /** In seconds. */
  duration: number;
}

const { ASSET_MEDIA_TYPE_VIDEO, ASSET_MEDIA_TYPE_STATIC_IMAGE } = BMAssetMediaType;
const POSITIONING_FIT = 3;
/** A picture that would lose more of itself is shown whole, over a blurred copy. */
const LEAST_VISIBLE = 0.5;
const blurredCopy = {
  currentType: PaddingAreaOptionsType.FRAME,
  currentFrameBlurOptions: { type: 1, gaussianBlurRadius: 0.03 },
};

const captionLook = {
  textColor: 0xffffff,
  textColorAlpha: 100,
  alignType: 1,
  thickness: true,
  lineSpace: 25,
  stroke: [{ color: 0x000000, width: 14 }],
};
/** In percent of the frame's shorter side. */
const CAPTION_SIZE = 5.2;
/** Where the middle of a caption lies, in percent of the frame's height. */
const captionPlace = { upright: 76, wide: 84 };

/** A film in which a voice says the sentences, each with its caption, over the materials. */
export function buildFilmDraft(
  sentences: readonly SpokenSentence[],
  materials: readonly Material[],
  frame: Size,
): BMVideoProjectModel {
  let lastId = 0;
  const baseOf = (start: number, length: number, from = 0) => ({
    id: ++lastId,
    duration: from + length,
    clipRange: { startTime: from, endTime: from + length },
    displayRange: { startTime: start, endTime: start + length },
  });
  const positionY = frame.height > frame.width ? captionPlace.upright : captionPlace.wide;
  const captionTransform = { positionX: 50, positionY, scaleX: CAPTION_SIZE, scaleY: CAPTION_SIZE };

  const lengths = sentences.map(({ duration }) => duration);
  const trackAssets = chooseShots(lengths, materials).map(({ material, start, length, from }) => ({
    path: material.address,
    mediaType: material.duration > 0 ? ASSET_MEDIA_TYPE_VIDEO : ASSET_MEDIA_TYPE_STATIC_IMAGE,
    base: {
      base: baseOf(start, length, from),
      positioningMethod:
        visiblePart(material, frame) < LEAST_VISIBLE ? POSITIONING_FIT : POSITIONING_COVER,
      paddingAreaOptions: blurredCopy,
      // Only the voice is heard.
      volume: 0,
      speed: 1,
    },
  }));

  let time = 0;
  const audioAssets = [];
  const compTextAssets = [];
  for (const { text, address, duration } of sentences) {
    const sound = { base: baseOf(time, duration), volume: 1, speed: 1 };
    audioAssets.push({ path: address, base: sound });
    for (const caption of captionsOf(text, frame, CAPTION_SIZE)) {
      const length = caption.share * duration;
      const textInfo = { ...captionLook, text: caption.text };
      compTextAssets.push({
        base: {
          base: baseOf(time, length),
          compInfo: { layerInfos: [{ textInfo }] },
          propertyKeyFrames: [{ assetTransform: captionTransform }],
        },
      });
      time += length;
    }
  }
  return { majorVersion: 1, minorVersion: 0, trackAssets, audioAssets, compTextAssets };
}

/** The part of a picture that is left when it covers the frame. */
function visiblePart(picture: Size, frame: Size): number {
  const { width, height } = pictureSize(picture, frame, POSITIONING_COVER);
  return (frame.width / width) * (frame.height / height);
}
