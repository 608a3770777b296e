import { concatBytes, EngineConstants } from "#player/base";
import type { SingleAbr, SwitchOrder } from "../abr/single-abr.ts";
import type { KernelContext } from "../context/kernel-context.ts";
import { startOfFlvLiveUrl } from "../net/flv-live-url.ts";
import { FlvKeyDetector, type FlvStreamEnd } from "./flv-key-detector.ts";

const TAG = "single";

/** Another level takes over. */
interface SwitchPoint extends SwitchOrder {
  /** Where its first key picture would begin in the bytes at hand. */
  pos: number;
  /** ms, in the stream's own time. */
  timestamp: number;
}

type PointsContext = Pick<
  KernelContext,
  "isSwitchLevelByReload" | "lctx" | "logger" | "stat" | "streamTime"
>;

/** Follows an FLV stream from key picture to key picture: each may be the last of its level. */
export class FlvSwitchPoints {
  private readonly detector: FlvKeyDetector;
  /** The next bytes come without a file header. */
  private needsHeader = false;
  /** Of the last key picture, in ms. */
  private lastKey = 0;
  /** Where the key pictures lie that have come of a film, by their time stamps in ms. */
  readonly passed = new Map<number, number>();

  constructor(
    private readonly context: PointsContext,
    /** The stream must begin at the key picture that was asked for. */
    private checksAlignment = false,
  ) {
    this.detector = new FlvKeyDetector(context.logger);
  }

  /** The stream goes on from another byte. */
  jump(position: number): void {
    this.needsHeader = position > 0;
    this.detector.jump(position);
  }

  /** What it takes to go on with a stream that breaks off here; nothing before it has begun. */
  get resumption(): { end: FlvStreamEnd; lastKey: number } | undefined {
    const { end } = this.detector;
    return end && { end, lastKey: this.lastKey };
  }

  /** Puts the file header in front of bytes from the middle of a stream. */
  complete(bytes: Uint8Array<ArrayBuffer>): Uint8Array<ArrayBuffer> {
    const header = this.needsHeader ? this.detector.header : undefined;
    this.needsHeader = false;
    return header ? concatBytes([header, bytes]) : bytes;
  }

  /** "misaligned" when the bytes are not those that were asked for. */
  find(
    url: string,
    chunk: Uint8Array,
    abr: SingleAbr | undefined,
  ): SwitchPoint | "misaligned" | undefined {
    const { streamTime, lctx, isSwitchLevelByReload, stat } = this.context;
    const keyframes = this.detector.append(chunk);
    this.lastKey = keyframes.at(-1)?.timestamp ?? this.lastKey;
    // Live streams go on without end, and nobody goes back in them.
    if (!stat.isLive)
      for (const { timestamp, start } of keyframes) this.passed.set(timestamp, start);
    if (!abr || lctx.levels.length < 2) return undefined;
    for (const { timestamp, pos } of keyframes) {
      streamTime.localTimeOffset ??= timestamp / 1000;
      if (this.checksAlignment && !this.isAligned(url, timestamp, abr)) return "misaligned";
      this.checksAlignment = false;
      const order = abr.onKeyFrame(timestamp);
      // Only live streams can begin in the middle.
      if (order && !isSwitchLevelByReload) return { ...order, pos, timestamp };
    }
    return undefined;
  }

  private isAligned(
    url: string,
    timestamp: number,
    { currentLevel, nextLevel }: SingleAbr,
  ): boolean {
    const { logger } = this.context;
    const asked = startOfFlvLiveUrl(url);
    const levels = { level: currentLevel, next: nextLevel };
    logger.i(TAG, "flv check time align. req: ", asked, " get: ", timestamp, levels);
    const distance = Math.abs(asked - timestamp);
    if (asked <= 0 || distance <= EngineConstants.KEYFRAME_ALIGN_TOLERANCE_MS) return true;
    logger.i(TAG, "flv keyframes not aligned req: ", asked, " get: ", timestamp);
    return false;
  }
}
