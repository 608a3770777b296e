import type { Logger } from "#logging";
import { CodecType, Decoder, isRecord, MediaBox, SrcType, UserAgentInfo } from "#player/base";
import { resolveAddress } from "./addresses.ts";
import { boxFromAddress, containerOf, isHlsBox, parseMime } from "./box.ts";
import { MediaCapabilities } from "./capabilities.ts";
import { type JsonObject, textOf } from "./fields.ts";
import { filteringLevels } from "./filter-levels.ts";
import {
  isFlvAbrManifest,
  isFlvMultipartManifest,
  parseFlvAbrManifest,
  parseFlvMultipartManifest,
} from "./flv-manifests.ts";
import { Level, PlaylistLevel } from "./level.ts";
import { isManifestV1, parseManifestV1 } from "./manifest-v1.ts";
import { isManifestV2, parseManifestV2 } from "./manifest-v2.ts";
import type { KernelSource, MediaDesc } from "./media-desc.ts";

const TAG = "media-src";

/** What the caller wants besides the source itself. */
export interface SourceWish {
  logger: Logger;
  /** The element shall play the source itself; absent for whatever suits it best. */
  nativeFirst?: boolean;
  /** Only this codec, where the source has it. */
  codecType?: CodecType;
  /** For relative addresses inside a manifest. */
  baseUrl?: string;
  /** The container, where a MIME type came with the source. Names and addresses count less. */
  box?: MediaBox;
  /** The address under which local data can be read. Whoever gives it releases it. */
  addressOf(data: Blob): string;
}

/** In this order they are preferred where the source has several. */
const preferredCodecs = [CodecType.av1, CodecType.hevc, CodecType.h264];

/** What surely fails is left out, however good the rest is. */
const UNPLAYABLE = -100;

const codecTypes: readonly string[] = Object.values(CodecType);
const isCodecType = (name: string): name is CodecType => codecTypes.includes(name);

export function isSrcEmpty(src: unknown): boolean {
  if (typeof src === "string") {
    if (src.trim() === "") return true;
    if (isAddress(src)) return false;
    try {
      const value: unknown = JSON.parse(src);
      return value !== null && Object.keys(Object(value)).length === 0;
    } catch {
      return false;
    }
  }
  if (src instanceof Blob) return false;
  return !src || (isRecord(src) && Object.keys(src).length === 0);
}

/** The ways to play a source, best first. */
export function preParse(src: KernelSource, wish: SourceWish): MediaDesc[] {
  const source = typeof src === "string" ? formatStrData(src, wish.logger) : copySource(src);
  if (source === undefined) return [describe(src)];
  return Array.isArray(source)
    ? parseAlternatives(source, wish)
    : [parseMediaDesc(source, src, wish)];
}

/** Sources are changed while they are read; the caller's object is not. Local data stay the same. */
function copySource(value: unknown): unknown {
  if (value instanceof Blob || !isRecord(value)) return value;
  if (Array.isArray(value)) return value.map(copySource);
  return Object.fromEntries(Object.entries(value).map(([key, entry]) => [key, copySource(entry)]));
}

function isAddress(text: string): boolean {
  return /^\s*https?:\/\//.test(text) || text.includes("blob:");
}

/** Text is an address, possibly relative to the page's, or a manifest. */
function formatStrData(text: string, logger: Logger): unknown {
  const trimmed = text.trim();
  if (trimmed === "") return undefined;
  if (isAddress(trimmed)) return trimmed;
  let value: unknown = trimmed;
  try {
    value = JSON.parse(trimmed);
  } catch (failure) {
    logger.i(TAG, "formatStrData error", failure);
  }
  if (typeof value !== "string") return value;
  return resolveAddress(globalThis.location?.href ?? "", value);
}

function describe(src: KernelSource): MediaDesc {
  return { src, box: MediaBox.unknown, srcType: SrcType.OTHERS };
}

/** The same media in several containers or encodings: those that can be played here, best first. */
function parseAlternatives(list: unknown[], wish: SourceWish): MediaDesc[] {
  const candidates = list.filter(isRecord).flatMap(({ src, type }) => {
    if (!src) return [];
    const { box, vCodec } = parseMime(textOf(type));
    const isTold = box !== MediaBox.unknown;
    const desc = parseMediaDesc(src, toSource(src), isTold ? { ...wish, box } : wish);
    if (vCodec !== CodecType.unknown) desc.codecType = vCodec;
    return [{ desc, priority: rate(desc, wish) }];
  });
  const mixContainerInput = candidates.map(({ desc }) => desc.box);
  return candidates
    .sort((a, b) => b.priority - a.priority)
    .filter(({ priority }) => priority > 0)
    .map(({ desc }) => ({ ...desc, mixContainerInput }));
}

