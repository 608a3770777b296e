import {
  type AssetTransform,
  BMCompTextAssetModel,
  BMSubtitleStickerAssetModel,
  CompTextAssetModel,
  CompTextInfoModel,
  CompTextLayerInfoModel,
  SubtitleStickerAssetModel,
  TextInfoModel,
  TextModel,
  type TextResource,
} from "#draft";
import { modelDefaults } from "../constants.ts";
import { createIdentityPropertyKeyFrame, createIdentityTransform } from "../identity.ts";
import { assetBuilderOf, builderOf, ensure } from "./common.ts";
import { VideoAssetBuilder } from "./video-asset.ts";

/** Opaque white in the default font. */
function plainText(): TextModel {
  return {
    textColor: 0xffffff,
    textColorAlpha: 100,
    scale: 1,
    autoWrap: { currentScale: modelDefaults.SUBTITLE_DEFAULT_SCALE },
    fontId: "-1",
    alignType: modelDefaults.TEXT_ALIGN_TYPE_LEFT,
  };
}

export class TextModelBuilder extends builderOf(TextModel, plainText) {}

export class TextInfoModelBuilder extends builderOf(TextInfoModel, plainText) {}

export class CompTextInfoModelBuilder extends builderOf(CompTextInfoModel, () => ({
  layerInfos: [
    CompTextLayerInfoModel.create({ textInfo: new TextInfoModelBuilder().fetchModel() }),
  ],
})) {}

export class SubtitleStickerAssetBuilder extends builderOf(SubtitleStickerAssetModel, () => ({
  base: new VideoAssetBuilder().fetchModel(),
  textModel: new TextModelBuilder().fetchModel(),
  propertyKeyFrames: [createIdentityPropertyKeyFrame()],
})) {}

export class BMSubtitleStickerAssetBuilder extends assetBuilderOf(
  BMSubtitleStickerAssetModel,
  SubtitleStickerAssetModel,
  () => ({ base: new SubtitleStickerAssetBuilder().fetchModel() }),
) {
  set text(text: string) {
    ensure(this.inner, "textModel", TextModel.create).text = text;
  }

  set textModel(model: TextModel) {
    this.inner.textModel = model;
  }
}

export class CompTextAssetBuilder extends builderOf(CompTextAssetModel, () => ({
  base: new VideoAssetBuilder().fetchModel(),
  compInfo: new CompTextInfoModelBuilder().fetchModel(),
  propertyKeyFrames: [createIdentityPropertyKeyFrame()],
})) {}

/** A caption or a free text: one layer of text, placed by its first key frame. */
export class BMCompTextAssetBuilder extends assetBuilderOf(
  BMCompTextAssetModel,
  CompTextAssetModel,
  () => ({ base: new CompTextAssetBuilder().fetchModel() }),
) {
  set fontId(id: string) {
    this.textInfo.fontId = id;
  }

  set text(text: string) {
    this.textInfo.text = text;
  }

  set textInfoModel(info: TextInfoModel) {
    this.layer.textInfo = info;
  }

  set textResource(resource: TextResource) {
    this.compInfo.resource = resource;
  }

  set positionX(percent: number) {
    this.transform.positionX = percent;
  }

  set positionY(percent: number) {
    this.transform.positionY = percent;
  }

  set scale(percent: number) {
    this.transform.scaleX = percent;
    this.transform.scaleY = percent;
  }

  private get compInfo(): CompTextInfoModel {
    return ensure(this.inner, "compInfo", CompTextInfoModel.create);
  }

  private get layer(): CompTextLayerInfoModel {
    return ensure(
      ensure(this.compInfo, "layerInfos", () => []),
      0,
      CompTextLayerInfoModel.create,
    );
  }

  private get textInfo(): TextInfoModel {
    return ensure(this.layer, "textInfo", TextInfoModel.create);
  }

  private get transform(): AssetTransform {
    const keyFrames = ensure(this.inner, "propertyKeyFrames", () => []);
    const first = ensure(keyFrames, 0, createIdentityPropertyKeyFrame);
    return ensure(first, "assetTransform", createIdentityTransform);
  }
}
