// Generated from draft.proto by scripts/generate-draft.mjs. Don't edit.
import type { MessageType } from "./message-type.ts";

export interface BMVideoProjectModel {
  majorVersion?: number;
  minorVersion?: number;
  aspectRatio?: Rational;
  /** The main track, in play order. */
  trackAssets?: BMVideoTrackAssetModel[];
  audioAssets?: BMVideoAudioAssetModel[];
  stickerAssets?: BMVideoAnimatedSubAssetModel[];
  subtitleStickerAssets?: BMSubtitleStickerAssetModel[];
  /** Clips of the video tracks above the main track. */
  subTrackAssets?: BMVideoTrackAssetModel[];
  compTextAssets?: BMCompTextAssetModel[];
  videoEffects?: VideoEffectModel[];
  compoundEffectAssets?: BMCompoundEffectModel[];
  templateAssets?: BMTemplateModel[];
  /** For the editor alone: the looks of clips that its cuts have left none of. */
  keptLooks?: BMKeptLooks;
}
export const BMVideoProjectModel: MessageType<BMVideoProjectModel>;

export interface BMKeptLooks {
  film?: BMVideoTrackAssetModel;
  /** Those of the two lines. */
  captions?: BMCompTextAssetModel[];
}
export const BMKeptLooks: MessageType<BMKeptLooks>;

export interface Rational {
  num?: number;
  den?: number;
}
export const Rational: MessageType<Rational>;

/** Where a cut has found an asset that it moved or shortened. */
export interface BMHome {
  /** The moment of the film that the asset began with. */
  filmTime?: number;
  duration?: number;
  /** Where the cut has put it. */
  movedTo?: TimeRangeModel;
}
export const BMHome: MessageType<BMHome>;

export interface BMVideoTrackAssetModel {
  base?: VideoTrackAssetModel;
  /** Address from which the medium is streamed; wins over the path of the inner model. */
  path?: string;
  mediaType?: BMAssetMediaType;
  /** Index of the asset's track among the tracks of its kind. */
  trackIndex?: number;
  name?: string;
  home?: BMHome;
}
export const BMVideoTrackAssetModel: MessageType<BMVideoTrackAssetModel>;

export interface BMVideoAudioAssetModel {
  base?: VideoAudioAssetModel;
  path?: string;
  trackIndex?: number;
  /** Name shown on the clip. */
  name?: string;
  /** SOURCE_MUSIC for background music; sound effects have another value or none. */
  sourceType?: SourceType;
  home?: BMHome;
}
export const BMVideoAudioAssetModel: MessageType<BMVideoAudioAssetModel>;

export interface BMVideoAnimatedSubAssetModel {
  base?: VideoAnimatedSubAssetModel;
  path?: string;
  trackIndex?: number;
  name?: string;
  home?: BMHome;
}
export const BMVideoAnimatedSubAssetModel: MessageType<BMVideoAnimatedSubAssetModel>;

export interface BMSubtitleStickerAssetModel {
  base?: SubtitleStickerAssetModel;
}
export const BMSubtitleStickerAssetModel: MessageType<BMSubtitleStickerAssetModel>;

export interface BMCompTextAssetModel {
  base?: CompTextAssetModel;
  trackIndex?: number;
  /** SOURCE_AI_GENERATE_TEXT for captions made from the transcript; free texts have another value or none. */
  sourceType?: SourceType;
  /** Id of the caption style template last applied. */
  fontStyleId?: string;
  home?: BMHome;
}
export const BMCompTextAssetModel: MessageType<BMCompTextAssetModel>;

export interface BMCompoundEffectModel {
  base?: CompoundEffectModel;
}
export const BMCompoundEffectModel: MessageType<BMCompoundEffectModel>;

export interface BMTextInfoModel {
  base?: TextInfoModel;
}
export const BMTextInfoModel: MessageType<BMTextInfoModel>;

