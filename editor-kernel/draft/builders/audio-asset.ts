import { BMVideoAudioAssetModel, VideoAudioAssetModel } from "#draft";
import { modelDefaults } from "../constants.ts";
import { assetBuilderOf, builderOf } from "./common.ts";
import { VideoAssetBuilder } from "./video-asset.ts";

export class VideoAudioAssetBuilder extends builderOf(VideoAudioAssetModel, () => ({
  base: new VideoAssetBuilder().fetchModel(),
  speed: modelDefaults.ASSET_SPEED_DEFAULT,
  volume: modelDefaults.ASSET_AUDIO_VOLUME_DEFAULT,
})) {}

/** Music, a sound effect or speech. */
export class BMVideoAudioAssetBuilder extends assetBuilderOf(
  BMVideoAudioAssetModel,
  VideoAudioAssetModel,
  () => ({ base: new VideoAudioAssetBuilder().fetchModel() }),
) {
  set mediaStreamUrl(address: string) {
    this.model.path = address;
  }

  set volume(volume: number) {
    this.inner.volume = volume;
  }

  set speed(speed: number) {
    this.inner.speed = speed;
  }
}
