/*
 * Turns a manifest of video, audio and subtitle sets into one bundle of levels for each video
 * codec. A first pass over the sets collects levels and tracks, and on the way settles the
 * container, the duration and whether the source is live. Subtitle files then get a single
 * fragment each, which has to wait until the duration is known. Last, the video levels are grouped
 * by codec, and each group is handed the same track arrays and the same `meta` object, so a change
 * made through one group shows in the others.
 */
import { CodecType, MediaBox, StereoType, StreamType } from "#player/base";
import { boxFromAddress, isHlsBox } from "./box.ts";
import { codecTypeFromString, splitV2Codecs } from "./codecs.ts";
import { isListOf, type JsonObject, numberOf, textOf, textsOf } from "./fields.ts";
import { Fragment } from "./fragment.ts";
import { defaultIndex, Level, type LevelMeta, PlaylistLevel } from "./level.ts";
import type { MediaLevels, SourceMeta } from "./media-desc.ts";

/** The manifest of the publishing service: sets of video, sound and subtitles. */
export interface ManifestV2 {
  adaptationSet: JsonObject[];
}

/** What a publication is for. */
export enum BusinessType {
  LongVideo = 1,
  ShortVideo = 2,
  /**
   * `parseManifestV2` tests the live kinds as a range, from this value to `LivePlayBack`, so a
   * kind numbered in between would count as live.
   */
  LiveGame = 3,
  LiveShow = 4,
  /** A live recording that is watched behind its edge. */
  LivePlayBack = 5,
}

/** The levels of one video codec. */
interface CodecGroup {
  codecType: CodecType;
  mediaLevels: MediaLevels;
}

/** Longer inline playlists are not searched for the kind of their fragments. */
const MAX_SEARCHED_SLICE = 2048;

/**
 * A media type that isn't listed gives `undefined`, which leaves the choice to the first
 * representation that is read.
 */
const boxByMediaType: Record<string, MediaBox> = {
  1: MediaBox.hls_ts,
  2: MediaBox.mp4,
  3: MediaBox.flv,
  4: MediaBox.hls_fmp4,
};

/** The manifest's own codec names; a longer name counts as the first that it begins with. */
const codecNames: [name: string, type: CodecType][] = [
  ["avc", CodecType.h264],
  ["venus", CodecType.hevc],
  ["hevc", CodecType.hevc],
  ["av1", CodecType.av1],
  ["qrx3", CodecType.qrx3],
  ["qrx4", CodecType.qrx4],
  ["qrx5", CodecType.qrx5],
  ["qrx6", CodecType.qrx6],
  ["qrx7", CodecType.qrx30],
  ["qrx30", CodecType.qrx30],
];

const metaFields = [
  "version",
  "videoId",
  "videoBaseFeature",
  "videoAestheticFeature",
  "videoFeature",
];

const loudnessFields = [
  "agc",
  "mute",
  "oriLoudness",
  "makeupGain",
  "normalizeGain",
  "realLoudness",
  "realNormalizeGain",
];

/**
 * Checks just that the lists are lists. What a representation holds stays unchecked, so its fields
 * are read through converters such as `textOf` and `numberOf`.
 */
export function isManifestV2(source: JsonObject): source is JsonObject & ManifestV2 {
  return isListOf(source.adaptationSet, ({ representation }) =>
    isListOf(representation, () => true),
  );
}

