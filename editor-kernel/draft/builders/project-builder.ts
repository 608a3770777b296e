import {
  type AssetTransform,
  alignMainTrack,
  type BMCompTextAssetModel,
  type BMTemplateModel,
  type BMVideoAudioAssetModel,
  BMVideoProjectModel,
  type BMVideoTrackAssetModel,
  type Rational,
  type TextInfoModel,
  type TextModel,
  type TextResource,
  type TimeRangeModel,
  type TransitionParam,
  type VideoFilterModel,
  type VideoTrackAssetModel,
} from "#draft";
import { VideoProjectTimeModelGuru } from "../../engine/time-model.ts";
import { logger } from "../../util/log.ts";
import {
  assetId,
  assetLists,
  type DraftAsset,
  type GenericAssetModel,
  getGenericAssetModelReference,
} from "../assets.ts";
import { modelDefaults } from "../constants.ts";
import { deepCopy } from "../deep-copy.ts";
import { deleteAssets } from "../delete-assets.ts";
import { type ClipEffects, placeEffects } from "../effects.ts";
import { createIdentityPropertyKeyFrame } from "../identity.ts";
import { BMVideoAudioAssetBuilder } from "./audio-asset.ts";
import { BuilderCommonBase, ensure, setBuilderMediaStreamUrl } from "./common.ts";
import { CompoundEffectBuilder } from "./filter.ts";
import { BMVideoAnimatedSubAssetBuilder } from "./sticker-asset.ts";
import { BMCompTextAssetBuilder, BMSubtitleStickerAssetBuilder } from "./text-asset.ts";
import { BMVideoTrackAssetBuilder } from "./track-asset.ts";

const INSERT_TAG = "[EditSceneVideoProjectBuilder][insertMainTrackAssetWithAudioAndTTS]";

/** A medium and the part of it that is used. Times are seconds. */
interface ClipInfo {
  /** Web address or path in the engine's file system. */
  mediaStreamUrl: string;
  /** Length of the whole source. */
  duration: number;
  clipRange: TimeRangeModel;
  volume?: number;
  speed?: number;
}

interface PictureClipInfo extends ClipInfo {
  width: number;
  height: number;
}

/** Builds and edits a whole draft. */
export class EditSceneVideoProjectBuilder extends BuilderCommonBase<BMVideoProjectModel> {
  private timeModel: VideoProjectTimeModelGuru | undefined;

  constructor(draft?: BMVideoProjectModel) {
    super(BMVideoProjectModel, emptyDraft, draft);
  }

  override reset(): void {
    super.reset();
    this.destroyTimeModelGuru();
  }

  set version({ majorVersion, minorVersion }: { majorVersion: number; minorVersion: number }) {
    this.model.majorVersion = majorVersion;
    this.model.minorVersion = minorVersion;
  }

  set aspectRatio(ratio: Rational) {
    this.model.aspectRatio = ratio;
  }

  // ---- Adding: each gives the id of the new asset ----

  addMainTrackAsset(info: PictureClipInfo): number {
    const id = this.addClip("trackAssets", info);
    this.alignMainTrack();
    return id;
  }

  /** Adds a clip above the main track; its place on the timeline is still to be set. */
  addSubAsset(info: PictureClipInfo): number {
    return this.addClip("subTrackAssets", info);
  }

  addStickerAsset(info: PictureClipInfo & { fileType?: number }): number {
    const builder = new BMVideoAnimatedSubAssetBuilder();
    setBuilderMediaStreamUrl(builder, info.mediaStreamUrl);
    builder.outputWidth = info.width;
    builder.outputHeight = info.height;
    builder.duration = info.duration;
    builder.clipRange = { ...info.clipRange };
    if (info.fileType) builder.fileType = info.fileType;
    return append(
      ensure(this.model, "stickerAssets", () => []),
      builder.fetchModel(),
    );
  }

  addSubtitleAsset({ textModel }: { textModel: TextModel }): number {
    const builder = new BMSubtitleStickerAssetBuilder();
    builder.textModel = deepCopy(textModel);
    return append(
      ensure(this.model, "subtitleStickerAssets", () => []),
      builder.fetchModel(),
    );
  }

  addCompTextAsset(info: { textInfoModel: TextInfoModel; textResource?: TextResource }): number {
    const builder = new BMCompTextAssetBuilder();
    builder.textInfoModel = deepCopy(info.textInfoModel);
    if (info.textResource) builder.textResource = deepCopy(info.textResource);
    return append(
      ensure(this.model, "compTextAssets", () => []),
      builder.fetchModel(),
    );
  }

  addAudioAsset(info: ClipInfo & { realRange?: TimeRangeModel }): number {
    const builder = new BMVideoAudioAssetBuilder();
    setSource(builder, info);
    builder.displayRange = info.realRange
      ? { ...info.realRange }
      : { startTime: 0, endTime: lengthOf(info.clipRange) };
    return append(
      ensure(this.model, "audioAssets", () => []),
      builder.fetchModel(),
    );
  }

