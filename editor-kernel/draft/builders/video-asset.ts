import { type TimeRangeModel, VideoAssetModel } from "#draft";
import { generateAssetId } from "../assets.ts";
import { modelDefaults } from "../constants.ts";
import { builderOf } from "./common.ts";

/** The common part of every asset. */
export class VideoAssetBuilder extends builderOf(VideoAssetModel, () => ({
  id: generateAssetId(),
  duration: modelDefaults.ASSET_DURATION_DEFAULT,
  clipRange: defaultRange(),
  displayRange: defaultRange(),
})) {}

function defaultRange(): TimeRangeModel {
  return { startTime: 0, endTime: modelDefaults.ASSET_DURATION_DEFAULT };
}
