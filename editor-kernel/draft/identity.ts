// Values of the draft that change nothing. Each call gives a new value that shares nothing.
import {
  type AssetTransform,
  type BlurOptions,
  type CurvePoints,
  type EffectBasicAdjustValues,
  type HSL,
  type MaskOption,
  MaskType,
  type PaddingAreaOptions,
  PaddingAreaOptionsType,
  type PropertyKeyFrame,
} from "#draft";
import { BMModelConstants, modelDefaults } from "./constants.ts";

export function createIdentityTransform(): AssetTransform {
  return {
    anchorX: modelDefaults.ASSET_TRANSFORM_ANCHOR_DEFAULT,
    anchorY: modelDefaults.ASSET_TRANSFORM_ANCHOR_DEFAULT,
    positionX: modelDefaults.ASSET_TRANSFORM_POSITION_DEFAULT,
    positionY: modelDefaults.ASSET_TRANSFORM_POSITION_DEFAULT,
    scaleX: modelDefaults.ASSET_TRANSFORM_SCALE_DEFAULT,
    scaleY: modelDefaults.ASSET_TRANSFORM_SCALE_DEFAULT,
    rotate: modelDefaults.ASSET_TRANSFORM_ROTATE_DEFAULT,
    transparent: modelDefaults.ASSET_TRANSFORM_TRANSPARENT_DEFAULT,
  };
}

export function createIdentityHSLValue(): HSL {
  const band = () => ({ ...modelDefaults.HSL_VALUES_DEFAULT });
  return {
    red: band(),
    orange: band(),
    yellow: band(),
    blue: band(),
    green: band(),
    purple: band(),
  };
}

export function createIdentityAdjustValues(): EffectBasicAdjustValues {
  const none = modelDefaults.ASSET_ADJUST_VALUE_DEFAULT;
  return {
    brightness: none,
    contrast: none,
    saturation: none,
    sharpness: none,
    highlight: none,
    shadow: none,
    temperature: none,
    tint: none,
    fading: none,
    vignette: none,
    noise: none,
    vibrance: none,
    exposure: none,
    temperature2: none,
    tint2: none,
    hsl: createIdentityHSLValue(),
  };
}

export function createIdentityCurvePoints(): CurvePoints {
  const curve = () => modelDefaults.CURSVE_POINTS_DEFAULT.map((point) => ({ ...point }));
  return { rgbPoints: curve(), bluePoints: curve(), redPoints: curve(), greenPoints: curve() };
}

export function createIdentityMaskOption(): MaskOption {
  return {
    type: MaskType.MASK_UNKNOWN,
    id: "",
    path: "",
    transform: createIdentityTransform(),
    blurRadius: 0,
    borderRadius: 0,
    reverse: false,
  };
}

export function createIdentityPropertyKeyFrame(): PropertyKeyFrame {
  return {
    startTime: 0,
    assetTransform: createIdentityTransform(),
    maskOption: createIdentityMaskOption(),
    adjustValues: createIdentityAdjustValues(),
    volume: modelDefaults.ASSET_AUDIO_VOLUME_DEFAULT,
    filterIntensity: 0,
  };
}

/** An opaque black frame, with the blur ready for when another background is chosen. */
export function createDefaultPaddingAreaOptions(): PaddingAreaOptions {
  return {
    currentType: PaddingAreaOptionsType.COLOR,
    color: { ...modelDefaults.PADDING_AREA_COLOR_DEFAULT },
    currentFrameBlurOptions: blurOptions(BMModelConstants.BLUR_TYPE_GAUSSIAN),
    image: {
      positioningMethod: BMModelConstants.PADDING_AREA_IMAGE_POSITIONING_FILL,
      blurOptions: blurOptions(BMModelConstants.BLUR_TYPE_GAUSSIAN),
    },
    pattern: { blurOptions: blurOptions(BMModelConstants.BLUR_TYPE_NONE) },
  };
}

function blurOptions(type: number): BlurOptions {
  return {
    type,
    gaussianBlurRadius: modelDefaults.GAUSSIAN_BLUR_RADIUS_DEFAULT,
    blackAlpha: modelDefaults.BLACK_ALPHA_DEFAULT,
  };
}
