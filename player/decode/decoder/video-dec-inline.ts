import type { Logger } from "#logging";
import {
  AbstractDestroyable,
  CodecType,
  EngineConstants,
  type EngineEmitter,
  ErrorDetails,
  ErrorTypes,
  failureMessage,
  isPageHidden,
  isVvcLike,
  KEvents,
  raiseError,
  VideoDropFramePolicy,
  VideoRendererType,
  WasmDecoder,
  WorkerClock,
} from "#player/base";
import { HevcNalType, type RawDataPayload, VvcNalType } from "#player/pipeline";
import type {
  DecMediaInfo,
  DecoderAdapter,
  DecoderEvents,
  DecoderFrameEvent,
} from "../contracts.ts";
import type { DecoderStart, DecoderState } from "../worker-messages.ts";
import { De265Wrapper } from "./adapters/de265-wrapper.ts";
import { QrxWrapper } from "./adapters/qrx-wrapper.ts";
import { Qrx30Wrapper } from "./adapters/qrx30-wrapper.ts";
import { Vq265Wrapper } from "./adapters/vq265-wrapper.ts";
import {
  type DroppableRule,
  DroppedUnits,
  findDropped,
  findLateTarget,
  isHevcDroppable,
  isVvcDroppable,
} from "./dropping.ts";
import { copyPlanes } from "./plane-copy.ts";
import { type DecCacheItem, VideoDecCache } from "./video-dec-cache.ts";

const TAG = "video-dec-inline";

const MAX_PUSHES = 3;
/** Frames that are decoded ahead, besides those that the renderer may hold. */
const FRAMES_AHEAD = 16;
const MIN_LOW_MARK = 16;
const DEFAULT_FRAME_MS = 33;
/** A seek target at most this far ahead is reached by decoding on. */
const DECODE_ON_MS = 3000;
/** With more inside the decoder, a seek can't wait for them to come out. */
const MAX_INSIDE_FOR_SEEK = 16;
/** Ticks without a picture after which a flushed decoder is empty. Damaged pictures never come out. */
const EMPTY_TICKS = 8;

const hevcKeyTypes = [
  HevcNalType.HEVC_NAL_IDR_W_RADL,
  HevcNalType.HEVC_NAL_IDR_N_LP,
  HevcNalType.HEVC_NAL_CRA_NUT,
];
const vvcKeyTypes = [
  VvcNalType.VVC_NAL_UNIT_CODED_SLICE_IDR_W_RADL,
  VvcNalType.VVC_NAL_UNIT_CODED_SLICE_IDR_N_LP,
  VvcNalType.VVC_NAL_UNIT_CODED_SLICE_CRA,
  VvcNalType.VVC_NAL_UNIT_CODED_SLICE_GDR,
];

/** An access unit that is inside the decoder. Times in ms, `ts` on this thread's clock. */
interface PushedUnit {
  pts: number;
  ts: number;
}

/** Feeds one decoder at the pace of playback, and hands out its pictures. All times are in ms. */
export class VideoDecInline extends AbstractDestroyable {
  private readonly cache: VideoDecCache;
  private readonly clock = new WorkerClock();
  private adapter: DecoderAdapter | undefined;
  private timer: ReturnType<typeof setInterval> | undefined;
  private decId = 1;
  private dropPolicy: VideoDropFramePolicy = VideoDropFramePolicy.AUTO;
  private isDroppable: DroppableRule = isHevcDroppable;
  private state: DecoderState = {
    streamTime: -1,
    output: VideoRendererType.canvas,
    active: false,
    frameBufLen: 0,
    maxFrameBufLen: FRAMES_AHEAD,
    playbackRate: 1,
  };
  private mediaInfo: DecMediaInfo | undefined;
  private frameDuration = DEFAULT_FRAME_MS;
  private isFrameDurationFixed = false;
  /** With fewer access units left, more are asked for. */
  private lowMark = MIN_LOW_MARK;
  /** How far the decoder is, its own pace included; 0 before its first picture. */
  private decodedPos = 0;
  private lastPushedDts = 0;
  /** Sorted by time. */
  private inDecoder: PushedUnit[] = [];
  private readonly dropped = new DroppedUnits();
  /** The picture that the decoder began with. Earlier ones may refer to others that it never had. */
  private firstPts: number | undefined;
  /** Until whoever asked has heard of it, also when the picture has come out. */
  private seeking: { id: number; time: number; isFound: boolean } | undefined;
  /** Of the film's data: whether all have come, and the decoder was told that there are no more. */
  private data: "coming" | "complete" | "flushed" = "coming";
  private emptyTicks = 0;
  /** It has thrown, and brought no picture since. */
  private isBroken = false;
  private decoded = 0;