export interface BMCompTextLayerInfoModel {
  base?: CompTextLayerInfoModel;
}
export const BMCompTextLayerInfoModel: MessageType<BMCompTextLayerInfoModel>;

export interface BMCompTextInfoModel {
  base?: CompTextInfoModel;
}
export const BMCompTextInfoModel: MessageType<BMCompTextInfoModel>;

export interface BMTemplateModel {
  /** Id of the main-track clip that the template stands in for. */
  placeholderTrackAssetId?: number;
  assets?: BMVideoAnimatedSubAssetModel[];
}
export const BMTemplateModel: MessageType<BMTemplateModel>;

export interface TimeRangeModel {
  startTime?: number;
  endTime?: number;
}
export const TimeRangeModel: MessageType<TimeRangeModel>;

/** The common part of every asset. */
export interface VideoAssetModel {
  /** Within ±(2^53 - 1), so that it is exact as a double; 0 names no asset. */
  id?: number;
  path?: string;
  /** Length of the whole source. */
  duration?: number;
  /** The used part of the source. */
  clipRange?: TimeRangeModel;
  /** The place on the timeline. */
  displayRange?: TimeRangeModel;
}
export const VideoAssetModel: MessageType<VideoAssetModel>;

export interface VideoTrackAssetModel {
  base?: VideoAssetModel;
  outputWidth?: number;
  outputHeight?: number;
  volume?: number;
  isMute?: boolean;
  speed?: number;
  speedMode?: number;
  curveSpeed?: CurveSpeed;
  propertyKeyFrames?: PropertyKeyFrame[];
  paddingAreaOptions?: PaddingAreaOptions;
  /** 2 covers the frame, any other value fits inside it. */
  positioningMethod?: number;
  /** Transition into the next clip of the main track. */
  transitionParam?: TransitionParam;
  compoundEffect?: CompoundEffectModel;
  inEffect?: VideoEffectModel;
  outEffect?: VideoEffectModel;
  composeEffect?: VideoEffectModel;
  /** Id of the asset that this one follows; it then lies in that asset's source time. */
  bindTrackId?: number;
}
export const VideoTrackAssetModel: MessageType<VideoTrackAssetModel>;

export interface VideoAudioAssetModel {
  base?: VideoAssetModel;
  speed?: number;
  volume?: number;
  fadeInDuration?: number;
  fadeOutDuration?: number;
  bindTrackId?: number;
}
export const VideoAudioAssetModel: MessageType<VideoAudioAssetModel>;

export interface VideoAnimatedSubAssetModel {
  base?: VideoAssetModel;
  propertyKeyFrames?: PropertyKeyFrame[];
  externalAssetId?: string;
  outputWidth?: number;
  outputHeight?: number;
  cropOptions?: CropOptions;
  bindTrackId?: number;
  duration?: number;
  fileType?: number;
}
export const VideoAnimatedSubAssetModel: MessageType<VideoAnimatedSubAssetModel>;

export interface SubtitleStickerAssetModel {
  base?: VideoAssetModel;
  textModel?: TextModel;
  propertyKeyFrames?: PropertyKeyFrame[];
}
export const SubtitleStickerAssetModel: MessageType<SubtitleStickerAssetModel>;

export interface CompTextAssetModel {
  base?: VideoAssetModel;
  compInfo?: CompTextInfoModel;
  propertyKeyFrames?: PropertyKeyFrame[];
  bindTrackId?: number;
}
export const CompTextAssetModel: MessageType<CompTextAssetModel>;

export interface CompTextInfoModel {
  layerInfos?: CompTextLayerInfoModel[];
  resource?: TextResource;
}
export const CompTextInfoModel: MessageType<CompTextInfoModel>;

export interface CompTextLayerInfoModel {
  textInfo?: TextInfoModel;
}
export const CompTextLayerInfoModel: MessageType<CompTextLayerInfoModel>;

