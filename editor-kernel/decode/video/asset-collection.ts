import { isStillPicture, type TimeRangeModel } from "#draft";
import { DecodeAssetType, type DecodeProject } from "#editor-kernel/contract";
import { logger } from "../../util/log.ts";
import { isNumberEqual } from "../../util/numbers.ts";
import type { ProjectModelStateImpl } from "./project-model-state.ts";

/** An asset that is seen between two frame points. */
export interface AssetItem {
  assetId: string;
  inPoint: number;
  outPoint: number;
  /** Source seconds; still pictures have none. */
  clipRange?: TimeRangeModel | undefined;
}

interface AssetSource {
  isStaticImage: boolean;
  /** In the order in which they begin. */
  assetItems: AssetItem[];
}

/** What a decode project shows, by the address of the source. */
export function collectAssets(
  project: DecodeProject,
  model: ProjectModelStateImpl,
  templateKey: string | undefined,
): Map<string, AssetSource> {
  const sources = new Map<string, AssetSource>();
  for (const { path, isStaticImage, ...item } of seenAssets(project, model, templateKey)) {
    if (!path) {
      logger.e("[DecodeProjectController]", `asset ${item.assetId} has no media path`);
      continue;
    }
    const source = sources.get(path) ?? { isStaticImage, assetItems: [] };
    if (source.isStaticImage) delete item.clipRange;
    source.assetItems.push(item);
    sources.set(path, source);
  }
  for (const { assetItems } of sources.values()) assetItems.sort((a, b) => a.inPoint - b.inPoint);
  return sources;
}

/** Splits sorted items into groups that play their source on without a gap. */
export function groupAdjacent(items: AssetItem[]): AssetItem[][] {
  const groups: AssetItem[][] = [];
  for (const item of items) {
    const group = groups.at(-1);
    const last = group?.at(-1);
    if (group && last && isAdjacentAsset(last, item)) group.push(item);
    else groups.push([item]);
  }
  return groups;
}

function isAdjacentAsset(item: AssetItem, next: AssetItem): boolean {
  if (item.outPoint !== next.inPoint) return false;
  if (!item.clipRange || !next.clipRange) return item.clipRange === next.clipRange;
  return isNumberEqual(item.clipRange.endTime ?? 0, next.clipRange.startTime ?? 0);
}

function* seenAssets(
  project: DecodeProject,
  model: ProjectModelStateImpl,
  templateKey: string | undefined,
): Generator<AssetItem & { path: string; isStaticImage: boolean }> {
  for (const { assetId, inPoint, outPoint } of project.videoAssets) {
    const range = { inPoint, outPoint };
    const path = model.getAssetPath(assetId);
    const isStaticImage = isStillPicture(path, model.getAssetMediaType(assetId));
    const clipRange = isStaticImage ? undefined : model.getAssetCompensateClipRange(assetId);
    yield { assetId, ...range, path, isStaticImage, clipRange };
    const background = model.getBackgroundImagePath(assetId);
    if (background)
      yield { assetId: `${assetId}_bg_video`, ...range, path: background, isStaticImage: true };
  }

  const templated = model.getTemplateBackgroundVideoDecodeAssets(project.frameRate, templateKey);
  for (const material of [...project.videoMaterials, ...templated]) {
    const { assetId, inPoint, outPoint, path } = material;
    const isStaticImage = material.assetType === DecodeAssetType.kDecodeAssetTypeImage;
    const clipRange = { startTime: material.clipRangeStart, endTime: material.clipRangeEnd };
    yield { assetId, inPoint, outPoint, path, isStaticImage, clipRange };
  }
}