function rate(desc: MediaDesc, wish: SourceWish): number {
  const { nativeFirst } = desc;
  const asWished = wish.nativeFirst === undefined || wish.nativeFirst === nativeFirst ? 1 : 0;
  if (!nativeFirst && !MediaCapabilities.isMSEAvailable()) return asWished;
  return asWished + rateBox(desc) + rateCodec(desc, wish.codecType);
}

function rateBox({ nativeFirst, box }: MediaDesc): number {
  if (box === MediaBox.unknown) return 1;
  if (nativeFirst) return MediaCapabilities.isVideoBoxSupported(box) ? 2 : UNPLAYABLE;
  // What our pipeline doesn't read has a player of its own, or is left to the element in the end.
  return containerOf(box).isRead ? 2 : 1;
}

function rateCodec({ nativeFirst, codecType }: MediaDesc, forced: CodecType | undefined): number {
  if (codecType === CodecType.unknown) return 1;
  const isPlayed = nativeFirst
    ? MediaCapabilities.isVideoCodecSupported(codecType)
    : MediaCapabilities.isMSECodecSupported(codecType);
  if (isPlayed || (codecType !== undefined && codecType === forced)) return 2;
  const needsBrowser =
    codecType === undefined || codecType === CodecType.h264 || codecType === CodecType.av1;
  // What the browser can't decode, our own decoders may.
  return needsBrowser ? UNPLAYABLE : 1;
}

/** `original` is what the description shows as its source. */
function parseMediaDesc(source: unknown, original: KernelSource, wish: SourceWish): MediaDesc {
  const value = typeof source === "string" ? formatStrData(source, wish.logger) : source;
  if (value === undefined) return describe(original);
  const byCodec =
    isRecord(value) && !(value instanceof Blob) && Object.keys(value).some(isCodecType);
  const found = byCodec ? parseCodecMap(value, wish) : parseSrc(value, wish);
  if (!byCodec && found.length === 1) {
    const [desc = describe(original)] = found;
    desc.nativeFirst = getNativeFirst(desc.box, wish.nativeFirst);
    return desc;
  }
  // Where none surely plays, our own decoders may still do it.
  const isFilled = ({ mediaLevels }: MediaDesc) => Boolean(mediaLevels?.levels.length);
  return chooseCodecDesc(found, wish) ?? found.find(isFilled) ?? describe(original);
}

/** One source for each codec. */
function parseCodecMap(map: JsonObject, wish: SourceWish): MediaDesc[] {
  return Object.entries(map).flatMap(([codecType, source]) => {
    if (!isCodecType(codecType)) return [];
    const src = typeof source === "string" ? source.trim() : source;
    if (!src) {
      wish.logger.i(TAG, codecType, " src is empty.");
      return [];
    }
    const found = parseSrc(src, wish, codecType, true);
    const desc = found.find((desc) => desc.codecType === codecType) ?? found[0];
    return desc ? [{ ...desc, codecType }] : [];
  });
}

/** One description, or one for each codec of a manifest. */
function parseSrc(
  source: unknown,
  wish: SourceWish,
  codecType: CodecType = CodecType.unknown,
  mixCodec = false,
): MediaDesc[] {
  const src = toSource(source);
  if (typeof source === "string") {
    const box = wish.box ?? boxFromAddress(source);
    const levels = [new Level(source)];
    fillCodecType(levels, codecType);
    const isLive = liveFromBox(box);
    return [withParts({ ...describe(src), box, isLive, mediaLevels: { levels, def: 0 } })];
  }
  if (source instanceof Blob) return [withParts(describeData(source, codecType, wish))];
  if (!isRecord(source)) return [describe(src)];

  if (isManifestV2(source)) {
    const groups = parseManifestV2(source);
    return groups.map(({ codecType: own, mediaLevels }) => {
      const { levels, isLive, isLiveShift, meta } = mediaLevels;
      fillCodecType(levels, codecType);
      const box = mediaLevels.box ?? boxFromAddress(levels[0]?.url[0] ?? "");
      return withParts({
        src,
        box,
        isLive,
        isLiveShift,
        meta,
        codecType: own,
        srcType: SrcType.VESK,
        mediaLevels: filteringLevels(mediaLevels, mixCodec || groups.length > 1),
      });
    });
  }
  if (isFlvAbrManifest(source)) {
    const { srcType, ...parsed } = parseFlvAbrManifest(source);
    fillCodecType(parsed.levels, codecType);
    const mediaLevels = filteringLevels(parsed, mixCodec);
    return [{ src, srcType, mediaLevels, box: MediaBox.flv, isLive: true }];
  }
  if (isFlvMultipartManifest(source)) {
    const mediaLevels = parseFlvMultipartManifest(source, wish.baseUrl);
    fillCodecType(mediaLevels.levels, codecType);
    const srcType = SrcType.VESK_FLV_MP;
    return [{ src, srcType, mediaLevels, box: MediaBox.flv, isLive: false, multipart: true }];
  }
  if (isManifestV1(source)) {
    const mediaLevels = filteringLevels(parseManifestV1(source), mixCodec);
    return [withParts({ src, mediaLevels, box: MediaBox.hls, srcType: SrcType.VESK })];
  }
  return [describe(src)];
}

