import type { Logger } from "#logging";
import {
  AbstractDestroyable,
  CanvasContextType,
  type ClockSync,
  displaySizeBySar,
  type EngineEmitter,
  ErrorDetails,
  ErrorTypes,
  failureMessage,
  isPageHidden,
  KEvents,
  raiseError,
  StepType,
  VideoDecBlockPolicy,
  VideoRendererType,
  WorkerClock,
} from "#player/base";
import type { YuvFrame } from "#player/pipeline";
import { CanvasOutput } from "../canvas/canvas-output.ts";
import { probeWebGL, type Surface } from "../canvas/canvas-utils.ts";
import type {
  DecConfig,
  DecMediaInfo,
  DroppedFrames,
  FrameSink,
  RendererBuffer,
  RendererDrawInfo,
  RendererEvents,
  ScreenshotOptions,
} from "../contracts.ts";
import type { RendererState } from "../worker-messages.ts";
import { RendererScreenshot } from "./renderer-screenshot.ts";
import { Canvas2dFrame } from "./sinks/canvas2d-frame.ts";
import { WebglFrame } from "./sinks/webgl-frame.ts";
import { PushStatus, YuvCache, type YuvCacheEntry } from "./yuv-cache.ts";

const TAG = "canvas-renderer";

/** Pictures that a new film needs before it starts. */
const FIRST_THRESHOLD = 3;
const DEFAULT_BUFFER = 10;
/** A picture may come that much before its time, and be shown that much after its end. */
const EARLY_MS = 1;
const LATE_MS = 200;

/** Shows each decoded picture when the element's clock reaches it. All times are in ms. */
export class CanvasRenderer extends AbstractDestroyable {
  private readonly cache: YuvCache;
  private readonly clock = new WorkerClock();
  private canvasOutput: CanvasOutput | undefined;
  private sink: FrameSink | undefined;
  private screenshots: RendererScreenshot | undefined;
  private timer: ReturnType<typeof setInterval> | undefined;
  private blockPolicy: VideoDecBlockPolicy = VideoDecBlockPolicy.NONE;
  private mediaInfo: DecMediaInfo | undefined;
  /** Nothing is drawn until enough pictures are there. */
  private waiting = true;
  private readyThreshold = FIRST_THRESHOLD;
  /** The next to draw. */
  private current: YuvCacheEntry | undefined;
  private streamTime = 0;
  private output: VideoRendererType = VideoRendererType.canvas;
  private maxFrameBufLen = DEFAULT_BUFFER;
  /** The decoder has got its last data. */
  private dataEnded = false;
  private presentedFrames = 0;
  /** Since the last reset. */
  private hasDrawn = false;

  constructor(
    private readonly logger: Logger,
    private readonly emitter: EngineEmitter<RendererEvents>,
  ) {
    super();
    this.cache = new YuvCache(logger);
  }

  init(id: number, config: DecConfig, canvas: Surface, sync: ClockSync): void {
    this.logger.i(TAG, "init", id);
    const canvasOutput = new CanvasOutput(this.logger, config, canvas);
    this.canvasOutput = canvasOutput;
    this.clock.init(sync);
    this.blockPolicy = config.videoDecBlockPolicy;
    this.cache.init(config.videoFrameBufferSize);
    try {
      this.sink = createSink(this.logger, canvasOutput, config);
    } catch (failure) {
      const reason = `render initialization error: ${failureMessage(failure)}`;
      this.fail(ErrorDetails.DECODER_WEBGL_ERROR, reason);
      return;
    }
    const type = this.sink?.type ?? CanvasContextType.webgl;
    this.emitter.emit(KEvents.RENDERER_INIT_COMPLETE, { type });
    if (this.sink) this.timer = setInterval(() => this.tick(), 0);
    else this.fail(ErrorDetails.DECODER_WEBGL_ERROR, "render initialization error");
  }

  append(frame: YuvFrame): void {
    const { cache } = this;
    if (cache.push(frame) === PushStatus.REORDER) {
      cache.index = cache.ptsToIndex(this.streamTime);
      this.current = cache.current;
      if (this.current?.yuv && !this.waiting) this.draw(this.current.yuv);
    }
    this.checkReady();
    this.tellBuffer("append");
  }

  updateState(state: RendererState): void {
    const { cache, canvasOutput, sink } = this;
    const index = state.streamTime < this.streamTime ? cache.ptsToIndex(state.streamTime) : -1;
    // Steps and the kernel's own moves go back without a seek.
    if (index >= 0) this.current = cache.getFrameByIndex(index);
    this.streamTime = state.streamTime;
    sink?.setPictMode(state.pictMode);
    this.maxFrameBufLen = state.maxFrameBufLen;
    if (state.output !== this.output) this.switchOutput(state.output);
    if (
      state.output !== VideoRendererType.video &&
      canvasOutput?.updateCanvasSize(state.width, state.height) &&
      sink?.drawData.buffer
    )
      this.draw(sink.drawData.buffer);
    // Else the timer draws, so that a renderer that has fallen behind goes on with the latest state.
    if (isPageHidden()) this.tick();
  }

