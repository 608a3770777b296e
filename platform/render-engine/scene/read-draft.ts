import { BMVideoProjectModel, isValidTimeRange, type VideoAssetModel } from "#draft";

/** An asset of any list beside the main track, as far as its times go. */
interface TimedAsset {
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
  const clips = (draft.trackAssets ?? []).flatMap(({ base }) => base ?? []);
  const isValid = ({ base = {} }: TimedAsset) =>
    isValidTimeRange(base.clipRange ?? {}) && isValidTimeRange(base.displayRange ?? {});
  return [...clips, ...otherAssets(draft)].every(isValid) ? draft : undefined;
}

/** The assets of every list but the main track's. */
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
