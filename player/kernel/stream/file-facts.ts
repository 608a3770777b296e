import {
  AbstractDestroyable,
  CodecType,
  Decoder,
  ErrorDetails,
  ErrorTypes,
  KEvents,
  MediaBox,
  raiseError,
  TrackType,
  UserAgentInfo,
} from "#player/base";
import type { KernelEvents } from "../bus/kernel-events.ts";
import type { KernelContext } from "../context/kernel-context.ts";
import { FallbackType } from "../fallback/fallback-type.ts";
import type { LoaderStats } from "../net/request.ts";
import type { Feeder } from "./feeder.ts";
import type { FileEntries } from "./file-entries.ts";
import type { MediaLoader } from "./media-loader.ts";

const TAG = "single";

type FactsContext = Pick<
  KernelContext,
  | "config"
  | "currentTime"
  | "demuxerType"
  | "evt"
  | "fallback"
  | "getRemuxConfig"
  | "logger"
  | "stat"
  | "updateFlvLiveAbrStat"
  | "video"
>;

/** What reads the source, and goes elsewhere in it. */
interface Reading {
  readonly loader: Pick<
    MediaLoader,
    "endAt" | "ended" | "ignoresRanges" | "reaches" | "seek" | "updateConfig"
  >;
  readonly feeder: Feeder;
  readonly entries: Pick<FileEntries, "areFindable" | "describe">;
  seek(sec: number, keyframeOnly: boolean): void;
}

/** The metadata are still to come, also after the last byte, or known. */
type Head = "awaited" | "overdue" | "known";

/** Where the places of the media stand: in front of them, behind them, or nowhere. */
type Index = "front" | "back" | "none";

/** What becomes known of a file, or of a live stream, while it is read, and what follows from that. */
export class FileFacts extends AbstractDestroyable {
  private head: Head = "awaited";
  private index: Index = "front";
  /** Where the index is looked for, in bytes: the pipeline counts from there. */
  private searchStart = 0;
  private hasLength = false;
  private isStartOnly = false;

  constructor(
    private readonly context: FactsContext,
    private readonly reading: Reading,
  ) {
    super();
    const bus = context.evt.as("stream");
    this.owned.push(
      bus.on(KEvents.METADATA, (metadata) => this.onMetadata(metadata)),
      bus.on(KEvents.PARSING_INIT_SEGMENT, () => this.onInitSegment()),
      bus.on(KEvents.PARSING_DATA, (data) => this.onParsing(data)),
      bus.on(KEvents.PARSED_DATA, ({ expired }) => {
        // A file that was cut off in its head ends without a word of its media.
        if (!expired) this.endOverdue();
      }),
      bus.on(KEvents.KEY_FRAME_INDEXS, (index) => this.onKeyframes(index)),
      bus.on(KEvents.MP4_NOT_FASTSTART, ({ pos }) => this.onLateIndex(pos)),
      bus.on(KEvents.DEMUXER_DETECTED, () => this.onDemuxer()),
    );
  }

  /** Safari can't enter such a stream elsewhere. */
  get seeksToStartOnly(): boolean {
    return this.isStartOnly;
  }

  /** A small file is here before anything is known of it, but for its length. */
  get isLive(): boolean {
    return this.context.stat.isLive ?? !this.hasLength;
  }

  /** Another file is read from now on. */
  reset(): void {
    this.head = "awaited";
    this.index = "front";
    this.searchStart = 0;
  }

  onAnswer({ contentLength, contentTotalLength }: LoaderStats): void {
    this.hasLength = contentLength > 0 || contentTotalLength > 0;
  }

  /** The last byte is here. */
  end(): void {
    if (this.head === "known") this.reading.feeder.end();
    else this.head = "overdue";
  }

  private endOverdue(): boolean {
    if (this.head !== "overdue") return false;
    this.head = "awaited";
    this.reading.feeder.end();
    return true;
  }