  addTemplateModel(template: BMTemplateModel): void {
    ensure(this.model, "templateAssets", () => []).push(template);
  }

  // ---- Changing the clips of the main track: each tells whether there was one ----

  /** The display ranges stay as they are until `alignMainTrack`. */
  addTransition(id: number, transition: TransitionParam): boolean {
    return this.changeMainTrackClips(id, (clip) => {
      clip.transitionParam = deepCopy(transition);
      return true;
    });
  }

  addVideoFilter(id: number, filter: VideoFilterModel): boolean {
    return this.changeMainTrackClips(id, (clip) => {
      const effect = new CompoundEffectBuilder().fetchModel();
      effect.videoFilterModel = deepCopy(filter);
      clip.compoundEffect = effect;
      return true;
    });
  }

  addMainTrackAssetEffects(id: number, effects: ClipEffects): boolean {
    return this.changeMainTrackClips(id, (clip) =>
      placeEffects(clip, this.getCompensateClipRangeOnMainTrack(id), effects),
    );
  }

  // ---- Changing any asset by its id ----

  setBindTrackIdOfAsset(id: number, boundToId: number): boolean {
    return this.modifyAssetModel(id, (asset) => {
      asset.bindTrackId = boundToId;
    });
  }

  setDisplayRangeOfAsset(id: number, range: TimeRangeModel): boolean {
    return this.modifyAssetModel(id, (asset) => {
      if (asset.base) asset.base.displayRange = { ...range };
    });
  }

  setTransformOfAsset(id: number, transform: AssetTransform): boolean {
    return this.modifyAssetModel(id, (asset) => {
      const keyFrames = ensure(asset, "propertyKeyFrames", () => []);
      ensure(keyFrames, 0, createIdentityPropertyKeyFrame).assetTransform = { ...transform };
    });
  }

  modifyAssetModel(id: number, change: (asset: GenericAssetModel) => void): boolean {
    return this.forEachAssets([id], (asset) => {
      const model = getGenericAssetModelReference(asset);
      if (model) change(model);
      return model !== undefined;
    });
  }

  /** Visits every asset with one of the ids; true when any visit gave true. */
  forEachAssets(ids: number[], visit: (asset: DraftAsset) => boolean): boolean {
    const wanted = new Set<number | undefined>(ids);
    let answer = false;
    for (const asset of assetLists(this.model).flat())
      if (wanted.has(assetId(asset)) && visit(asset)) answer = true;
    return answer;
  }

  // ---- Structure ----

  /**
   * Inserts a clip with its sound and the spoken text of that sound. A bound asset lies in the source
   * time of the asset it is bound to; the offsets count from the start of that asset's clip range.
   */
  insertMainTrackAssetWithAudioAndTTS(
    index: number,
    track: BMVideoTrackAssetModel,
    audio?: { asset: BMVideoAudioAssetModel; offset: number },
    compText?: { asset: BMCompTextAssetModel; offset: number; duration: number },
  ): boolean {
    const clips = ensure(this.model, "trackAssets", () => []);
    if (index < 0 || index > clips.length) {
      logger.e(INSERT_TAG, `index:${index} out of range trackCount:${clips.length}`);
      return false;
    }
    clips.splice(index, 0, track);
    this.alignMainTrack();
    const clip = track.base?.base;
    logger.i(INSERT_TAG, `insert track ${clip?.id}`, "display:", clip?.displayRange);

    if (!audio) return true;
    ensure(this.model, "audioAssets", () => []).push(audio.asset);
    bind(audio.asset, track, audio.offset, lengthOf(clip?.clipRange));
    const sound = audio.asset.base?.base;
    const ranges = ["clip:", sound?.clipRange, "display:", sound?.displayRange];
    logger.i(INSERT_TAG, `insert audio ${sound?.id}`, ...ranges);

    if (!compText) return true;
    ensure(this.model, "compTextAssets", () => []).push(compText.asset);
    bind(compText.asset, audio.asset, compText.offset, compText.duration);
    const text = compText.asset.base?.base;
    logger.i(INSERT_TAG, `insert compText ${text?.id}`, "display:", text?.displayRange);
    return true;
  }

  /** Deletes assets with everything bound to them, at any depth. */
  deleteAssets(ids: number[]): void {
    deleteAssets(this.model, ids);
  }

  /** Gives the duration of the main track. */
  alignMainTrack(): number {
    return alignMainTrack(this.model);
  }

  /** Lays the clips end to end by their clip ranges alone, as if there were no transitions. */
  alignMainTrack1(): void {
    let time = 0;
    for (const { base } of this.model.trackAssets ?? []) {
      if (!base?.base) continue;
      const startTime = time;
      time += lengthOf(base.base.clipRange);
      base.base.displayRange = { startTime, endTime: time };
    }
  }

