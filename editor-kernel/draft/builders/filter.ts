import { CompoundEffectModel, type FilterType, VideoFilterModel } from "#draft";
import { builderOf } from "./common.ts";
import { VideoAssetBuilder } from "./video-asset.ts";

export class VideoFilterBuilder extends builderOf(VideoFilterModel, () => ({})) {
  /** One of the colour-filter kinds. */
  set type(type: number) {
    this.model.type = type;
  }

  set filterType(type: FilterType) {
    this.model.filterType = type;
  }

  set filterId(id: string) {
    this.model.filterId = id;
  }

  set intensity(intensity: number) {
    this.model.intensity = intensity;
  }

  set name(name: string) {
    this.model.name = name;
  }
}

/** The filter of a clip. */
export class CompoundEffectBuilder extends builderOf(CompoundEffectModel, () => ({
  base: new VideoAssetBuilder().fetchModel(),
  videoFilterModel: new VideoFilterBuilder().fetchModel(),
  keyFrameEnable: false,
})) {}