  private onMetadata(metadata: KernelEvents["metadata"]): void {
    const { context, reading, head } = this;
    const { config, logger, stat } = context;
    const { keyframes, duration, leftOut, mediaEnd } = metadata;
    if (leftOut && this.leaveToElement(leftOut)) return;
    const isMp4 = stat.box === MediaBox.mp4;
    const isFastStart = this.index !== "back";
    this.head = "known";
    if (metadata.fmp4) this.index = "none";
    if (keyframes && !reading.loader.ignoresRanges) {
      stat.keyframes = keyframes;
      logger.i(TAG, "metadata keyframe", keyframes.length);
    }
    const isFile = keyframes !== undefined || Boolean(duration);
    if (isFile || (stat.box === MediaBox.flv && stat.isLive === undefined)) {
      stat.isLive = !isFile;
      const remuxConfig = context.getRemuxConfig();
      if (isMp4 && config.enableRemuxBufferSecLimit === undefined)
        remuxConfig.enableRemuxBufferSecLimit = false;
      reading.feeder.updateConfig(remuxConfig);
    }
    reading.loader.updateConfig();
    const isNew = head !== "known";
    const startFromSec = isNew && !duration ? this.startWithoutLength : stat.startFromSec;
    reading.entries.describe(duration);
    const hasEntries = stat.keyframes.length > 1 || reading.entries.areFindable;
    const canStartLater = startFromSec > 0 && !stat.isLive && hasEntries;
    if (!isFastStart || canStartLater) reading.seek(startFromSec, config.startFromKeyframe);
    else if (head === "overdue") reading.feeder.end();
    if (mediaEnd !== undefined) reading.loader.endAt(mediaEnd);
    // It is no news for reports.
    delete metadata.mediaEnd;
    stat.forgetStart();
    if (isMp4) metadata.mp4FastStart = isFastStart;
  }

  /** A position that was set before the media came: the element forgets it where it doesn't know their length. */
  private get startWithoutLength(): number {
    const { currentTime, stat, video } = this.context;
    return video.readyState === 0 && currentTime > 0 ? currentTime : stat.startFromSec;
  }

  private onInitSegment(): void {
    if (this.index === "none") this.findEntries();
    if (this.endOverdue()) this.context.updateFlvLiveAbrStat();
    // Some streams say nothing else about themselves.
    this.head = "known";
  }

  /** The element searches the file for its fragments; we could only play it from the start. */
  private findEntries(): void {
    const { stat } = this.context;
    const isPlain = stat.keyframes.length > 0 || stat.isLive || this.reading.loader.ended();
    // Where pictures are decoded here, the element would play the sound alone.
    if (!isPlain && stat.decoder !== Decoder.wasm)
      this.leaveToElement("fragmented mp4 without index");
  }

  /** Answers whether the element may still be tried. */
  private leaveToElement(reason: string): boolean {
    const { evt, fallback } = this.context;
    const isPossible = fallback.isAvailable(FallbackType.SWAP_CORE);
    if (isPossible) {
      raiseError(evt, ErrorTypes.MUX_ERROR, ErrorDetails.UNSUPPORTED, reason);
    }
    return isPossible;
  }

  private onParsing({ segments }: KernelEvents["parsingData"]): void {
    const { logger, stat } = this.context;
    if (!UserAgentInfo.safari || stat.codecType !== CodecType.hevc) return;
    const hasCra = segments.some(
      (segment) => segment.type === TrackType.VIDEO && segment.keyTime.some(({ cra }) => cra),
    );
    if (!hasCra) return;
    logger.i(TAG, "safari hevc cra nalu. always seek 0");
    this.isStartOnly = true;
  }

  private onKeyframes({ keyframes, append }: KernelEvents["keyFrameIndexs"]): void {
    const { logger, stat } = this.context;
    logger.i(TAG, "get key index", keyframes.length);
    const known = new Set(append ? stat.keyframes.map(({ time }) => time) : []);
    const added = keyframes.filter(({ time }) => !known.has(time));
    stat.keyframes = append
      ? [...stat.keyframes, ...added].sort((a, b) => a.time - b.time)
      : keyframes;
  }

  /** The index of an MP4 comes first, then its media. */
  private onLateIndex(distance: number): void {
    const { loader, feeder } = this.reading;
    const position = this.searchStart + distance;
    this.context.logger.i(TAG, "not faststart", position);
    if (loader.ignoresRanges && this.leaveToElement("no ranges for the index of the mp4")) return;
    // A recording that broke off has no index.
    if (!loader.reaches(position)) {
      feeder.end();
      return;
    }
    this.searchStart = position;
    loader.seek({ position, time: 0 });
    feeder.reset(true);
    this.index = "back";
    this.head = "awaited";
  }

  private onDemuxer(): void {
    const { demuxerType, logger, stat } = this.context;
    if (this.hasLength) stat.isLive = false;
    const { box, isLive } = stat;
    logger.i(TAG, "demuxer detected: ", demuxerType, ", box:", box, " isLive:", isLive);
    this.reading.loader.updateConfig();
  }
}
