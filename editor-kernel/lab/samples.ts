import {
  type AssetTransform,
  BMAssetMediaType,
  BMVideoProjectModel,
  type BMVideoTrackAssetModel,
  PaddingAreaOptionsType,
  type TextInfoModel,
} from "#draft";
import { BMVideoAudioAssetBuilder } from "../draft/builders/audio-asset.ts";
import { setBuilderMediaStreamUrl } from "../draft/builders/common.ts";
import { BMCompTextAssetBuilder } from "../draft/builders/text-asset.ts";
import { BMVideoTrackAssetBuilder } from "../draft/builders/track-asset.ts";

/** Seconds. */
type Range = [start: number, end: number];

/** A clip that shows `source` of a film from `start` on. */
export function film(
  address: string,
  start: number,
  source: Range,
  transform: AssetTransform = {},
): BMVideoTrackAssetModel {
  const builder = new BMVideoTrackAssetBuilder();
  setBuilderMediaStreamUrl(builder, address);
  builder.duration = 10;
  builder.clipRange = rangeOf(source);
  builder.displayRange = rangeOf([start, start + source[1] - source[0]]);
  const clip = builder.fetchModel();
  clip.mediaType = BMAssetMediaType.ASSET_MEDIA_TYPE_VIDEO;
  Object.assign(clip.base?.propertyKeyFrames?.[0]?.assetTransform ?? {}, transform);
  return clip;
}

function still(address: string, shown: Range, transform: AssetTransform = {}) {
  const clip = film(address, shown[0], [0, shown[1] - shown[0]], transform);
  clip.mediaType = BMAssetMediaType.ASSET_MEDIA_TYPE_STATIC_IMAGE;
  return clip;
}

/** The same clip over a blurred copy of its picture. */
function overBlur(clip: BMVideoTrackAssetModel): BMVideoTrackAssetModel {
  const padding = clip.base?.paddingAreaOptions;
  if (padding) padding.currentType = PaddingAreaOptionsType.FRAME;
  return clip;
}

export function caption(text: string, shown: Range, look: TextInfoModel = {}) {
  const builder = new BMCompTextAssetBuilder();
  builder.textInfoModel = { textColor: 0xffffff, textColorAlpha: 100, alignType: 1, ...look, text };
  builder.scale = 9;
  builder.positionY = 88;
  builder.clipRange = rangeOf(shown);
  builder.displayRange = rangeOf(shown);
  return builder.fetchModel();
}

export function sound(address: string, heard: Range, volume: number, fades: [number, number]) {
  const builder = new BMVideoAudioAssetBuilder();
  setBuilderMediaStreamUrl(builder, address);
  builder.duration = 10;
  builder.volume = volume;
  builder.clipRange = rangeOf([0, heard[1] - heard[0]]);
  builder.displayRange = rangeOf(heard);
  const asset = builder.fetchModel();
  const [fadeInDuration, fadeOutDuration] = fades;
  Object.assign(asset.base ?? {}, { fadeInDuration, fadeOutDuration });
  return asset;
}

/** Drafts that show what the preview can do, each made anew. `media` gives the address of a test medium. */
export const samples: Record<string, (media: (name: string) => string) => BMVideoProjectModel> = {
  /** Everything at once. */
  everything(media) {
    const overlay = { positionX: 80, positionY: 25, scaleX: 30, scaleY: 30 };
    return BMVideoProjectModel.create({
      trackAssets: [
        film(media("film.mp4"), 0, [4, 6]),
        film(media("film.mp4"), 2, [0, 2]),
        overBlur(still(media("picture.jpg"), [4, 6], { scaleX: 70, scaleY: 70 })),
        overBlur(film(media("film-silent.mp4"), 6, [6, 10], { scaleX: 70, scaleY: 70 })),
      ].map(silenced),
      subTrackAssets: [silenced(film(media("film-silent.mp4"), 1, [7, 9], overlay))],
      compTextAssets: [
        caption("A caption over all of it", [0.5, 9.5], { stroke: [{ color: 0, width: 8 }] }),
      ],
      audioAssets: [sound(media("tone.mp3"), [0, 10], 0.5, [2, 3])],
    });
  },

  /** One source cut in ten places without a gap, which plays through. */
  "cut in ten"(media) {
    const cuts = Array.from({ length: 10 }, (_, second) =>
      film(media("film.mp4"), second, [second, second + 1]),
    );
    return BMVideoProjectModel.create({ trackAssets: cuts });
  },

  "one film": (media) =>
    BMVideoProjectModel.create({ trackAssets: [film(media("film.mp4"), 0, [0, 10])] }),
};

function silenced(clip: BMVideoTrackAssetModel): BMVideoTrackAssetModel {
  if (clip.base) clip.base.volume = 0;
  return clip;
}

function rangeOf([startTime, endTime]: Range) {
  return { startTime, endTime };
}