export interface TextInfoModel {
  text?: string;
  textColor?: number;
  /** Percent, 100 is opaque. */
  textColorAlpha?: number;
  scale?: number;
  autoWrap?: AutoWrap;
  fontId?: string;
  alignType?: number;
  thickness?: boolean;
  italic?: boolean;
  stroke?: Stroke[];
  /** Absent or 0: no glow. */
  shadowColor?: number;
  shadowIntensity?: number;
  shadowAlpha?: number;
  underline?: boolean;
  /** Between two letters; like the width of an outline, in pixels of the page. */
  letterSpace?: number;
  /** Between two lines, in percent of the font size. */
  lineSpace?: number;
  /** Where the glow lies, in pixels of the page. */
  shadowShift?: Shift;
}
export const TextInfoModel: MessageType<TextInfoModel>;

export interface TextModel {
  text?: string;
  textColor?: number;
  textColorAlpha?: number;
  scale?: number;
  autoWrap?: AutoWrap;
  fontId?: string;
  alignType?: number;
}
export const TextModel: MessageType<TextModel>;

export interface AutoWrap {
  currentScale?: number;
  hadAdjustMaxWidth?: boolean;
  /** Lines are wrapped at this width once it has been adjusted, in pixels of the page. */
  docWidth?: number;
}
export const AutoWrap: MessageType<AutoWrap>;

export interface Shift {
  x?: number;
  y?: number;
}
export const Shift: MessageType<Shift>;

export interface Stroke {
  color?: number;
  width?: number;
}
export const Stroke: MessageType<Stroke>;

export interface PropertyKeyFrame {
  startTime?: number;
  assetTransform?: AssetTransform;
  maskOption?: MaskOption;
  adjustValues?: EffectBasicAdjustValues;
  volume?: number;
  filterIntensity?: number;
}
export const PropertyKeyFrame: MessageType<PropertyKeyFrame>;

export interface AssetTransform {
  anchorX?: number;
  anchorY?: number;
  positionX?: number;
  positionY?: number;
  scaleX?: number;
  scaleY?: number;
  /** Degrees, clockwise as seen. */
  rotate?: number;
  /** Percent: 0 is fully visible, 100 hidden. */
  transparent?: number;
}
export const AssetTransform: MessageType<AssetTransform>;

export interface MaskOption {
  type?: MaskType;
  id?: string;
  path?: string;
  transform?: AssetTransform;
  blurRadius?: number;
  borderRadius?: number;
  reverse?: boolean;
}
export const MaskOption: MessageType<MaskOption>;

export interface EffectBasicAdjustValues {
  brightness?: number;
  contrast?: number;
  saturation?: number;
  sharpness?: number;
  highlight?: number;
  shadow?: number;
  temperature?: number;
  tint?: number;
  fading?: number;
  vignette?: number;
  noise?: number;
  vibrance?: number;
  exposure?: number;
  temperature2?: number;
  tint2?: number;
  hsl?: HSL;
}
export const EffectBasicAdjustValues: MessageType<EffectBasicAdjustValues>;

export interface HSL {
  red?: HSLValues;
  orange?: HSLValues;
  yellow?: HSLValues;
  blue?: HSLValues;
  green?: HSLValues;
  purple?: HSLValues;
}
export const HSL: MessageType<HSL>;

export interface HSLValues {
  hue?: number;
  saturation?: number;
  lightness?: number;
}
export const HSLValues: MessageType<HSLValues>;

export interface CurvePoints {
  rgbPoints?: CurvePoint[];
  bluePoints?: CurvePoint[];
  redPoints?: CurvePoint[];
  greenPoints?: CurvePoint[];
}
export const CurvePoints: MessageType<CurvePoints>;

export interface CurvePoint {
  x?: number;
  y?: number;
}
export const CurvePoint: MessageType<CurvePoint>;

export interface CurveSpeed {
  speedPoints?: SpeedPoint[];
}
export const CurveSpeed: MessageType<CurveSpeed>;

export interface SpeedPoint {
  x?: number;
  y?: number;
}
export const SpeedPoint: MessageType<SpeedPoint>;