/** One group for each video codec, in the order in which the manifest names them. */
export function parseManifestV2(source: ManifestV2 & JsonObject): CodecGroup[] {
  const meta = pick(source, metaFields, Boolean);
  // Tested by its type and not picked with the other fields, since `Boolean` would drop a start
  // time of 0.
  if (typeof source.programStartTime === "number") meta.programStartTime = source.programStartTime;
  const { businessType } = source;
  const business = numberOf(businessType);
  // Stays `undefined` when the manifest doesn't tell. A business type decides first; a set's
  // duration other than 0 can then fill the gap with `false`, but doesn't overrule it: type 5 with
  // a duration of 8000 is still live.
  let isLive: boolean | undefined;
  if (businessType !== undefined && businessType !== null)
    isLive = business >= BusinessType.LiveGame && business <= BusinessType.LivePlayBack;

  let box = boxByMediaType[String(source.mediaType)];
  let duration = 0;
  const levels: Level[] = [];
  const audioTracks: PlaylistLevel[] = [];
  const subtitleTracks: PlaylistLevel[] = [];
  const lists = { main: levels, audio: audioTracks, subtitle: subtitleTracks };

  for (const set of source.adaptationSet) {
    // From milliseconds to seconds. The first duration that isn't 0 stands for the whole source.
    const setDuration = numberOf(set.duration) / 1000;
    if (setDuration !== 0) {
      isLive ??= false;
      duration ||= setDuration;
    }
    const kind = kindOfSet(set);
    if (!kind) continue;
    describeSet(meta, kind, set);
    // The index counts within this set, before the levels are grouped. The second level of a codec
    // group may therefore have index 2, so `level.index` is no position in `levels`.
    for (const [index, representation] of representationsOf(set).entries()) {
      // Assigned once: the first representation decides for those after it, even when its kind
      // comes out as unknown.
      box ??= boxOfRepresentation(representation);
      const url = textOf(representation.url);
      const isPlaylist = isHlsBox(box);
      // Video in a plain file needs no playlist fields. Sound and subtitles go on to a
      // `PlaylistLevel` even then, as their lists require it.
      if (kind === StreamType.MAIN && !isPlaylist) {
        levels.push(fillLevel(new Level(url), representation, index));
        continue;
      }
      const level = new PlaylistLevel(url);
      fillLevel(level, representation, index);
      if (isPlaylist) {
        level.id = numberOf(representation.id ?? index);
        level.lang = textOf(set.language);
        level.m3u8Slice = textOf(representation.m3u8Slice) || undefined;
        level.totalduration = setDuration || duration;
      }
      lists[kind].push(level);
    }
  }
  for (const [index, track] of subtitleTracks.entries()) makeOneFragment(track, index, duration);

  const groups = groupByCodec(levels);
  return groups.map(([codecType, group]) => {
    const slice = group[0] instanceof PlaylistLevel ? group[0].m3u8Slice : undefined;
    // Codecs may come in different fragments, so with several groups the inline playlist of a
    // group's first level can replace the common container. An answer of unknown is ignored, as it
    // would erase what `mediaType` or an address has told.
    if (groups.length > 1 && slice) {
      const own = boxFromM3u8Slice(slice);
      if (isHlsBox(own)) box = own;
    }
    return {
      codecType,
      mediaLevels: {
        levels: group,
        def: defaultIndex(group),
        ...(audioTracks.length > 0 && { audioTracks }),
        ...(subtitleTracks.length > 0 && { subtitleTracks }),
        box,
        isLive,
        meta,
        stereoType: source.stereoType === 1 ? StereoType.V360 : StereoType.Normal,
        isLiveShift: business === BusinessType.LivePlayBack,
      },
    };
  });
}

/** The kind of fragments that a playlist lists. */
export function boxFromM3u8Slice(slice: string): MediaBox {
  if (slice.length >= MAX_SEARCHED_SLICE) return MediaBox.unknown;
  // The last line that is neither blank nor a tag is taken as the address: with a.m4s followed by
  // b.ts, the answer is `hls_ts`.
  const address = slice
    .split("\n")
    .map((line) => line.trim())
    .findLast((line) => line !== "" && !line.startsWith("#"));
  const box = boxFromAddress(address ?? "");
  if (box === MediaBox.ts) return MediaBox.hls_ts;
  return box === MediaBox.mp4 ? MediaBox.hls_fmp4 : MediaBox.unknown;
}

/**
 * A set without a MIME type counts as video. Subtitles have to match exactly; `image/png`, for
 * one, gives `undefined`, and the caller skips the set.
 */
function kindOfSet({ mimeType }: JsonObject): StreamType | undefined {
  const mime = textOf(mimeType);
  if (!mime || mime.includes("video")) return StreamType.MAIN;
  if (mime.includes("audio")) return StreamType.AUDIO;
  return mime === "text/vtt" ? StreamType.SUBTITLE : undefined;
}

/**
 * Writes into the shared `meta`, with the duration still in the manifest's milliseconds. A later
 * set of the same kind overwrites an earlier one.
 */
