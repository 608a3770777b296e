import type {
  BMVideoProjectModel,
  PropertyKeyFrame,
  VideoAssetModel,
  VideoEffectModel,
} from "#draft";
import { generateRandomId } from "../util/numbers.ts";
import { modelDefaults } from "./constants.ts";

/** What every kind of asset has in common: the inner model of a wrapper, or a video effect itself. */
export interface GenericAssetModel {
  base?: VideoAssetModel;
  /** Id of the asset that this one follows. */
  bindTrackId?: number;
  propertyKeyFrames?: PropertyKeyFrame[];
}

/** One entry of a list of the draft. */
export type DraftAsset = { base?: GenericAssetModel } | VideoEffectModel;

export function isBMAssetModel(asset: DraftAsset): asset is { base: GenericAssetModel } {
  const inner = asset.base;
  return inner !== undefined && "base" in inner && inner.base?.id !== undefined;
}

export function isVideoEffectModel(asset: DraftAsset): asset is VideoEffectModel {
  const inner = asset.base;
  return inner !== undefined && "id" in inner && inner.id !== undefined && !isBMAssetModel(asset);
}

export function getGenericAssetModelReference(asset: DraftAsset): GenericAssetModel | undefined {
  if (isBMAssetModel(asset)) return asset.base;
  return isVideoEffectModel(asset) ? asset : undefined;
}

export function assetId(asset: DraftAsset): number | undefined {
  return getGenericAssetModelReference(asset)?.base?.id;
}

/** A random id for a new asset; negative ones are normal. */
export function generateAssetId(): number {
  for (;;) {
    const id = generateRandomId();
    if (id !== modelDefaults.ASSET_INVALID_ID) return id;
  }
}

/** The lists of a draft that hold assets, in the order in which assets are visited. */
export function assetLists(draft: BMVideoProjectModel): DraftAsset[][] {
  return [...wrapperLists(draft), draft.compoundEffectAssets ?? [], draft.videoEffects ?? []];
}

/** The id of every asset, list by list; one that occurs twice is listed twice. */
export function getAllAssetIds(draft: BMVideoProjectModel): number[] {
  const { videoEffects = [], compoundEffectAssets = [] } = draft;
  return [...wrapperLists(draft), videoEffects, compoundEffectAssets]
    .flat()
    .flatMap((asset) => assetId(asset) ?? []);
}

function wrapperLists(draft: BMVideoProjectModel): DraftAsset[][] {
  return [
    draft.trackAssets ?? [],
    draft.audioAssets ?? [],
    draft.stickerAssets ?? [],
    draft.subtitleStickerAssets ?? [],
    draft.subTrackAssets ?? [],
    draft.compTextAssets ?? [],
  ];
}
