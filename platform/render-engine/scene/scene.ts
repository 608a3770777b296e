import {
  type AssetTransform,
  type BMVideoProjectModel,
  isStillPicture,
  type PaddingAreaOptions,
  type PropertyKeyFrame,
  type TextInfoModel,
  type VideoAssetModel,
} from "#draft";
import { mediaAddress, type SecondsRange } from "#editor-kernel/contract";
import { PlayedTimes } from "./played-times.ts";

/** What the engine keeps of a draft: its assets by the way they are shown, back to front. */
export interface Scene {
  times: PlayedTimes;
  mainTrack: PictureAsset[];
  subTracks: PictureAsset[];
  stickers: PictureAsset[];
  texts: TextAsset[];
  sounds: SourceAsset[];
  /** Ids of the main-track clips that templates stand in for. */
  templates: string[];
}

interface Asset {
  /** The asset's id as text, by which pictures are handed in. */
  id: string;
  /** Timeline seconds. */
  played: SecondsRange;
}

export interface SourceAsset extends Asset {
  address: string;
  /** Source seconds. */
  source: SecondsRange;
}

export interface PictureAsset extends SourceAsset {
  isStill: boolean;
  transform: AssetTransform;
  positioningMethod: number | undefined;
  /** What the frame shows behind the picture; nothing leaves it black. */
  padding: PaddingAreaOptions | undefined;
}

export interface TextAsset extends Asset {
  text: TextInfoModel;
  transform: AssetTransform;
}

export function buildScene(draft: BMVideoProjectModel): Scene {
  const times = new PlayedTimes(draft);
  const { trackAssets = [], subTrackAssets = [], stickerAssets = [], audioAssets = [] } = draft;
  const { compTextAssets = [], subtitleStickerAssets = [] } = draft;

  const assetOf = (asset: VideoAssetModel = {}): Asset & { source: SecondsRange } => {
    const { played, source } = times.of(asset.id ?? 0) ?? { played: NEVER, source: NEVER };
    return { id: String(asset.id ?? 0), played, source };
  };
  const pictureOf = (
    asset: (typeof trackAssets)[number] | (typeof stickerAssets)[number],
  ): PictureAsset => {
    const address = mediaAddress(asset);
    const { base = {} } = asset;
    return {
      ...assetOf(base.base),
      address,
      isStill: isStillPicture(address, "mediaType" in asset ? asset.mediaType : undefined),
      transform: transformOf(base),
      positioningMethod: "positioningMethod" in base ? base.positioningMethod : undefined,
      padding: "paddingAreaOptions" in base ? base.paddingAreaOptions : undefined,
    };
  };

  return {
    times,
    mainTrack: trackAssets.map(pictureOf),
    subTracks: subTrackAssets.map(pictureOf),
    stickers: stickerAssets.map(pictureOf),
    texts: [
      ...subtitleStickerAssets.map(({ base = {} }) => ({
        ...assetOf(base.base),
        text: base.textModel ?? {},
        transform: transformOf(base),
      })),
      ...compTextAssets.map(({ base = {} }) => ({
        ...assetOf(base.base),
        text: base.compInfo?.layerInfos?.[0]?.textInfo ?? {},
        transform: transformOf(base),
      })),
    ],
    sounds: audioAssets.map((asset) => ({
      ...assetOf(asset.base?.base),
      address: mediaAddress(asset),
    })),
    templates: (draft.templateAssets ?? []).map((template) =>
      String(template.placeholderTrackAssetId ?? 0),
    ),
  };
}

const NEVER: SecondsRange = { start: 0, end: 0 };

function transformOf({ propertyKeyFrames }: { propertyKeyFrames?: PropertyKeyFrame[] }) {
  return propertyKeyFrames?.[0]?.assetTransform ?? {};
}