function describeSet(meta: SourceMeta, kind: StreamType, { mimeType, duration }: JsonObject): void {
  const name = { main: "video", audio: "audio", subtitle: "subtitle" }[kind];
  if (mimeType) meta[`${name}MimeType`] = mimeType;
  if (kind !== StreamType.SUBTITLE && duration !== undefined) meta[`${name}Duration`] = duration;
}

function representationsOf(set: JsonObject): JsonObject[] {
  return isListOf(set.representation, () => true) ? set.representation : [];
}

function boxOfRepresentation({ m3u8Slice, url }: JsonObject): MediaBox {
  return m3u8Slice ? boxFromM3u8Slice(textOf(m3u8Slice)) : boxFromAddress(textOf(url));
}

function fillLevel(level: Level, representation: JsonObject, index: number): Level {
  const { width, height, fileSize } = representation;
  level.url.push(...textsOf(representation.backupUrl));
  level.index = index;
  level.maxBitrate = numberOf(representation.maxBitrate);
  // An average of 0 or none falls back to the maximum: 0 and 2500 give 2500. Nothing is divided
  // here, unlike in version 1.
  level.bitrate = numberOf(representation.avgBitrate) || level.maxBitrate;
  level.qualityType = textOf(representation.qualityType);
  level.qualityLabel = textOf(representation.qualityLabel);
  level.codec = textOf(representation.codecs);
  level.videoCodec = splitV2Codecs(level.codec).video;
  // The manifest's own name wins over the codec string: "qrx7" beside "hvc1.1" gives `qrx30`.
  level.vCodecType =
    codecTypeFromName(textOf(representation.videoCodec)) ?? codecTypeFromString(level.videoCodec);
  level.hdr = numberOf(representation.hdrType);
  if (width && height) {
    level.width = numberOf(width);
    level.height = numberOf(height);
  }
  if (typeof fileSize === "number") level.fileSize = fileSize;
  level.hidden = Boolean(representation.hidden);
  level.enableAdaptive = !representation.disableAdaptive;
  level.default = Boolean(representation.defaultSelect);
  level.meta = describeLevel(representation);
  return level;
}

/**
 * The exact match has to come first: by prefix alone, "qrx30" would stop at "qrx3", which stands
 * earlier in the table. An empty name matches nothing, so the caller falls back to the codec
 * string.
 */
function codecTypeFromName(name: string): CodecType | undefined {
  const exact = codecNames.find(([key]) => key === name);
  return (exact ?? codecNames.find(([key]) => name.startsWith(key)))?.[1];
}

function describeLevel(representation: JsonObject): LevelMeta {
  const { comment, plimScore, agc } = representation;
  return {
    ...(comment !== undefined && { comment: textOf(comment) }),
    ...(plimScore !== undefined && { plimScore }),
    ...(typeof agc === "boolean" && { loudness: pick(representation, loudnessFields) }),
  };
}

/** Subtitles that are no playlist come in one piece. */
function makeOneFragment(track: PlaylistLevel, index: number, duration: number): void {
  // A playlist, whether named by address or brought inline, is left as it is.
  if (isHlsBox(boxFromAddress(track.currentUrl)) || track.m3u8Slice) return;
  const fragment = new Fragment();
  fragment.type = StreamType.SUBTITLE;
  fragment.sn = 1;
  fragment.level = index;
  fragment.url = track.currentUrl;
  fragment.duration = duration;
  track.fragments = [fragment];
  track.index = index;
  track.live = false;
  track.endSN = 1;
  track.totalduration = duration;
  track.targetduration = duration;
}

/**
 * A `Map` keeps the order of insertion, so groups follow the first level of their codec, and
 * levels keep their order within a group.
 */
function groupByCodec(levels: Level[]): [CodecType, Level[]][] {
  const groups = new Map<CodecType, Level[]>();
  for (const level of levels) {
    const group = groups.get(level.vCodecType);
    if (group) group.push(level);
    else groups.set(level.vCodecType, [level]);
  }
  return [...groups];
}

/**
 * The default test keeps `false` and 0 and drops just what is missing; passing `Boolean` drops
 * those as well.
 */
function pick(
  source: JsonObject,
  fields: string[],
  isWanted: (value: unknown) => boolean = (value) => value !== undefined,
): JsonObject {
  return Object.fromEntries(
    fields.map((field) => [field, source[field]]).filter(([, value]) => isWanted(value)),
  );
}
