import { BMVideoAnimatedSubAssetModel, type CropOptions, VideoAnimatedSubAssetModel } from "#draft";
import { createIdentityPropertyKeyFrame } from "../identity.ts";
import { assetBuilderOf, builderOf } from "./common.ts";
import { VideoAssetBuilder } from "./video-asset.ts";

export class VideoAnimatedSubAssetBuilder extends builderOf(VideoAnimatedSubAssetModel, () => ({
  base: new VideoAssetBuilder().fetchModel(),
  propertyKeyFrames: [createIdentityPropertyKeyFrame()],
})) {}

/** A sticker or a part of a template. */
export class BMVideoAnimatedSubAssetBuilder extends assetBuilderOf(
  BMVideoAnimatedSubAssetModel,
  VideoAnimatedSubAssetModel,
  () => ({ base: new VideoAnimatedSubAssetBuilder().fetchModel() }),
) {
  set mediaStreamUrl(address: string) {
    this.model.path = address;
  }

  /** The sticker carries its duration twice. */
  override set duration(seconds: number) {
    this.asset.duration = seconds;
    this.inner.duration = seconds;
  }

  set externalAssetId(id: string) {
    this.inner.externalAssetId = id;
  }

  set outputWidth(width: number) {
    this.inner.outputWidth = width;
  }

  set outputHeight(height: number) {
    this.inner.outputHeight = height;
  }

  set cropOptions(options: CropOptions) {
    this.inner.cropOptions = options;
  }

  set bindTrackId(id: number) {
    this.inner.bindTrackId = id;
  }

  set fileType(type: number) {
    this.inner.fileType = type;
  }
}
