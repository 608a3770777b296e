/**
 * The editor's working copy of a draft, sorted by tracks. Every panel reads and edits it; it becomes a
 * draft again for the preview, a save and an export. Times are seconds.
 */

import type {
  AssetTransform,
  CompTextAssetModel,
  PropertyKeyFrame,
  TextInfoModel,
  VideoAnimatedSubAssetModel,
  VideoAssetModel,
  VideoAudioAssetModel,
  VideoTrackAssetModel,
} from "#draft";

/** From the back of the picture to its front, then the sounds. */
export const trackKinds = [
  "main",
  "video",
  "sticker",
  "text",
  "subtitle",
  "audio",
  "music",
] as const;
export type TrackKind = (typeof trackKinds)[number];

export type ClipType = "video" | "image" | "transition" | "audio" | "text" | "subtitle";

export interface TimeRange {
  startTime: number;
  endTime: number;
}

/** What every clip has: which part of which source it shows, and when. */
export interface ClipSource extends VideoAssetModel {
  id: number;
  /** Length of the whole source. */
  duration: number;
  /** The used part of the source. */
  clipRange: TimeRange;
  /** The place on the timeline. */
  displayRange: TimeRange;
}

export interface ClipKeyFrame extends PropertyKeyFrame {
  assetTransform: AssetTransform;
}

/** The inner models. The first key frame holds a clip's placement. */
interface FilmModel extends VideoTrackAssetModel {
  base: ClipSource;
  volume: number;
  propertyKeyFrames: ClipKeyFrame[];
}
interface SoundModel extends VideoAudioAssetModel {
  base: ClipSource;
  volume: number;
}
interface StickerModel extends VideoAnimatedSubAssetModel {
  base: ClipSource;
  propertyKeyFrames: ClipKeyFrame[];
}
interface WritingModel extends CompTextAssetModel {
  base: ClipSource;
  /** The first layer holds the text. */
  compInfo: { layerInfos: { textInfo: TextInfoModel }[] };
  propertyKeyFrames: ClipKeyFrame[];
}

/** A sheet of small pictures of a video. */
export interface SpriteSheet {
  url: string;
  /** Pictures in a row. */
  column: number;
  /** Size of one picture, in pixels. */
  unitWidth: number;
  unitHeight: number;
  /** Source time between two pictures, in milliseconds. */
  intervalTime: number;
}

/** Where a clip lay over the film before a cut moved or shortened it. */
export interface Home {
  /** The moment of the film that it started with. */
  filmTime: number;
  duration: number;
  /** Where the cut has put it. Once the clip lies elsewhere, the user has placed it anew. */
  movedTo: TimeRange;
}

/** A clip that lies over the film and moves with it. */
interface Overlay {
  home?: Home;
}

export interface AudioInfo {
  audioWaveformUrl?: string;
}

/** A clip of the main track or of a video track above it. */
export interface FilmClip extends Overlay {
  type: "video" | "image" | "transition";
  path: string;
  name?: string;
  base: FilmModel;
  /** Empty until the service has made them. */
  spriteInfo?: SpriteSheet[];
  audioInfo?: AudioInfo;
}
export interface SoundClip extends Overlay {
  type: "audio";
  path: string;
  name: string;
  base: SoundModel;
}
export interface StickerClip extends Overlay {
  type: "image";
  path: string;
  name?: string;
  base: StickerModel;
}
/** A free text or a caption. */
export interface TextClip extends Overlay {
  type: "text" | "subtitle";
  base: WritingModel;
  /** `fontStyleId`: the caption style template last applied. */
  metadata?: { fontStyleId?: string };
}
export type TrackClip = FilmClip | SoundClip | StickerClip | TextClip;

/** Each kind is a list of tracks, each track a list of clips in time order. */
export interface TrackModel {
  /** The film, cut by its transcript. Its clips follow one another; the first track always exists. */
  main: FilmClip[][];
  /** B-roll and pictures over the film. */
  video: FilmClip[][];
  sticker: StickerClip[][];
  text: TextClip[][];
  /** The captions, built from the transcript. */
  subtitle: TextClip[][];
  /** Sound effects. */
  audio: SoundClip[][];
  /** The first track always exists. */
  music: SoundClip[][];
  /** Those before the last cut, which may have left none. */
  keptLooks?: ClipLooks;
}

/** What restored words look like. */
export interface ClipLooks {
  film?: FilmClip;
  /** The first two. */
  captions: TextClip[];
}

/** The looks that film and captions have now or had last. */
export function looksOf({ main, subtitle, keptLooks }: TrackModel): ClipLooks {
  const [first = keptLooks?.captions[0], second = keptLooks?.captions[1]] = subtitle[0] ?? [];
  return {
    film: main[0]?.[0] ?? keptLooks?.film,
    captions: [first, second].filter((clip) => clip !== undefined),
  };
}

export const EmptyModel: TrackModel = {
  main: [],
  video: [],
  sticker: [],
  text: [],
  subtitle: [],
  audio: [],
  music: [],
};

/**
 * Marks a model that was put together outside a recipe as frozen, at its top alone. The store would
 * otherwise walk all of it to freeze it, which takes longer than most edits.
 */
export function sealModel(model: TrackModel): TrackModel {
  for (const kind of trackKinds) {
    for (const track of model[kind]) Object.freeze(track);
    Object.freeze(model[kind]);
  }
  return Object.freeze(model);
}

/** The tracks of any kind, for edits that treat all kinds alike. */
export function tracksOf(model: TrackModel, kind: TrackKind): TrackClip[][] {
  return model[kind];
}

/** The clip's placement in the frame; nothing for a sound. */
export function transformOfClip(clip: TrackClip): AssetTransform | undefined {
  return clip.type === "audio" ? undefined : clip.base.propertyKeyFrames[0].assetTransform;
}

/** The clip with another placement in the frame. */
export function withTransform<Clip extends Exclude<TrackClip, SoundClip>>(
  clip: Clip,
  changed: AssetTransform,
): Clip {
  const [first, ...others] = clip.base.propertyKeyFrames;
  const assetTransform = { ...first.assetTransform, ...changed };
  const propertyKeyFrames = [{ ...first, assetTransform }, ...others];
  return { ...clip, base: { ...clip.base, propertyKeyFrames } };
}

/** The clip with another part of its source, another place on the timeline, or another id. */
export function withSource<Clip extends TrackClip>(clip: Clip, changed: Partial<ClipSource>): Clip {
  return { ...clip, base: { ...clip.base, base: { ...clip.base.base, ...changed } } };
}

/** Whether no kind holds a track. */
export function isEmptyTrackModel(model: TrackModel): boolean {
  return trackKinds.every((kind) => model[kind].length === 0);
}