/** The part of the frame that the picture of a main-track clip does not cover. */
export interface PaddingAreaOptions {
  currentType?: PaddingAreaOptionsType;
  color?: Color;
  currentFrameBlurOptions?: BlurOptions;
  image?: PaddingAreaImageOptions;
  pattern?: PaddingAreaImageOptions;
}
export const PaddingAreaOptions: MessageType<PaddingAreaOptions>;

export interface PaddingAreaImageOptions {
  positioningMethod?: number;
  blurOptions?: BlurOptions;
  path?: string;
}
export const PaddingAreaImageOptions: MessageType<PaddingAreaImageOptions>;

export interface BlurOptions {
  type?: number;
  /** Fraction of the longer side, up to 0.05. */
  gaussianBlurRadius?: number;
  blackAlpha?: number;
}
export const BlurOptions: MessageType<BlurOptions>;

/** Components from 0 to 1. */
export interface Color {
  red?: number;
  green?: number;
  blue?: number;
  alpha?: number;
}
export const Color: MessageType<Color>;

export interface TransitionParam {
  /** Set when the clip and the next one overlap for the duration; without it the duration doesn't count. */
  isOverlayDuration?: boolean;
  duration?: number;
}
export const TransitionParam: MessageType<TransitionParam>;

export interface VideoEffectModel {
  base?: VideoAssetModel;
  resID?: string;
  name?: string;
  bindTrackId?: number;
}
export const VideoEffectModel: MessageType<VideoEffectModel>;

export interface CompoundEffectModel {
  base?: VideoAssetModel;
  videoFilterModel?: VideoFilterModel;
  keyFrameEnable?: boolean;
}
export const CompoundEffectModel: MessageType<CompoundEffectModel>;

export interface VideoFilterModel {
  type?: number;
  filterType?: FilterType;
  filterId?: string;
  intensity?: number;
  name?: string;
}
export const VideoFilterModel: MessageType<VideoFilterModel>;

export interface Vec2f {
  x?: number;
  y?: number;
}
export const Vec2f: MessageType<Vec2f>;

export interface CropOptions {
  left?: number;
  top?: number;
  right?: number;
  bottom?: number;
}
export const CropOptions: MessageType<CropOptions>;

export interface TextResource {
  id?: string;
  path?: string;
  type?: ResourceType;
}
export const TextResource: MessageType<TextResource>;

export type ReplaceableListModel = Record<string, never>;
export const ReplaceableListModel: MessageType<ReplaceableListModel>;

export type ReplaceableAssetModel = Record<string, never>;
export const ReplaceableAssetModel: MessageType<ReplaceableAssetModel>;

export type AdjustedProperty = Record<string, never>;
export const AdjustedProperty: MessageType<AdjustedProperty>;

export type VideoEffectParamModel = Record<string, never>;
export const VideoEffectParamModel: MessageType<VideoEffectParamModel>;

export type VideoEffectDurationModel = Record<string, never>;
export const VideoEffectDurationModel: MessageType<VideoEffectDurationModel>;

export type AnimationInfoModel = Record<string, never>;
export const AnimationInfoModel: MessageType<AnimationInfoModel>;

export type VideoSubAssetAnimationKeyFrame = Record<string, never>;
export const VideoSubAssetAnimationKeyFrame: MessageType<VideoSubAssetAnimationKeyFrame>;

export type AiImageExpansion = Record<string, never>;
export const AiImageExpansion: MessageType<AiImageExpansion>;

export type MREffectConfig = Record<string, never>;
export const MREffectConfig: MessageType<MREffectConfig>;

export type VideoAdjustAssetModel = Record<string, never>;
export const VideoAdjustAssetModel: MessageType<VideoAdjustAssetModel>;

export type VideoFilterAssetModel = Record<string, never>;
export const VideoFilterAssetModel: MessageType<VideoFilterAssetModel>;

export type AiExtraInfo = Record<string, never>;
export const AiExtraInfo: MessageType<AiExtraInfo>;