  /** What a clip shows of its source, transitions included; [-1, 0] for an id that names no clip. */
  getCompensateClipRangeOnMainTrack(id: number): TimeRangeModel {
    const clip = this.model.trackAssets?.find((asset) => assetId(asset) === id);
    if (!clip) {
      const text = `[getCompensateClipRangeOnMainTrack] assetId:${id} no found`;
      logger.w("EditSceneVideoProjectBuilder", text);
      return { startTime: -1, endTime: 0 };
    }
    const { compensateLeft, compensateRight } =
      BMVideoTrackAssetBuilder.getBMVideoTrackAssetCompensateBothEdge(this.model, clip);
    const { startTime = 0, endTime = 0 } = clip.base?.base?.clipRange ?? {};
    return { startTime: startTime - compensateLeft, endTime: endTime + compensateRight };
  }

  // ---- Played time: bind the draft again after each change, before the next question ----

  bindTimeModelGuruVideoProject(): boolean {
    return this.ensureTimeModelGuru().setVideoProjectModel(this.model);
  }

  /** Id of the main-track asset played at a time. */
  getBindIdFromMainTrackByRealTime(seconds: number): number {
    return this.ensureTimeModelGuru().getBindIdFromMainTrackByRealTime(seconds);
  }

  getRealRangeOfAsset(id: number): TimeRangeModel {
    const { start, end } = this.ensureTimeModelGuru().getRealRangeOfAsset(id);
    return { startTime: start, endTime: end };
  }

  getDisplayRangeOfAssetByRealTimeRange(id: number, range: TimeRangeModel): TimeRangeModel {
    const real = { start: range.startTime ?? 0, end: range.endTime ?? 0 };
    const guru = this.ensureTimeModelGuru();
    const { start, end } = guru.getDisplayRangeOfAssetByRealTimeRange(id, real);
    return { startTime: start, endTime: end };
  }

  ensureTimeModelGuru(): VideoProjectTimeModelGuru {
    this.timeModel ??= VideoProjectTimeModelGuru.create();
    return this.timeModel;
  }

  /** Whoever asked about played time calls this at the end: the engine's object isn't collected. */
  destroyTimeModelGuru(): void {
    this.timeModel?.destroy();
    this.timeModel = undefined;
  }

  private addClip(list: "trackAssets" | "subTrackAssets", info: PictureClipInfo): number {
    const builder = new BMVideoTrackAssetBuilder();
    setSource(builder, info);
    builder.outputWidth = info.width;
    builder.outputHeight = info.height;
    return append(
      ensure(this.model, list, () => []),
      builder.fetchModel(),
    );
  }

  private changeMainTrackClips(
    id: number,
    change: (clip: VideoTrackAssetModel) => boolean,
  ): boolean {
    let changed = false;
    for (const clip of this.model.trackAssets ?? [])
      if (clip.base && assetId(clip) === id && change(clip.base)) changed = true;
    return changed;
  }
}

function emptyDraft(): BMVideoProjectModel {
  return {
    majorVersion: modelDefaults.VIDEO_PROJECT_MAJOR_VERSION,
    minorVersion: modelDefaults.VIDEO_PROJECT_MINOR_VERSION,
    trackAssets: [],
    audioAssets: [],
    stickerAssets: [],
    subtitleStickerAssets: [],
    subTrackAssets: [],
    compTextAssets: [],
    videoEffects: [],
    compoundEffectAssets: [],
    templateAssets: [],
  };
}

function setSource(
  builder: BMVideoTrackAssetBuilder | BMVideoAudioAssetBuilder,
  info: ClipInfo,
): void {
  setBuilderMediaStreamUrl(builder, info.mediaStreamUrl);
  builder.duration = info.duration;
  builder.clipRange = { ...info.clipRange };
  if (typeof info.volume === "number") builder.volume = info.volume;
  if (typeof info.speed === "number") builder.speed = info.speed;
}

function append<Asset extends DraftAsset>(list: Asset[], asset: Asset): number {
  list.push(asset);
  return assetId(asset) ?? modelDefaults.ASSET_INVALID_ID;
}

function bind(asset: DraftAsset, to: DraftAsset, offset: number, duration: number): void {
  const model = getGenericAssetModelReference(asset);
  const followed = getGenericAssetModelReference(to)?.base;
  if (!model?.base || !followed) return;
  model.bindTrackId = followed.id;
  const startTime = (followed.clipRange?.startTime ?? 0) + offset;
  model.base.displayRange = { startTime, endTime: startTime + duration };
}

function lengthOf({ startTime = 0, endTime = 0 }: TimeRangeModel = {}): number {
  return endTime - startTime;
}
