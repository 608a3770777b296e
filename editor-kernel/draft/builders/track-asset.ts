import {
  type BMVideoProjectModel,
  BMVideoTrackAssetModel,
  getTransitionCompensateDuration,
  getTransitionCompensation,
  type TransitionCompensation,
  VideoTrackAssetModel,
} from "#draft";
import { modelDefaults } from "../constants.ts";
import { createDefaultPaddingAreaOptions, createIdentityPropertyKeyFrame } from "../identity.ts";
import { assetBuilderOf, builderOf } from "./common.ts";
import { VideoAssetBuilder } from "./video-asset.ts";

export class VideoTrackAssetBuilder extends builderOf(VideoTrackAssetModel, () => ({
  base: new VideoAssetBuilder().fetchModel(),
  speed: modelDefaults.ASSET_SPEED_DEFAULT,
  volume: modelDefaults.ASSET_AUDIO_VOLUME_DEFAULT,
  propertyKeyFrames: [createIdentityPropertyKeyFrame()],
  paddingAreaOptions: createDefaultPaddingAreaOptions(),
})) {}

/** A clip of the main track or of a video track above it. */
export class BMVideoTrackAssetBuilder extends assetBuilderOf(
  BMVideoTrackAssetModel,
  VideoTrackAssetModel,
  () => ({ base: new VideoTrackAssetBuilder().fetchModel() }),
) {
  /** A clip's half of its transition into the next clip, in seconds. */
  static getBMVideoTrackAssetTransitionCompensateDuration(clip: BMVideoTrackAssetModel): number {
    return getTransitionCompensateDuration(clip);
  }

  /** How much source a clip shows beyond its clip range; the clip must be the draft's own, not a copy. */
  static getBMVideoTrackAssetCompensateBothEdge(
    draft: BMVideoProjectModel,
    clip: BMVideoTrackAssetModel,
  ): TransitionCompensation {
    const index = draft.trackAssets?.indexOf(clip) ?? -1;
    return getTransitionCompensation(clip, draft.trackAssets?.[index - 1]);
  }

  set mediaStreamUrl(address: string) {
    this.model.path = address;
  }

  set outputWidth(width: number) {
    this.inner.outputWidth = width;
  }

  set outputHeight(height: number) {
    this.inner.outputHeight = height;
  }

  set volume(volume: number) {
    this.inner.volume = volume;
  }

  set speed(speed: number) {
    this.inner.speed = speed;
  }
}
