import {
  alignMainTrack,
  getTransitionDuration,
  getVideoTrackAssetEndSpeed,
  getVideoTrackAssetStartSpeed,
  isValidTimeRange,
} from "#draft";
import { generateAssetId, getAllAssetIds } from "./assets.ts";
import { modelDefaults } from "./constants.ts";
import * as identity from "./identity.ts";

/** Defaults, identity values and main-track arithmetic of the draft under one name. */
export const ModelUtility = {
  ...modelDefaults,
  ...identity,
  generateAssetId,
  getAllAssetIds,
  isValidTimeRange,
  getTransitionDuration,
  getVideoTrackAssetStartSpeed,
  getVideoTrackAssetEndSpeed,
  alignMainTrack,
};
