import { CodecType } from "#player/base";
import type { DropVideoEntry } from "#player/pipeline";
import { mayRecover } from "./addresses.ts";
import { type Fragment, INIT_SEGMENT } from "./fragment.ts";

/** Hosts that can't be reached have so many more turns, until media come. The one that had brought them has the last. */
const MORE_ROUNDS = 2;

/** What a manifest says about one level besides how to play it. */
export interface LevelMeta {
  comment?: string;
  plimScore?: unknown;
  loudness?: Record<string, unknown>;
}

/** How the kernel describes a level to its callers. */
export interface LevelInfo {
  width?: number;
  height?: number;
  qualityLabel: string;
  qualityType: string;
  bitrate: number;
  maxBitrate: number;
}

/** One quality of a source, or one of its tracks. Bitrates are kbit/s. */
export class Level {
  /** The main address, then its backups. */
  url: string[];
  /** Which of them is in use. */
  urlId = 0;
  bitrate = 0;
  maxBitrate = 0;
  qualityType = "";
  qualityLabel = "";
  id = 0;
  /** Codec strings; those in `codec` are neither known as audio nor as video. */
  codec = "";
  audioCodec = "";
  videoCodec = "";
  hidden = false;
  /** Automatic choice may take the level. */
  enableAdaptive = true;
  /** It is there, whatever may be missing in it. */
  hasBroughtMedia = false;
  /** The last address that media have come from, as a position in `url`. */
  private servedId = 0;
  default = false;
  width?: number;
  height?: number;
  /** Position in the list of levels. */
  index = 0;
  /** Above 0 for high dynamic range. */
  hdr?: number;
  vCodecType: CodecType = CodecType.unknown;
  meta?: LevelMeta;
  /** Of a local file; "unknow" for other local data. */
  fileName?: string;
  /** Bytes. */
  fileSize?: number;
  /** Groups of pictures of which only the first is decoded. */
  dropVideo: DropVideoEntry[] = [];

  constructor(url: string) {
    this.url = [url];
  }

  /** By this automatic choice compares levels. */
  get abrBitrate(): number {
    return this.bitrate || this.maxBitrate;
  }

  get currentUrl(): string {
    return this.url[this.urlId] ?? "";
  }

  /** How often each address has failed since media came. */
  get failedRounds(): number {
    return (this.urlId - this.servedId) / new Set(this.url).size;
  }

  noteMedia(): void {
    this.servedId = this.urlId;
  }

  /**
   * Goes on with the next address. One that may do better later comes again, after the others.
   * @param status what its host has answered, if a request has failed
   * @param knownHosts those of the film that have answered before
   */
  leaveAddress(status: number | undefined, knownHosts: ReadonlySet<string>): void {
    if (status !== undefined && mayRecover(status)) {
      // After a break of the line, one host may be there again and the other not.
      const isBreak = status < 300 && knownHosts.size > 0;
      if (this.failedRounds <= (isBreak ? MORE_ROUNDS : 0)) this.url.push(this.currentUrl);
    }
    this.urlId++;
  }

  getKLevel(): LevelInfo {
    const { width, height, qualityLabel, qualityType, bitrate, maxBitrate } = this;
    return { width, height, qualityLabel, qualityType, bitrate, maxBitrate };
  }
}

/** Where the fragments of a level lie in time, in seconds unless said otherwise. */
export interface LevelTimeInfo {
  live: boolean;
  startSn: number;
  endSn: number;
  duration: number;
  /** Start of each fragment. */
  times: number[];
  /** Programme dates, in ms since 1970. */
  utcs: number[];
  discontinuity?: { sn: number; start: number }[];
  targetduration: number;
}

/** A level that consists of fragments. */
export class PlaylistLevel extends Level {
  startSN = 0;
  endSN = 0;
  fragments: Fragment[] = [];
  initSegment: Fragment | null = null;
  live = true;
  /** MP4 fragments without an initialisation segment. */
  needSidxRanges = false;
  startTimeOffset: number | null = null;
  /** Seconds. */
  targetduration = 0;
  totalduration = 0;
  averagetargetduration?: number;
  type: string | null = null;
  version: number | null = null;
  /** Fragment times follow those inside the media. */
  ptsKnown = false;
  /** A playlist that came inside a manifest, until it is parsed. */
  m3u8Slice?: string;
  attrs?: Record<string, string>;
  name?: string;
  lang?: string;
  groupId = "";
  instreamId = "";
  autoselect?: boolean;
  forced?: boolean;
  /** Characters of the playlist read so far. */
  size = 0;
  /** Holds only what was new since the playlist was last read. */
  partOfData = false;
  /** Answers that the playlist had nothing new. */
  http416 = 0;