function describeData(data: Blob, codecType: CodecType, wish: SourceWish): MediaDesc {
  const isFile = typeof File !== "undefined" && data instanceof File;
  const box = wish.box ?? (isFile ? boxFromAddress(data.name) : parseMime(data.type).box);
  const address = wish.addressOf(data);
  const level = isHlsBox(box) ? new PlaylistLevel(address) : new Level(address);
  level.vCodecType = codecType;
  level.fileName = isFile ? data.name : "unknow";
  const mediaLevels = { levels: [level], def: 0 };
  return { src: data, srcType: SrcType.FILE, box, mediaLevels, isLive: false };
}

/** Playlists are made of fragments. */
function withParts(desc: MediaDesc): MediaDesc {
  return isHlsBox(desc.box) ? { ...desc, multipart: true } : desc;
}

function fillCodecType(levels: Level[], codecType: CodecType): void {
  for (const level of levels)
    if (level.vCodecType === CodecType.unknown) level.vCodecType = codecType;
}

function liveFromBox(box: MediaBox): boolean | undefined {
  const { live } = containerOf(box);
  return live === "maybe" ? undefined : live === "always";
}

/** Of descriptions for several codecs, takes the best that this browser plays smoothly. */
function chooseCodecDesc(list: MediaDesc[], wish: SourceWish): MediaDesc | undefined {
  const offered: CodecType[] = [];
  const available: { [Codec in CodecType]?: Decoder } = {};
  const candidates: { [Codec in CodecType]?: MediaDesc } = {};
  for (const desc of list) {
    const { codecType } = desc;
    if (!codecType) continue;
    const isH264 = codecType === CodecType.h264;
    desc.nativeFirst = getNativeFirst(desc.box, wish.nativeFirst);
    offered.push(codecType);
    if (MediaCapabilities.isMSEAvailable() && !desc.nativeFirst) {
      const found = MediaCapabilities.getVideoCodecCompatibilityByCodec(codecType);
      available[codecType] = found.decoder;
      // There is nothing to fall back to, so H.264 is tried in any case.
      const compatibility = isH264 ? { ...found, decoder: Decoder.buildin, smooth: true } : found;
      if (compatibility.decoder === Decoder.buildin && compatibility.smooth && desc.mediaLevels)
        candidates[codecType] = { ...desc, compatibility };
    } else {
      const isPlayed = MediaCapabilities.isVideoCodecSupported(codecType);
      available[codecType] = isPlayed ? Decoder.buildin : Decoder.unsupported;
      const compatibility = { decoder: Decoder.buildin, smooth: true, mix: false };
      if (isH264 || isPlayed) candidates[codecType] = { ...desc, compatibility };
    }
  }
  for (const codec of [CodecType.hevc, CodecType.av1])
    if (!candidates[codec]?.mediaLevels?.levels.length) candidates[codec] = undefined;
  const best = preferredCodecs.find((codec) => candidates[codec]);
  const forced = wish.codecType && candidates[wish.codecType];
  const chosen = forced ?? (best && candidates[best]);
  if (!chosen) return undefined;
  return { ...chosen, mixCodecInput: offered, mixCodecAvailable: available };
}

/** Whether the element plays the address itself; nothing when no rule decides. */
function getNativeFirst(box: MediaBox, wish: boolean | undefined): boolean | undefined {
  const { player } = containerOf(box);
  if (!MediaCapabilities.isMSEAvailable() || player === "element") return true;
  if (player === "pipeline" || !MediaCapabilities.isVideoBoxSupported(box)) return false;
  if (!UserAgentInfo.mobile) return wish === true;
  switch (box) {
    case MediaBox.mp4:
    case MediaBox.hls:
    case MediaBox.hls_ts:
    case MediaBox.ts:
      return wish !== false;
    case MediaBox.hls_fmp4:
      return wish !== false && (UserAgentInfo.x5 || UserAgentInfo.xweb);
    default:
      return undefined;
  }
}

/** JSON may be a mere number, which is no source. */
function toSource(value: unknown): KernelSource {
  return typeof value === "string" || isRecord(value) ? value : "";
}