  updateMediaInfo(info: DecMediaInfo): void {
    this.mediaInfo = info;
  }

  seek(time: number, id: number): void {
    const { cache } = this;
    const index = cache.ptsToIndex(time);
    if (index >= 0 && !cache.hasDropedAfterIdx(index)) {
      this.current = cache.getFrameByIndex(index);
      this.streamTime = time;
      this.tick();
      this.tellBuffer("seek");
      this.emitter.emit(KEvents.RENDERER_SEEK, { hitCache: true, time, id });
      return;
    }
    if (index >= 0) {
      // Pictures are missing there: all come anew.
      cache.reset();
      this.current = undefined;
      this.tellBuffer("seek reset");
    }
    this.raiseThreshold();
    // More pictures are wanted than before, which a decoder that rests has to hear.
    this.tellBuffer("seek");
    this.emitter.emit(KEvents.RENDERER_SEEK, { hitCache: false, time, id });
  }

  step(type: StepType): void {
    // It counts from the picture of the clock's time: what is due before goes first.
    let due: YuvCacheEntry | undefined;
    do {
      due = this.current;
      this.tick();
    } while (this.current !== due);
    if (this.waiting) return;
    const entry = type === StepType.NEXT ? this.current : this.findPrevious();
    if (type === StepType.PREV && entry) this.current = entry;
    const time = entry?.yuv ? entry.pts : -1;
    if (time >= 0) this.streamTime = time;
    // The page then steps by its own rule.
    if (time >= 0 || type === StepType.PREV) this.emitter.emit(KEvents.STEP, { type, time });
  }

  endOfData(isEnd: boolean): void {
    this.dataEnded = isEnd;
    this.checkReady();
  }

  decDropFrameInfo(info: DroppedFrames): void {
    this.cache.decDropFrameInfo(info);
  }

  /** Without a sink there is no answer. */
  screenshot(options: ScreenshotOptions): void {
    this.screenshots ??= new RendererScreenshot(this.logger, this.emitter);
    if (this.sink) void this.screenshots.screenshot(this.sink, options);
  }

  reset(decId: number, seeking = false): void {
    this.logger.i(TAG, "reset", decId, seeking);
    this.cache.reset();
    if (!seeking) this.streamTime = -1;
    this.waiting = true;
    this.current = undefined;
    this.hasDrawn = false;
    this.dataEnded = false;
    this.tellBuffer("reset");
  }

  override destroy(): void {
    clearInterval(this.timer);
    this.sink?.destroy();
    this.sink = undefined;
    this.cache.reset();
    this.current = undefined;
    this.canvasOutput?.destroy();
    this.canvasOutput = undefined;
    this.screenshots?.destroy();
    super.destroy();
  }

  private switchOutput(output: VideoRendererType): void {
    const { sink } = this;
    this.output = output;
    sink?.clear();
    // It is of another time when the canvas is shown again.
    if (sink) sink.drawData.buffer = undefined;
    this.hasDrawn = false;
    const isEmpty = this.waiting || !this.current;
    if (output === VideoRendererType.video || !isEmpty || this.dataEnded) return;
    // The sound must not run ahead of the first pictures.
    this.waiting = true;
    this.emitter.emit(KEvents.DECODER_WAITING, undefined);
  }

  /** The entry that was drawn before the one on the canvas. */
  private findPrevious(): YuvCacheEntry | undefined {
    const { cache } = this;
    const shown = this.current ? cache.index - 1 : cache.index;
    if (shown <= 0) return undefined;
    const earlier = cache.getLessPtsIdxThen(shown);
    if (earlier >= 0) return cache.getFrameByIndex(earlier);
    cache.reset();
    this.current = undefined;
    return undefined;
  }

  /** Draws what is due: one picture in time, or late ones in a row. */
  private tick(): void {
    const { cache } = this;
    if (!this.canvasOutput || this.streamTime < 0) return;
    const before = cache.remaining;
    if (!this.current?.yuv) this.current = cache.next();
    while (this.current && this.showOrSkip(this.current));
    if (cache.remaining !== before) this.tellBuffer("update");
  }