  constructor(
    private readonly logger: Logger,
    private readonly emitter: EngineEmitter<DecoderEvents>,
  ) {
    super();
    this.cache = new VideoDecCache(logger);
    this.owned.push(emitter.on(KEvents.DECODER_FRAME, (event) => this.onFrame(event)));
  }

  /** Nothing is decoded before the library has started. */
  async init(start: DecoderStart): Promise<void> {
    const { id, lib, config, simd, threads, sync, codecType, decoderType } = start;
    this.logger.i(TAG, "init. ", decoderType);
    this.decId = id;
    this.dropPolicy = config.videoDropFramePolicy;
    this.clock.init(sync);
    const isVvc = decoderType !== WasmDecoder.tz265 && isVvcLike(codecType);
    this.isDroppable = isVvc ? isVvcDroppable : isHevcDroppable;
    this.cache.updateIdrFrame(isVvc ? vvcKeyTypes : hevcKeyTypes);
    const adapter = this.createAdapter(codecType, decoderType);
    this.adapter?.free();
    this.adapter = adapter;
    try {
      await adapter.init(lib, simd, threads);
      if (this.adapter === adapter) adapter.nextFrame();
    } catch (failure) {
      if (this.adapter === adapter)
        this.fail(ErrorDetails.DECODER_INIT_ERROR, failureMessage(failure));
      return;
    }
    if (this.adapter !== adapter) {
      adapter.free();
      return;
    }
    this.state = { ...this.state, active: true };
    clearInterval(this.timer);
    this.timer = setInterval(() => this.tick(), 0);
    this.emitter.emit(KEvents.DEC_INIT_COMPLETE, { simd, threads, decoderType });
  }

  appendData(payload: RawDataPayload): void {
    if (this.data !== "coming") this.logger.i(TAG, "end of data false on append");
    if (this.data === "flushed") this.tellEnd(false);
    this.data = "coming";
    this.cache.appendData(payload);
    this.skipUnseen();
    if (!this.isFrameDurationFixed) this.frameDuration = this.cache.frameDuration;
  }

  endOfData(): void {
    if (this.data === "coming") this.data = "complete";
  }

  /** While the element shows its own picture, the position stays. */
  updateState(state: DecoderState): void {
    const isShown = state.output !== VideoRendererType.video;
    this.state = isShown ? state : { ...state, streamTime: this.state.streamTime };
    if (this.timer && isPageHidden()) this.tick();
  }

  updateMediaInfo(info: DecMediaInfo): void {
    this.mediaInfo = info;
    this.applyMediaInfo();
  }

  seek(timeMs: number, seekId: number): void {
    const { cache, logger, inDecoder } = this;
    const time = Math.max(0, timeMs);
    if (this.seeking) logger.i(TAG, "seek aborted", this.seeking.id);
    this.state = { ...this.state, streamTime: time };
    this.seeking = { id: seekId, time, isFound: false };
    const held = cache.shownTime(time, this.data !== "coming");
    const firstPts = this.firstPts ?? cache.current?.pts ?? held;
    const isWhole = !this.dropped.reaches(time) && firstPts <= held;
    const last = inDecoder.at(-1)?.pts ?? 0;
    const isInside = isWhole && last > 0 && inDecoder[0].pts <= time && time <= last;
    if (isInside && inDecoder.length <= MAX_INSIDE_FOR_SEEK) return;
    if (cache.hit(held)) {
      const dts = cache.current?.dts;
      const isNear = dts !== undefined && dts <= held && held <= dts + DECODE_ON_MS;
      if ((isNear && isWhole) || this.restartAt(held)) return;
    }
    logger.i(TAG, "seek misses the cache", seekId, time);
    cache.clean();
    this.dropped.forget();
    this.data = "coming";
    this.emitter.emit(KEvents.DECODER_SEEK, { hitCache: false, id: seekId });
  }

  reset(decId: number, isSeeking = false): void {
    this.logger.i(TAG, "reset", decId, isSeeking);
    this.rebuild();
    this.decId = decId;
    this.decodedPos = 0;
    this.lastPushedDts = 0;
    this.state = { ...this.state, frameBufLen: 0, streamTime: -1, active: true };
    this.data = "coming";
    this.applyMediaInfo();
    if (!isSeeking) this.seeking = undefined;
    this.cache.clean(this.seeking?.time);
    this.dropped.forget();
  }

  override destroy(): void {
    clearInterval(this.timer);
    const { adapter } = this;
    this.adapter = undefined;
    adapter?.free();
    super.destroy();
  }

