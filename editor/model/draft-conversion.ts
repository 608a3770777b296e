/** The track model from a stored draft, and a draft from the track model. */

import type { ProjectSprite } from "#app/contract";
import {
  type AssetTransform,
  BMAssetMediaType,
  type BMCompTextAssetModel,
  type BMHome,
  type BMKeptLooks,
  type BMVideoAnimatedSubAssetModel,
  type BMVideoAudioAssetModel,
  type BMVideoProjectModel,
  type BMVideoTrackAssetModel,
  isStillPicture,
  type PropertyKeyFrame,
  SourceType,
  type TimeRangeModel,
  type VideoAssetModel,
  webAddress,
} from "#draft";
import { ModelUtility } from "#editor-kernel/draft";
import type { AspectRatio } from "./aspect-ratio.ts";
import type {
  AudioInfo,
  ClipKeyFrame,
  ClipLooks,
  ClipSource,
  FilmClip,
  Home,
  SoundClip,
  SpriteSheet,
  StickerClip,
  TextClip,
  TimeRange,
  TrackClip,
  TrackModel,
} from "./track-model.ts";

/** The service's record of the film's sheets of small pictures; without addresses there are none yet. */
export type SpriteRecord = Partial<ProjectSprite> & Pick<ProjectSprite, "urls">;

/** Takes the path of an asset and gives the one to write. */
type PathConverter = (path: string) => string;

/** A stored draft, sorted by tracks. */
export function draft2TrackModel(
  draft: BMVideoProjectModel,
  sprite: SpriteRecord,
  waveformUrl?: string,
): TrackModel {
  const {
    trackAssets,
    subTrackAssets,
    stickerAssets,
    audioAssets = [],
    compTextAssets = [],
    keptLooks,
  } = draft;
  const overview = {
    spriteInfo: formatSpriteInfo(sprite),
    audioInfo: formatAudioInfo(waveformUrl),
  };
  const isMusic = ({ sourceType }: BMVideoAudioAssetModel) =>
    sourceType === SourceType.SOURCE_MUSIC;
  const isCaption = ({ sourceType }: BMCompTextAssetModel) =>
    sourceType === SourceType.SOURCE_AI_GENERATE_TEXT;

  const main = toTracks(trackAssets, (asset) => ({ ...filmClip(asset), ...overview }));
  const music = toTracks(audioAssets.filter(isMusic), soundClip);
  return {
    main: main.length > 0 ? main : [[]],
    video: toTracks(subTrackAssets, filmClip),
    sticker: toTracks(stickerAssets, stickerClip),
    text: toTracks(
      compTextAssets.filter((asset) => !isCaption(asset)),
      (asset) => textClip(asset, "text"),
    ),
    subtitle: toTracks(compTextAssets.filter(isCaption), (asset) => textClip(asset, "subtitle")),
    audio: toTracks(
      audioAssets.filter((asset) => !isMusic(asset)),
      soundClip,
    ),
    music: music.length > 0 ? music : [[]],
    ...(keptLooks && { keptLooks: looksFrom(keptLooks) }),
  };
}

/** The draft for the preview, a save or an export. It shares nothing that the kernel writes into. */
export function trackModel2Draft(
  model: TrackModel,
  aspectRatio?: AspectRatio,
  pathConverters: PathConverter[] = [],
): BMVideoProjectModel {
  const media = <Clip extends Exclude<TrackClip, TextClip>>({ path, base }: Clip) =>
    mediaOf<Clip["base"]>(
      pathConverters.reduce((converted, convert) => convert(converted), path),
      base,
    );
  const asset = <Clip extends Exclude<TrackClip, TextClip>>(clip: Clip, trackIndex: number) => ({
    ...media(clip),
    ...nameOf(clip),
    ...homeOf(clip),
    trackIndex,
  });
  const film = (clip: FilmClip, trackIndex: number): BMVideoTrackAssetModel => ({
    ...asset(clip, trackIndex),
    mediaType: mediaTypes[clip.type],
  });
  const text = (clip: TextClip, trackIndex: number): BMCompTextAssetModel => ({
    base: { ...clip.base },
    ...homeOf(clip),
    trackIndex,
    ...(clip.metadata?.fontStyleId && { fontStyleId: clip.metadata.fontStyleId }),
  });
  const looks = ({ film: clip, captions }: ClipLooks): BMKeptLooks => ({
    ...(clip && { film: film(clip, 0) }),
    captions: captions.map((caption) => text(caption, 0)),
  });
  // With a clip of the film and two captions, nobody asks for others.
  const needsLooks = !model.main[0]?.length || !model.subtitle[0]?.[1];
  const from =
    (sourceType: SourceType) =>
    <Asset extends object>(asset: Asset) => ({ ...asset, sourceType });

  return {
    majorVersion: ModelUtility.VIDEO_PROJECT_MAJOR_VERSION,
    minorVersion: ModelUtility.VIDEO_PROJECT_MINOR_VERSION,
    ...(aspectRatio && { aspectRatio: { ...aspectRatio } }),
    trackAssets: toAssets(model.main, film),
    subTrackAssets: toAssets(model.video, film),
    stickerAssets: toAssets(model.sticker, asset),
    audioAssets: [
      ...toAssets(model.audio, asset),
      ...toAssets(model.music, asset).map(from(SourceType.SOURCE_MUSIC)),
    ],
    compTextAssets: [
      ...toAssets(model.text, text),
      ...toAssets(model.subtitle, text).map(from(SourceType.SOURCE_AI_GENERATE_TEXT)),
    ],
    ...(needsLooks && model.keptLooks && { keptLooks: looks(model.keptLooks) }),
  };
}