  /** Answers whether the next entry may be due as well. */
  private showOrSkip(entry: YuvCacheEntry): boolean {
    const { cache, streamTime } = this;
    // Nothing will come after the last picture: it stays, however late it is.
    const isLast = this.dataEnded && cache.remaining === 0;
    const isLate = streamTime - entry.endPTS > LATE_MS && !isLast;
    if (this.waiting && isLate) {
      this.current = cache.next();
      return true;
    }
    this.checkReady();
    // Sound may begin before the first picture, which is shown already: there is no other.
    const isEarly = this.hasDrawn && entry.pts - streamTime > EARLY_MS;
    if (this.waiting || isEarly) return false;
    const isShown = !isLate || this.blockPolicy === VideoDecBlockPolicy.NONE;
    if (isShown && entry.yuv) {
      this.draw(entry.yuv);
      this.hasDrawn = true;
    }
    this.current = cache.next();
    if (!isShown && !this.current && !this.dataEnded) this.enterWaiting();
    return isLate;
  }

  private checkReady(): void {
    if (!this.waiting || !(this.dataEnded || this.cache.remaining >= this.readyThreshold)) return;
    this.waiting = false;
    this.emitter.emit(KEvents.DEC_VIDEO_READY, undefined);
  }

  private enterWaiting(): void {
    this.raiseThreshold();
    this.emitter.emit(KEvents.DECODER_WAITING, undefined);
  }

  private raiseThreshold(): void {
    this.readyThreshold = this.maxFrameBufLen || DEFAULT_BUFFER;
    this.waiting = true;
  }

  private draw(picture: YuvFrame): void {
    const { canvasOutput, sink, mediaInfo, emitter } = this;
    if (!canvasOutput || !sink) return;
    const { format } = picture;
    const rotation = mediaInfo?.rotation ?? 0;
    const size = displaySizeBySar(format.width, format.height, format.sar);
    canvasOutput.updateFormatSize(size.width, size.height, rotation);
    format.displayWidth = canvasOutput.displaySize.w;
    format.displayHeight = canvasOutput.displaySize.h;
    let pending: Promise<boolean> | undefined;
    try {
      pending = sink.drawFrame(picture, mediaInfo?.colorInfo, rotation);
    } catch (failure) {
      // It would fail with every other picture too.
      sink.destroy();
      this.sink = undefined;
      this.fail(ErrorDetails.DECODER_DRAW_ERROR, `draw frame error: ${failureMessage(failure)}`);
      return;
    }
    if (pending) {
      emitter.emit(KEvents.RENDERER_WAITING, undefined);
      void this.finishPreparing(pending, picture);
    } else if (sink.ready) {
      this.tellDrawn(picture);
    } else {
      emitter.emit(KEvents.RENDERER_WAITING, undefined);
    }
  }

  private async finishPreparing(pending: Promise<boolean>, picture: YuvFrame): Promise<void> {
    const isDrawn = await pending;
    // Nobody listens any more.
    if (!this.canvasOutput) return;
    if (isDrawn) {
      this.emitter.emit(KEvents.RENDERER_WAITING_END, undefined);
      this.tellDrawn(picture);
    } else {
      this.fail(ErrorDetails.DECODER_2D_ERROR, "render initialization error. 2d");
    }
  }

  private tellDrawn({ format, time }: YuvFrame): void {
    const now = this.clock.workerToMain(performance.now());
    const info: RendererDrawInfo = {
      expectedDisplayTime: now,
      presentationTime: now,
      presentedFrames: ++this.presentedFrames,
      ...(time && { processingDuration: (now - time.decodeStartTime) / 1000 }),
      mediaTime: format.pts / 1000,
      width: format.width,
      height: format.height,
      yuvBufLen: this.cache.remaining,
    };
    this.emitter.emit(KEvents.RENDERER_DRAW, info);
  }

  private tellBuffer(desc: RendererBuffer["desc"]): void {
    const yuvBufLen = this.cache.remaining;
    const needMore = yuvBufLen < this.readyThreshold;
    this.emitter.emit(KEvents.RENDERER_BUF_UPDATE, { needMore, yuvBufLen, desc });
  }

  private fail(details: ErrorDetails, reason: string): void {
    raiseError(this.emitter, ErrorTypes.DECODER_ERROR, details, reason);
  }
}

/** The graphics processor draws where there is one and nobody objects. */
function createSink(
  logger: Logger,
  output: CanvasOutput,
  config: DecConfig,
): FrameSink | undefined {
  // A canvas that has given one kind of context gives no other.
  const isWebglWanted =
    config.preferCanvasType !== CanvasContextType.canvas2d && probeWebGL().webGL;
  const gl = isWebglWanted ? output.webgl : undefined;
  if (gl) return new WebglFrame(logger, gl, config);
  const context = output.canvas2d;
  return context && new Canvas2dFrame(logger, context, config);
}