  private createAdapter(codecType: CodecType, decoderType: WasmDecoder): DecoderAdapter {
    const { logger, emitter } = this;
    if (decoderType === WasmDecoder.tz265) return new Vq265Wrapper(logger, emitter);
    switch (codecType) {
      case CodecType.qrx3:
      case CodecType.qrx4:
      case CodecType.qrx5:
      case CodecType.qrx6:
        return new QrxWrapper(logger, emitter, codecType);
      default:
        return isVvcLike(codecType)
          ? new Qrx30Wrapper(logger, emitter)
          : new De265Wrapper(logger, emitter);
    }
  }

  private tick(): void {
    const { adapter, state } = this;
    if (!adapter || state.streamTime === -1 || state.output === VideoRendererType.video) return;
    const { decoded } = this;
    try {
      this.dropLate(adapter);
      this.feed(adapter);
      if (!adapter.isWaitingData() || adapter.getPendingNALNumber() > 0) adapter.nextFrame();
    } catch (failure) {
      this.recover(failure);
    }
    this.emptyTicks = this.data === "flushed" && this.decoded === decoded ? this.emptyTicks + 1 : 0;
    // Else the time that is sought lies after the last picture.
    if (this.seeking?.isFound || this.emptyTicks >= EMPTY_TICKS) this.completeSeek();
  }

  /** Goes on with a new decoder. One that fails before its first picture is the last. */
  private recover(failure: unknown): void {
    const isHopeless = this.isBroken;
    this.isBroken = true;
    if (isHopeless) clearInterval(this.timer);
    const reason = `decoding failed. ${failureMessage(failure)}`;
    this.fail(ErrorDetails.DECODER_DEC_ERROR, reason, isHopeless);
    if (!isHopeless) this.rebuild();
  }

  /** Catches up with playback by leaving out what it has passed. */
  private dropLate(adapter: DecoderAdapter): void {
    const { cache, dropped, state } = this;
    if (this.decodedPos === 0 || !state.active || this.seeking) return;
    const target = findLateTarget(cache, state.streamTime, this.data !== "coming");
    if (!target) return;
    const { dropPolicy, isDroppable } = this;
    const items = findDropped(cache, state.streamTime, target, dropPolicy, isDroppable)
      // The decoder has not passed those that were dropped before.
      .filter(({ id }) => !dropped.has(id));
    if (items.length === 0) return;
    items.sort((a, b) => a.pts - b.pts);
    dropped.add(items, this.frameDuration);
    const isNewGroup = items.some(({ gopId }) => gopId < target.gopId);
    if (isNewGroup) this.rebuild();
    if (items.some(({ discontinuity }) => discontinuity)) this.resetTime(adapter);
    const frames = items.map(({ pts }) => ({ pts }));
    this.logger.i(
      TAG,
      "drop frame. num: ",
      frames.length,
      { isNewGroup },
      frames[0],
      frames.at(-1),
    );
    this.emitter.emit(KEvents.DECODER_DROP_FRAME, { frames, decId: this.decId });
  }

  private feed(adapter: DecoderAdapter): void {
    const { cache, emitter, state } = this;
    const horizon = state.streamTime + (state.maxFrameBufLen + FRAMES_AHEAD) * this.frameDuration;
    const isStarving = state.frameBufLen < state.maxFrameBufLen;
    const isFeeding =
      state.active && cache.remain > 0 && (this.decodedPos <= horizon || isStarving);
    if (isFeeding) this.pushDue(adapter, horizon, isStarving);
    if (this.data !== "coming" && cache.remain === 0) {
      if (this.data === "flushed") return;
      adapter.flush();
      this.data = "flushed";
      this.tellEnd(true);
    } else if (isFeeding && cache.remain < this.lowMark) {
      emitter.emit(KEvents.DECODER_BUF_LOW, undefined);
    }
  }

  /** What is shown before the horizon; a renderer that runs short gets one more at least. */
  private pushDue(adapter: DecoderAdapter, horizon: number, isStarving: boolean): void {
    const { cache } = this;
    let pushes = 0;
    for (let item = cache.current; item && pushes < MAX_PUSHES; item = cache.current) {
      const isDue = item.pts <= horizon || item.dts <= horizon || this.lastPushedDts === 0;
      const isUrgent = isStarving && pushes === 0;
      if (!isDue && !isUrgent) return;
      if (this.push(adapter, item)) pushes++;
      cache.next();
      if (this.seeking?.isFound) this.completeSeek();
    }
  }

