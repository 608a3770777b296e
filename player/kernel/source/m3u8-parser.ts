/**
 * HTTP Live Streaming playlists, RFC 8216. Tags that the kernel does not interpret stay with the
 * fragment they stand before.
 */

import type { Logger } from "#logging";
import { CodecType, StreamType } from "#player/base";
import { resolveAddress } from "./addresses.ts";
import { splitCodecs } from "./codecs.ts";
import { Fragment, INIT_SEGMENT } from "./fragment.ts";
import { PlaylistLevel } from "./level.ts";
import { LevelKey } from "./level-key.ts";

const TAG = "m3u8-parser";

/** Bytes of an initialisation vector. */
const VECTOR_SIZE = 16;

/** Methods whose keys are fetched; after any other the fragments are clear. */
const encryptionMethods = ["AES-128", "SAMPLE-AES", "SAMPLE-AES-CENC"];

/** The codec that a group of renditions goes with. */
export interface AudioGroup {
  id: string | number;
  codec: string;
}

type Attributes = Record<string, string | undefined>;

/** Parses master playlists, what they name, and the playlists of levels and tracks. */
export const M3u8Parser = { parseMasterPlaylist, parseMasterPlaylistMedia, parseLevelPlaylist };

/** One level for each variant stream. */
function parseMasterPlaylist(text: string, baseUrl: string): PlaylistLevel[] {
  const variants = text.matchAll(/#EXT-X-STREAM-INF:([^\r\n]*)[\r\n]+([^\r\n]+)/g);
  return [...variants].map(([, list = "", address = ""]) => {
    const attributes = parseAttributes(list);
    const level = new PlaylistLevel(resolveAddress(baseUrl, address));
    level.attrs = attributes;
    const [, width, height] = /^(\d+)x(\d+)$/.exec(attributes.RESOLUTION ?? "") ?? [];
    if (width && height) {
      level.width = Number(width);
      level.height = Number(height);
    }
    level.maxBitrate = parseBitrate(attributes.BANDWIDTH);
    level.bitrate = parseBitrate(attributes["AVERAGE-BANDWIDTH"]) || level.maxBitrate;
    level.name = attributes.NAME;
    splitCodecs(attributes.CODECS ?? "", level);
    if (level.videoCodec.includes("avc1")) {
      level.vCodecType = CodecType.h264;
      level.videoCodec = toHexadecimal(level.videoCodec);
    }
    return level;
  });
}

/** One track for each rendition of that type. */
function parseMasterPlaylistMedia(
  text: string,
  baseUrl: string,
  type: "AUDIO" | "SUBTITLES",
  audioGroups: AudioGroup[] = [],
): PlaylistLevel[] {
  const renditions = [...text.matchAll(/#EXT-X-MEDIA:([^\r\n]*)/g)]
    .map(([, list = ""]) => parseAttributes(list))
    .filter((attributes) => attributes.TYPE === type);
  return renditions.map((attributes, index) => {
    const uri = attributes.URI;
    const track = new PlaylistLevel(uri ? resolveAddress(baseUrl, uri) : "");
    track.attrs = attributes;
    track.index = index;
    track.id = index;
    track.groupId = attributes["GROUP-ID"] ?? "";
    track.instreamId = attributes["INSTREAM-ID"] ?? "";
    track.name = attributes.NAME ?? attributes.LANGUAGE;
    track.type = type;
    track.default = attributes.DEFAULT === "YES";
    track.autoselect = attributes.AUTOSELECT === "YES";
    track.forced = attributes.FORCED === "YES";
    track.lang = attributes.LANGUAGE ?? "";
    const group = audioGroups.find(({ id }) => id === track.groupId) ?? audioGroups[0];
    if (group) track.audioCodec = group.codec;
    return track;
  });
}

/** `startSN` numbers the first fragment of a playlist that doesn't say so itself. */
function parseLevelPlaylist(
  logger: Logger,
  text: string,
  baseUrl: string,
  levelId: number,
  type: StreamType = StreamType.MAIN,
  urlId = 0,
  startSN = 0,
): PlaylistLevel {
  const reader = new MediaPlaylistReader(baseUrl, levelId, type, urlId, startSN);
  for (const line of text.split(/[\r\n]+/)) reader.readLine(line.trimEnd());
  return reader.finish(logger);
}

/** Parses the playlist that a level brought along, once; nothing when there is none, or it is empty. */
export function parseLevelSlice(
  logger: Logger,
  level: PlaylistLevel,
  type: StreamType,
): PlaylistLevel | undefined {
  const slice = level.m3u8Slice;
  if (!slice) return undefined;
  level.m3u8Slice = undefined;
  const parsed = parseLevelPlaylist(logger, slice, level.url[0] ?? "", level.index, type);
  return parsed.hasFrag ? parsed : undefined;
}

class MediaPlaylistReader {
  private readonly level: PlaylistLevel;
  private fragment = new Fragment();
  private previous: Fragment | undefined;
  private key: LevelKey | undefined;
  /** All that the playlist has named so far; that of the level is in force. */
  private readonly initSegments: Fragment[] = [];
  private discontinuities = 0;
  private time = 0;
  /** Fragments before the first that has a date. */
  private undated: number | undefined;

  constructor(
    private readonly baseUrl: string,
    private readonly levelId: number,
    private readonly type: StreamType,
    private readonly urlId: number,
    private nextSN: number,
  ) {
    this.level = new PlaylistLevel(baseUrl);
  }

  readLine(line: string): void {
    const [, duration, , title, rest = ""] =
      /^#EXTINF: *(\d+(?:\.\d*)?|\.\d+) *(,(.*))?(.*)$/.exec(line) ?? [];
    if (duration) {
      this.fragment.duration = Number.parseFloat(duration);
      this.fragment.title = title?.trim() || null;
      const { title: name } = this.fragment;
      this.fragment.tagList.push(name ? ["INF", duration, name] : ["INF", duration]);
      this.readAddress(rest);
    } else if (line.startsWith("#")) {
      const [, name = "", value] = /^#([^:]*)(?::(.*))?$/.exec(line) ?? [];
      if (!this.readTag(name, value ?? ""))
        this.fragment.tagList.push(value ? [name, value] : [name]);
    } else {
      this.readAddress(line);
    }
  }

  finish(logger: Logger): PlaylistLevel {
    const { level } = this;
    const { fragments } = level;
    level.totalduration = this.time;
    level.averagetargetduration = this.time / fragments.length;
    level.endSN = this.nextSN - 1;
    const [first] = fragments;
    const isMp4 = fragments.every(({ relurl = "" }) => /\.(mp4|m4s|m4v|m4a)$/i.test(relurl));
    if (!level.initSegment && first && isMp4) {
      logger.w(
        TAG,
        "MP4 fragments found but no init segment (probably no MAP, incomplete M3U8), trying to fetch SIDX",
      );
      level.initSegment = this.makeInitSegment(first.relurl);
      level.needSidxRanges = true;
    }
    for (let i = (this.undated ?? 0) - 1; i >= 0; i--) {
      const fragment = fragments[i];
      const date = fragments[i + 1]?.programDateTime ?? null;
      if (fragment && date !== null)
        fragment.programDateTime = date - 1000 * (fragment.duration ?? 0);
    }
    return level;
  }

  private readAddress(line: string): void {
    const address = /^ *(\S[\S ]*)/.exec(line)?.[1];
    const { fragment, level } = this;
    if (!address || address.startsWith("#") || !Number.isFinite(fragment.duration)) return;
    fragment.type = this.type;
    fragment.start = this.time;
    fragment.levelkey = this.key;
    fragment.initSegment = level.initSegment ?? undefined;
    fragment.sn = this.nextSN++;
    fragment.level = this.levelId;
    fragment.cc = this.discontinuities;
    fragment.urlId = this.urlId;
    fragment.baseurl = this.baseUrl;
    fragment.relurl = address;
    assignDate(fragment, this.previous);
    level.fragments.push(fragment);
    this.previous = fragment;
    this.time += fragment.duration ?? 0;
    this.fragment = new Fragment();
  }

  /** Answers whether the tag is understood. */
  private readTag(name: string, value: string): boolean {
    const { fragment, level } = this;
    const number = Number.parseInt(/^\s*\d+/.exec(value)?.[0] ?? "", 10);
    const exact = /^\d/.test(value) ? number : Number.NaN;
    switch (name) {
      case "EXTM3U":
        return true;
      case "EXT-X-ENDLIST":
        level.live = false;
        return true;
      case "EXT-X-DISCONTINUITY":
        this.discontinuities++;
        fragment.tagList.push(["DIS"]);
        return true;
      case "EXT-X-GAP":
        fragment.isGap = true;
        fragment.tagList.push([name]);
        return true;
      case "EXT-X-PLAYLIST-TYPE":
        level.type = value.toUpperCase();
        // Nothing may be added to it, even when its end is not marked.
        if (level.type === "VOD") level.live = false;
        return true;
      case "EXT-X-MEDIA-SEQUENCE":
        if (Number.isNaN(number)) return false;
        level.startSN = number;
        this.nextSN = number;
        return true;
      case "EXT-X-TARGETDURATION":
        if (Number.isNaN(number)) return false;
        // Encoders round: their fragments are shorter than half a second.
        level.targetduration = number || 0.5;
        return true;
      case "EXT-X-VERSION":
        if (Number.isNaN(exact)) return false;
        level.version = exact;
        return true;
      case "EXT-X-DISCONTINUITY-SEQUENCE":
        if (Number.isNaN(exact)) return false;
        this.discontinuities = exact;
        return true;
      case "EXT-X-BYTERANGE":
        fragment.setByteRange(value.replace(/^:+/, ""), this.previous);
        return true;
      case "EXT-X-PROGRAM-DATE-TIME":
        fragment.rawProgramDateTime = value;
        fragment.tagList.push(["PROGRAM-DATE-TIME", value]);
        this.undated ??= level.fragments.length;
        return true;
      case "EXT-X-KEY":
        this.readKey(parseAttributes(value));
        return true;
      case "EXT-X-START": {
        const offset = Number.parseFloat(parseAttributes(value)["TIME-OFFSET"] ?? "");
        if (Number.isFinite(offset)) level.startTimeOffset = offset;
        return true;
      }
      case "EXT-X-MAP":
        this.readMap(parseAttributes(value));
        return true;
      default:
        return false;
    }
  }

  private readKey({ METHOD, URI, IV }: Attributes): void {
    if (!METHOD) return;
    this.key = new LevelKey(this.baseUrl, URI);
    if (!URI || !encryptionMethods.includes(METHOD)) return;
    this.key.method = METHOD;
    if (IV) this.key.iv = parseVector(IV);
  }

  /** Playlists may change it, and name it again after each advertisement, or for each fragment. */
  private readMap({ URI, BYTERANGE }: Attributes): void {
    if (!URI) return;
    const { initSegments, key } = this;
    const named = this.makeInitSegment(URI);
    if (BYTERANGE) named.setByteRange(BYTERANGE);
    // It has no number from which a vector could be made, so that a key without one isn't for it.
    if (key?.method === "AES-128" && key.iv) named.levelkey = key;
    const known = initSegments.find((segment) => segment.isSameResource(named));
    if (!known) initSegments.push(named);
    this.level.initSegment = known ?? named;
  }

  private makeInitSegment(address: string | undefined): Fragment {
    const fragment = new Fragment();
    fragment.relurl = address;
    fragment.baseurl = this.baseUrl;
    fragment.level = this.levelId;
    fragment.type = this.type;
    fragment.sn = INIT_SEGMENT;
    return fragment;
  }
}

/** A fragment without a date follows the one before it. */
function assignDate(fragment: Fragment, previous: Fragment | undefined): void {
  const raw = fragment.rawProgramDateTime;
  const parsed = raw ? parseDate(raw) : previous?.endProgramDateTime;
  fragment.programDateTime = Number.isFinite(parsed) ? (parsed ?? null) : null;
  if (fragment.programDateTime === null) fragment.rawProgramDateTime = null;
}

/** A calendar date, or milliseconds since 1970. */
function parseDate(text: string): number {
  const date = Date.parse(text);
  return Number.isNaN(date) ? Number.parseInt(text, 10) : date;
}

/** From bit/s to kbit/s; 0 when the attribute is missing. */
function parseBitrate(text = ""): number {
  const bits = Number.parseInt(text, 10) || 0;
  return bits > Number.MAX_SAFE_INTEGER ? Number.POSITIVE_INFINITY : bits / 1000;
}

function parseAttributes(list: string): Record<string, string> {
  const attributes: Record<string, string> = {};
  for (const [, name = "", quoted, plain = ""] of list.matchAll(
    /([^=,]+)=(?:"([^"]*)"|([^,]*))(?:,|$)/g,
  ))
    attributes[name.trim()] = quoted ?? plain;
  return attributes;
}

/** "0x" and digits. Playlists leave out leading zeros, which the cipher needs. */
function parseVector(text: string): Uint8Array<ArrayBuffer> {
  const digits = text.slice(2).padStart(VECTOR_SIZE * 2, "0");
  const vector = new Uint8Array(VECTOR_SIZE);
  for (let i = 0; i < VECTOR_SIZE; i++)
    vector[i] = Number.parseInt(digits.slice(i * 2, i * 2 + 2), 16);
  return vector;
}

/** Old playlists write the profile and level of H.264 as decimal numbers, "avc1.66.30". */
function toHexadecimal(codec: string): string {
  const [entry, profile, level] = codec.split(".");
  if (!profile || !level) return codec;
  const hex = (text: string) => Number.parseInt(text, 10).toString(16);
  return `${entry}.${hex(profile)}${hex(level).padStart(4, "0")}`;
}