  get hasFrag(): boolean {
    return this.fragments.length > 0;
  }

  /** There is something to load. A track that the levels bring along has nothing of its own. */
  get hasSource(): boolean {
    return this.hasFrag || this.currentUrl !== "" || Boolean(this.m3u8Slice);
  }

  /** The other host's playlist is another file. */
  override leaveAddress(status: number | undefined, knownHosts: ReadonlySet<string>): void {
    super.leaveAddress(status, knownHosts);
    this.m3u8Slice = undefined;
    this.fragments = [];
  }

  get hasProgramDateTime(): boolean {
    return Number.isFinite(this.fragments[0]?.programDateTime);
  }

  /** -1 for none. A list that a live window has jumped in leaves out numbers. */
  placeOf(sn: Fragment["sn"]): number {
    return this.fragments.findIndex((fragment) => fragment.sn === sn);
  }

  get timeInfo(): LevelTimeInfo {
    return this.getTimeInfoAfter();
  }

  clear(): void {
    this.fragments = [];
    this.startSN = 0;
    this.endSN = 0;
    this.initSegment = null;
    this.m3u8Slice = undefined;
    this.live = true;
    this.needSidxRanges = false;
    this.startTimeOffset = 0;
  }

  /**
   * Takes over a newer reading of the same playlist. With `append`, fragments that the playlist no
   * longer lists are kept, so that a live stream can be watched behind its edge.
   */
  mergeFrom(other: PlaylistLevel, append = false): void {
    if (!other.hasFrag) return;
    const lastSN = this.endSN;
    this.endSN = other.endSN;
    if (!other.partOfData) this.takeDescription(other);
    if (append && this.hasFrag) {
      this.appendFragments(other, lastSN);
      return;
    }
    this.startSN = other.startSN;
    this.fragments = other.fragments;
    this.totalduration = other.totalduration;
    this.size = other.size;
  }

  /** Counts the fragments from sequence number `sn` on. */
  getTimeInfoAfter(sn = 0): LevelTimeInfo {
    const times: number[] = [];
    const utcs: number[] = [];
    const discontinuity: { sn: number; start: number }[] = [];
    let before: Fragment | undefined;
    for (const fragment of this.fragments) {
      if (fragment.sn === INIT_SEGMENT) continue;
      if (fragment.sn >= sn) {
        if (before && before.cc !== fragment.cc)
          discontinuity.push({ sn: fragment.sn, start: fragment.start });
        times.push(fragment.start);
        if (fragment.programDateTime !== null) utcs.push(fragment.programDateTime);
      }
      before = fragment;
    }
    return {
      live: this.live,
      startSn: this.startSN,
      endSn: this.endSN,
      duration: this.totalduration,
      times,
      utcs,
      ...(discontinuity.length > 0 && { discontinuity }),
      targetduration: this.targetduration,
    };
  }

  private takeDescription(other: PlaylistLevel): void {
    this.initSegment ??= other.initSegment;
    this.live = other.live;
    this.needSidxRanges = other.needSidxRanges;
    this.targetduration = other.targetduration;
    this.ptsKnown = other.ptsKnown;
    this.averagetargetduration = other.averagetargetduration;
    if (this.hasFrag) return;
    this.m3u8Slice = other.m3u8Slice;
    this.attrs = other.attrs;
    this.name = other.name;
    this.lang = other.lang;
    this.groupId = other.groupId;
    this.instreamId = other.instreamId;
    this.autoselect = other.autoselect;
    this.forced = other.forced;
  }

  private appendFragments(other: PlaylistLevel, lastSN: number): void {
    const first = other.fragments.findIndex(({ sn }) => sn !== INIT_SEGMENT && sn > lastSN);
    const added = first < 0 ? [] : other.fragments.slice(first);
    const last = this.fragments.at(-1);
    if (other.partOfData && last?.endPTS) {
      let time = last.endPTS;
      for (const fragment of added) {
        fragment.start = time;
        fragment.startPTS = time;
        time += fragment.duration ?? 0;
        fragment.endPTS = time;
        fragment.cc += last.cc;
        fragment.initSegment ??= last.initSegment;
      }
    }
    this.fragments.push(...added);
    const begin = this.fragments[0]?.start ?? 0;
    this.totalduration = this.fragments.reduce((sum, { duration = 0 }) => sum + duration, begin);
    this.size = other.partOfData ? this.size + other.size : other.size;
  }
}

/** Position of the level that the source recommends, the last one if there are several; else 0. */
export function defaultIndex(levels: readonly Level[]): number {
  const index = levels.findLastIndex((level) => level.default);
  return Math.max(0, index);
}
