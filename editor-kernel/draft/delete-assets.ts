import { alignMainTrack, type BMVideoProjectModel } from "#draft";
import { assetId, assetLists, type DraftAsset, getGenericAssetModelReference } from "./assets.ts";

/** Deletes assets with everything bound to them, at any depth. */
export function deleteAssets(draft: BMVideoProjectModel, ids: number[]): void {
  const lists = assetLists(draft);
  const clipCount = draft.trackAssets?.length;
  const doomed = withBoundAssets(lists.flat(), ids);
  for (const list of lists) removeFirstOfEach(list, doomed);
  if (draft.trackAssets?.length !== clipCount) alignMainTrack(draft);
}

/** Each id once, so that bindings in a circle end too. */
function withBoundAssets(assets: DraftAsset[], ids: number[]): Set<number> {
  const bound = new Map<number, number[]>();
  for (const asset of assets) {
    const id = assetId(asset);
    const followed = getGenericAssetModelReference(asset)?.bindTrackId;
    if (id === undefined || !followed) continue;
    const followers = bound.get(followed);
    if (followers) followers.push(id);
    else bound.set(followed, [id]);
  }
  // A set also visits what is added during the walk.
  const found = new Set(ids);
  for (const id of found) {
    for (const follower of bound.get(id) ?? []) found.add(follower);
  }
  return found;
}

/** Removes the first asset of each id from a list. */
function removeFirstOfEach(list: DraftAsset[], ids: Set<number>): void {
  const left = new Set<number | undefined>(ids);
  const kept = list.filter((asset) => !left.delete(assetId(asset)));
  for (const [index, asset] of kept.entries()) list[index] = asset;
  list.length = kept.length;
}