/** Empty without sheets: a clip then makes its own small pictures. */
export function formatSpriteInfo({
  urls,
  column = 1,
  unitWidth = 0,
  unitHeight = 0,
  intervalTime = 0,
}: SpriteRecord): SpriteSheet[] {
  return urls.map((url) => ({ url, column, unitWidth, unitHeight, intervalTime }));
}

export function formatAudioInfo(waveformUrl?: string): AudioInfo {
  return { audioWaveformUrl: waveformUrl };
}

const mediaTypes: Record<FilmClip["type"], BMAssetMediaType> = {
  video: BMAssetMediaType.ASSET_MEDIA_TYPE_VIDEO,
  image: BMAssetMediaType.ASSET_MEDIA_TYPE_STATIC_IMAGE,
  transition: BMAssetMediaType.ASSET_MEDIA_TYPE_UNKNOWN,
};

/** No project comes near; a broken draft may name any track. */
const MAX_TRACKS = 1000;

function toTracks<Asset extends { trackIndex?: number }, Clip extends TrackClip>(
  assets: Asset[] = [],
  toClip: (asset: Asset) => Clip,
): Clip[][] {
  const tracks: Clip[][] = [];
  for (const asset of assets) {
    const index = Math.min(Math.max(asset.trackIndex ?? 0, 0), MAX_TRACKS);
    while (tracks.length <= index) tracks.push([]);
    tracks[index].push(toClip(asset));
  }
  const startOf = ({ base }: Clip) => base.base.displayRange.startTime;
  for (const track of tracks) track.sort((a, b) => startOf(a) - startOf(b));
  return tracks;
}

function toAssets<Clip, Asset>(
  tracks: Clip[][],
  toAsset: (clip: Clip, trackIndex: number) => Asset,
): Asset[] {
  return tracks.flatMap((track, index) => track.map((clip) => toAsset(clip, index)));
}

function filmClip(asset: BMVideoTrackAssetModel): FilmClip {
  const { base = {} } = asset;
  const path = pathOf(asset);
  return {
    type: isStillPicture(path, asset.mediaType) ? "image" : "video",
    path,
    ...nameOf(asset),
    ...homeOf(asset),
    base: {
      ...base,
      base: sourceOf(base.base),
      volume: base.volume ?? 1,
      propertyKeyFrames: keyFramesOf(base.propertyKeyFrames),
    },
  };
}

function soundClip(asset: BMVideoAudioAssetModel): SoundClip {
  const { base = {}, name = "" } = asset;
  return {
    type: "audio",
    path: pathOf(asset),
    name,
    ...homeOf(asset),
    base: { ...base, base: sourceOf(base.base), volume: base.volume ?? 1 },
  };
}

function stickerClip(asset: BMVideoAnimatedSubAssetModel): StickerClip {
  const { base = {} } = asset;
  return {
    type: "image",
    path: pathOf(asset),
    ...nameOf(asset),
    ...homeOf(asset),
    base: {
      ...base,
      base: sourceOf(base.base),
      propertyKeyFrames: keyFramesOf(base.propertyKeyFrames),
    },
  };
}

function textClip(asset: BMCompTextAssetModel, type: TextClip["type"]): TextClip {
  const { base = {}, fontStyleId } = asset;
  const [first = {}, ...others] = base.compInfo?.layerInfos ?? [];
  const layerInfos = [first, ...others].map((layer) => ({
    ...layer,
    textInfo: layer.textInfo ?? {},
  }));
  return {
    type,
    base: {
      ...base,
      base: sourceOf(base.base),
      compInfo: { ...base.compInfo, layerInfos },
      propertyKeyFrames: keyFramesOf(base.propertyKeyFrames),
    },
    ...homeOf(asset),
    ...(fontStyleId && { metadata: { fontStyleId } }),
  };
}

function looksFrom({ film, captions = [] }: BMKeptLooks): ClipLooks {
  return {
    ...(film && { film: filmClip(film) }),
    captions: captions.map((asset) => textClip(asset, "subtitle")),
  };
}

function sourceOf(source: VideoAssetModel = {}): ClipSource {
  return {
    ...source,
    id: source.id ?? ModelUtility.generateAssetId(),
    duration: source.duration ?? source.clipRange?.endTime ?? 0,
    clipRange: rangeOf(source.clipRange),
    displayRange: rangeOf(source.displayRange),
  };
}

function rangeOf({ startTime = 0, endTime = 0 }: TimeRangeModel = {}): TimeRange {
  return { startTime, endTime };
}

function keyFramesOf([first = {}, ...others]: PropertyKeyFrame[] = []): ClipKeyFrame[] {
  const complete = (keyFrame: PropertyKeyFrame): ClipKeyFrame => {
    const assetTransform: AssetTransform = keyFrame.assetTransform ?? {};
    return { ...keyFrame, assetTransform };
  };
  return [first, ...others].map(complete);
}

/** A home that others have written in part is none. */
function homeOf({ home }: { home?: BMHome }): { home?: Home } {
  const { filmTime, duration, movedTo } = home ?? {};
  if (filmTime === undefined || duration === undefined || !movedTo) return {};
  return { home: { filmTime, duration, movedTo: rangeOf(movedTo) } };
}

function nameOf({ name }: { name?: string }) {
  return name ? { name } : {};
}

function pathOf({ path, base }: { path?: string; base?: { base?: VideoAssetModel } }): string {
  return path || base?.base?.path || "";
}

/** A web address is streamed and belongs to the wrapper; any other path names a file of the engine. */
function mediaOf<Inner extends { base: ClipSource }>(path: string, base: Inner) {
  if (webAddress(path)) return { path, base: { ...base } };
  return { base: { ...base, base: { ...base.base, ...(path && { path }) } } };
}