  /** Answers false for an access unit that is left out. */
  private push(adapter: DecoderAdapter, { id, pts, dts, data }: DecCacheItem): boolean {
    const { inDecoder, cache } = this;
    if (this.dropped.pass(id)) return false;
    this.firstPts ??= pts;
    inDecoder.push({ pts, ts: performance.now() });
    inDecoder.sort((a, b) => a.pts - b.pts);
    const isLast = cache.remain === 1;
    try {
      adapter.pushNalus(data.units, pts, this.data !== "coming" && isLast);
      this.lastPushedDts = dts;
      if (isLast) adapter.endOfFrame();
    } catch (failure) {
      this.logger.e(TAG, "push data", failure);
      const times = `pts:${Math.round(pts)} dts:${Math.round(dts)}`;
      this.fail(ErrorDetails.DECODER_DEC_ERROR, `push data ${times} to dec error.`, false);
    }
    return true;
  }

  private onFrame({ frame, startTime }: DecoderFrameEvent): void {
    const { inDecoder, mediaInfo, emitter } = this;
    const { pts } = frame.format;
    let pushed: PushedUnit | undefined;
    while (inDecoder.length > 0 && inDecoder[0].pts <= pts + 1) {
      const unit = inDecoder.shift();
      if (unit?.pts === pts) pushed = unit;
    }
    this.decodedPos = pts + performance.now() - startTime;
    this.decoded++;
    this.isBroken = false;
    try {
      const picture = copyPlanes(frame);
      picture.format.sar = mediaInfo?.sar;
      if (pushed) picture.time = { decodeStartTime: this.clock.workerToMain(pushed.ts) };
      const { decId, decoded, dropped } = this;
      emitter.emit(KEvents.DECODER_IMG, { frame: picture, decId, decoded, droped: dropped.count });
    } catch (failure) {
      const reason = `copy yuv error. ${failureMessage(failure)}`;
      this.fail(ErrorDetails.DECODER_COPY_YUV_ERROR, reason);
    }
    // It is told once the adapter has returned: whoever hears of it may seek again at once.
    if (this.seeking && pts + 1 >= this.seeking.time) this.seeking.isFound = true;
  }

  private completeSeek(): void {
    const { seeking } = this;
    if (!seeking) return;
    this.logger.i(TAG, "seek complete", seeking.id);
    this.seeking = undefined;
    this.emitter.emit(KEvents.DECODER_SEEK, { hitCache: true, id: seeking.id });
  }

  /** A source that can't be entered elsewhere comes from its start, whatever time is sought. */
  private skipUnseen(): void {
    const { cache, seeking } = this;
    const dts = cache.current?.dts;
    if (!seeking || dts === undefined || seeking.time <= dts + DECODE_ON_MS) return;
    if (cache.skipTo(seeking.time)) this.beginAnew();
  }

  /** Decodes again from the key picture before that time. Answers false when there is none. */
  private restartAt(time: number): boolean {
    if (!this.cache.seek(time)) return false;
    this.beginAnew();
    return true;
  }

  /** Elsewhere in the film: among the pictures that are out already, the next ones would leave a gap. */
  private beginAnew(): void {
    this.emitter.emit(KEvents.RENDERER_BUF_EXPIRED, undefined);
    this.dropped.forget();
    if (this.adapter) this.resetTime(this.adapter);
    this.rebuild();
  }

  private resetTime(adapter: DecoderAdapter): void {
    this.logger.i(TAG, "reset time");
    if (this.lastPushedDts !== 0) adapter.reset();
    this.decodedPos = 0;
    this.lastPushedDts = 0;
  }

  private tellEnd(isEnd: boolean): void {
    this.emitter.emit(KEvents.DECODER_DATA_END, { decId: this.decId, isEnd });
  }

  private rebuild(): void {
    this.adapter?.rebuild();
    this.inDecoder = [];
    this.firstPts = undefined;
    if (this.data === "flushed") this.data = "complete";
  }

  private applyMediaInfo(): void {
    const fps = this.mediaInfo?.fps ?? 0;
    if (fps > 0 && fps < EngineConstants.MAX_FPS) {
      this.frameDuration = EngineConstants.MS_PER_SECOND / fps;
      this.isFrameDurationFixed = true;
      this.lowMark = Math.max(2 * fps, MIN_LOW_MARK);
    } else {
      this.frameDuration = EngineConstants.MS_PER_SECOND / EngineConstants.DEFAULT_FPS;
    }
  }

  private fail(details: ErrorDetails, reason: string, fatal = true): void {
    raiseError(this.emitter, ErrorTypes.DECODER_ERROR, details, reason, { fatal });
  }
}
