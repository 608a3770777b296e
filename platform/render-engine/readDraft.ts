import {
  BMVideoProjectModel,
  type BMVideoTrackAssetModel,
  isValidTimeRange,
  type VideoAssetModel,
} from "#editor-kernel/contract";

/** An asset of any list beside the main track, as far as its times go. */
export interface TimedAsset {
  base?: VideoAssetModel;
  /** Id of the asset that this one follows. */
  bindTrackId?: number;
}

/** The draft in these bytes; nothing for bytes that are none or hold an asset with an impossible range. */
export function readDraft(bytes: Uint8Array): BMVideoProjectModel | undefined {
  let draft: BMVideoProjectModel;
  try {
    draft = BMVideoProjectModel.decode(bytes);
  } catch {
    return undefined;
  }
  const assets = [...mainClips(draft).map(({ base }) => base ?? {}), ...otherAssets(draft)];
  const isValid = ({ base = {} }: TimedAsset) =>
    isValidTimeRange(base.clipRange ?? {}) && isValidTimeRange(base.displayRange ?? {});
  return assets.every(isValid) ? draft : undefined;
}

export function mainClips(draft: BMVideoProjectModel): BMVideoTrackAssetModel[] {
  return draft.trackAssets ?? [];
}

export function otherAssets(draft: BMVideoProjectModel): TimedAsset[] {
  const wrappers: { base?: TimedAsset }[] = [
    draft.audioAssets,
    draft.stickerAssets,
    draft.subtitleStickerAssets,
    draft.subTrackAssets,
    draft.compTextAssets,
    draft.compoundEffectAssets,
  ].flatMap((list) => list ?? []);
  return [...wrappers.flatMap(({ base }) => base ?? []), ...(draft.videoEffects ?? [])];
}
