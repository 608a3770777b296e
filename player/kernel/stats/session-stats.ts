import type { KernelEvents } from "../bus/kernel-events.ts";
import type { HeaderMap } from "../net/request.ts";

/** How long something has gone on: the sum of what is over, and the start of what still runs. */
const spans = {
  play: ["playDuration", "playStartMS"],
  actualPlay: ["actualPlayDuration", "actualPlayStartMS"],
  pause: ["pauseDuration", "pauseStartMS"],
  buffer: ["bufferTime", "bufferingStartMS"],
} as const;

type SpanKind = keyof typeof spans;

/** One seek: ms of the media, and when it was, since 1970. */
interface SeekRecord {
  from: number;
  to: number;
  time: number;
}

/**
 * All that is counted from one load of the caller's to the next. Durations are ms; `...Time` is ms
 * since 1970, but for `startTime`, `seekStartTime` and `lastHeartbeatTime`, which are on the page's
 * clock, as everything that ends in `MS` is.
 */
export class SessionStats {
  readonly sessionId = crypto.randomUUID();
  startTime = 0;
  loadStartTime = 0;
  playStartTime = 0;
  metadataTime = 0;
  playingStartTime = 0;
  playDuration = 0;
  /** Without what playback stood still. */
  actualPlayDuration = 0;
  pauseDuration = 0;
  bufferTime = 0;
  playStartMS?: number;
  actualPlayStartMS?: number;
  pauseStartMS?: number;
  bufferingStartMS?: number;
  pauseCnt = 0;
  /** How often playback stood still, and how often although media were there. */
  blockCount = 0;
  renderBlockCount = 0;
  seekCnt = 0;
  seekDuration = 0;
  /** Those that had to load. */
  seekLoadCnt = 0;
  seekLoadDuration = 0;
  seekStartTime = 0;
  seekRecord: SeekRecord[] = [];
  decodedFrames = 0;
  /** Those that the remuxer left out count too. */
  droppedFrames = 0;
  muxDroppedFrames = 0;
  unknownTSPacketCount = 0;
  audioNonMonotonous = 0;
  aacOverhead = 0;
  videoRemuxSampleCount = 0;
  audioRemuxSampleCount = 0;
  /** Seconds. */
  videoRemuxDuration = 0;
  audioRemuxDuration = 0;
  /** Pieces of media that the pipeline has handed on. */
  segment = 0;
  startBitrate = 0;
  smoothBitrate = -1;
  useBackup: 0 | 1 = 0;
  errorCode = 0;
  errorMessage = "";
  download = 0;
  /** Loads of the same kernel before this one. */
  reuse = 0;
  playPos = 0;
  codecs = "";
  startCodec?: string;
  firstScreenTotalDuration = 0;
  firstScreenDetails?: Record<string, number>;
  clickToFirstFrame = 0;
  playToEnd = 0;
  keyFrame = 0;
  onLineChange = 0;
  visibilityChange = 0;
  emptiedCnt = 0;
  resizeCnt = 0;
  lastHeartbeatTime = 0;
  heartbeatTimeout = 0;
  loadCnt = 0;
  refreshCnt = 0;
  /** Buffered ahead at the last heartbeat. */
  bufferedEndA = 0;
  bufferedEndV = 0;
  wasmDecErr = 0;
  metadata?: KernelEvents["metadata"];
  level?: number;
  startQualityType?: string;
  httpHeader?: HeaderMap;
  canvasCtxType?: string;
  decLibLoadDuration?: number;
  decLibCacheHit?: string;
  /** Seconds. */
  preloadBuf?: number;
  preloadStartTime?: number;

  constructor(
    readonly creationTime: number,
    readonly monkeyPatchedFetch: string,
  ) {}

  startSpan(kind: SpanKind): void {
    this[spans[kind][1]] ??= performance.now();
  }

  endSpan(kind: SpanKind): void {
    const [sum, start] = spans[kind];
    const began = this[start];
    if (began !== undefined) this[sum] += performance.now() - began;
    this[start] = undefined;
  }

  /** With what still runs, in whole ms. */
  get spanTotals(): Record<SpanKind, number> {
    const now = performance.now();
    const total = (kind: SpanKind) => {
      const [sum, start] = spans[kind];
      return Math.round(this[sum] + now - (this[start] ?? now));
    };
    return {
      play: total("play"),
      actualPlay: total("actualPlay"),
      pause: total("pause"),
      buffer: total("buffer"),
    };
  }
}