export type ChromaKeyConfig = Record<string, never>;
export const ChromaKeyConfig: MessageType<ChromaKeyConfig>;

export type AIAudioModel = Record<string, never>;
export const AIAudioModel: MessageType<AIAudioModel>;

export type InputFileOptions = Record<string, never>;
export const InputFileOptions: MessageType<InputFileOptions>;

export type AnimatedImageSlice = Record<string, never>;
export const AnimatedImageSlice: MessageType<AnimatedImageSlice>;

export type TimeMapKeyFrame = Record<string, never>;
export const TimeMapKeyFrame: MessageType<TimeMapKeyFrame>;

export type Bazier = Record<string, never>;
export const Bazier: MessageType<Bazier>;

export type MVTemplateData = Record<string, never>;
export const MVTemplateData: MessageType<MVTemplateData>;

export enum BMAssetMediaType {
  ASSET_MEDIA_TYPE_UNKNOWN = 0,
  ASSET_MEDIA_TYPE_VIDEO = 1,
  ASSET_MEDIA_TYPE_STATIC_IMAGE = 2,
}

export enum BMTemplateType {
  UNKNOWN = 0,
  MV = 1,
}

export enum MaskType {
  MASK_UNKNOWN = 0,
  MASK_SHAPE_LINE = 1,
  MASK_SHAPE_PARALLEL_LINE = 2,
  MASK_SHAPE_CIRCLE = 3,
  MASK_SHAPE_ROUND_RECT = 4,
  MASK_SHAPE_PATH = 5,
  MASK_IMAGE = 6,
  MASK_SHAPE_SDF = 7,
}

export enum EffectType {
  NORMAL_EFFECT = 0,
  VIDEO_TYPE_EFFECT = 1,
  HUMAN_TYPE_EFFECT = 2,
  OLD_MAGIC_TYPE_EFFECT = 3,
  MULTIPLE_ASSET_TYPE_EFFECT = 4,
  MIXED_REALITY_EFFECT = 5,
}

export enum ApplyOnObjectType {
  APPLY_ON_TRACK_AND_BG = 0,
  APPLY_ON_TRACK = 1,
  APPLY_ON_ALL = 2,
  APPLY_ON_SUB_TRACK = 3,
}

export enum ResourceType {
  NONE = 0,
  TEMPLATE = 1,
  FLOWER_WORD = 2,
  TEXT_BG = 3,
}

export enum TextType {
  DEFAULT_FONT = 0,
  REALTIME = 1,
  PRESET = 2,
}

export enum FilterType {
  FILTER_WITH_NORMAL = 0,
  FILTER_WITH_EFFECT = 1,
}

export enum FilterSource {
  FILTER_SOURCE_NORMAL = 0,
  FILTER_SOURCE_AI = 1,
}

export enum SourceType {
  SOURCE_HAND = 0,
  SOURCE_ORIGINAL = 1,
  SOURCE_MUSIC = 2,
  SOURCE_RECORD = 3,
  SOURCE_COMP_TEXT = 4,
  SOURCE_AI_GENERATE_TEXT = 5,
}

export enum AiJumpFromInfo {
  JUMP_FROM_NO_AI = 0,
  JUMP_FROM_TTV = 1,
  JUMP_FROM_AI_TEMPLATE = 2,
}

export enum AigcMaterialType {
  AIGC_VIDEO_EFFECT = 0,
  AIGC_CLOUD_EFFECT = 1,
}

export enum TrackType {
  TRACK_PIC_IN_PIC = 0,
  TRACK_AUDIO = 1,
  TRACK_VIDEO_EFFECT = 2,
  TRACK_TEXT_AND_STICKER = 3,
  TRACK_ADJUST_AND_FILTER = 4,
  TRACK_AUTO_PACKAGE = 5,
}

export enum PaddingAreaOptionsType {
  FRAME = 0,
  IMAGE = 1,
  PATTERN = 2,
  COLOR = 3,
}
