import {
  AbstractDestroyable,
  type CodecType,
  type Decoder,
  isPageHidden,
  KEvents,
  type StepType,
  TrackType,
} from "#player/base";
import type { ParsingDataPayload, RawDataPayload } from "#player/pipeline";
import { CanvasOutput, type Size } from "../canvas/canvas-output.ts";
import { PictMode } from "../canvas/pict-mode.ts";
import type { DecMediaInfo, ScreenshotOptions } from "../contracts.ts";
import type { DecodeContext } from "../decode-context.ts";
import { CanvasRendererWrapper } from "../renderer/canvas-renderer-wrapper.ts";
import { FrameBufLadder } from "./frame-buf-ladder.ts";

const TAG = "canvas-provider";

/** How often the state is told while the page is hidden. */
const HIDDEN_MS = 40;

/**
 * Shows video on the kernel's canvas, while the media element plays the sound and keeps the time. On
 * every animation frame the renderer hears of that time.
 */
export abstract class CanvasProvider extends AbstractDestroyable {
  /** Whether the element stays paused when pictures are ready; absent while nobody has decided. */
  pausedOnWaiting: boolean | undefined;
  protected readonly renderer: CanvasRendererWrapper;
  protected readonly ladder = new FrameBufLadder();
  protected canvasSize: Size = { w: 0, h: 0 };
  /** Segments of sound since the last reset. Before there are any, nobody knows what time 0 means. */
  protected audioSegments = 0;
  protected decId = 1;
  protected isWaiting = true;
  /** The renderer wants more pictures. */
  protected decAppendActive = true;
  private lastState = {
    streamTime: 0,
    stoped: false,
    decAppendActive: true,
    frameBufLen: 0,
    maxFrameBufLen: this.ladder.maxFrameBufLen,
    pictMode: PictMode.contain,
  };
  private isRunning = false;
  private hiddenTimer: number | undefined;

  constructor(protected readonly context: DecodeContext) {
    super();
    this.renderer = new CanvasRendererWrapper(context);
    this.owned.push(
      this.renderer,
      context.evt
        .as("follow-up")
        .on(KEvents.VISIBILITY_CHANGE, ({ hidden }) => this.followVisibility(hidden)),
    );
  }

  /** The canvas shows the picture of the element's current time. */
  abstract get isCanvasRenderer(): boolean;
  /** The decoder has little left to decode. */
  abstract get decBufLow(): boolean;
  abstract init(codecType: CodecType | undefined, bitDepth: number): void;
  abstract appendData(payload: RawDataPayload): void;
  abstract endOfData(): void;
  abstract setMediaInfo(info: DecMediaInfo): void;
  abstract heartbeat(): void;
  /** In seconds. */
  abstract seek(sec: number, id: number): void;
  /** What was received is dropped: data come anew from there. */
  abstract seekWithLoad(): void;
  /** From that time on, in seconds, the pictures come from the given decoder. */
  abstract decoderChange(decoder: Decoder, timeOffsetSec: number): void;
  /** Tells the workers what has changed since the last time. */
  protected abstract pushState(): void;

  /** It has no picture to show yet, or again. */
  get waiting(): boolean {
    return this.isWaiting;
  }

  get canvas(): HTMLCanvasElement | undefined {
    return this.context.cOutput?.pageCanvas;
  }

  start(): void {
    if (this.isRunning) return;
    this.isRunning = true;
    this.followVisibility(isPageHidden());
    requestAnimationFrame(this.tick);
  }

  stop(): void {
    this.isRunning = false;
  }

  onParsingData({ segments }: ParsingDataPayload): void {
    this.audioSegments += segments.filter(({ type }) => type === TrackType.AUDIO).length;
  }

  step(type: StepType): void {
    this.renderer.step(type);
  }

  screenshot(options: ScreenshotOptions): void {
    this.renderer.screenshot(options);
  }

  override destroy(): void {
    this.stop();
    this.followVisibility(false);
    super.destroy();
  }

  /** Of the element, in ms; -1 while it tells nothing yet. */
  protected get streamTime(): number {
    const time = this.context.currentTime * 1000;
    return time === 0 && this.audioSegments === 0 ? -1 : time;
  }

  /** What the workers go by, and whether any of it differs from the last time. */
  protected readState(canvas: HTMLCanvasElement) {
    const { context, decAppendActive, ladder, lastState, renderer } = this;
    const state = {
      streamTime: this.streamTime,
      stoped: context.video.ended,
      decAppendActive,
      frameBufLen: renderer.frameBufLen,
      maxFrameBufLen: ladder.maxFrameBufLen,
      pictMode: CanvasOutput.getPictModeByCss(canvas),
    };
    this.lastState = state;
    const isChanged =
      state.streamTime !== lastState.streamTime ||
      state.stoped !== lastState.stoped ||
      state.decAppendActive !== lastState.decAppendActive ||
      state.frameBufLen !== lastState.frameBufLen ||
      state.maxFrameBufLen !== lastState.maxFrameBufLen ||
      state.pictMode !== lastState.pictMode;
    return { state, isChanged };
  }

  /** Answers whether the canvas is shown at another size than before. */
  protected measure({ clientWidth, clientHeight }: HTMLCanvasElement): boolean {
    const ratio = globalThis.devicePixelRatio || 1;
    const w = clientWidth * ratio;
    const h = clientHeight * ratio;
    if (w === this.canvasSize.w && h === this.canvasSize.h) return false;
    this.canvasSize = { w, h };
    return true;
  }

  /** There are pictures: goes on unless the viewer has paused meanwhile. */
  protected onReady(): void {
    const { video, logger } = this.context;
    const isPaused = this.pausedOnWaiting;
    this.isWaiting = false;
    this.pausedOnWaiting = undefined;
    if (isPaused !== false || video.ended) return;
    video.play().catch((failure) => logger.w(TAG, "call play() fail.", failure));
  }

  /** There are none: the kernel pauses the element after this. */
  protected onStarved(): void {
    if (this.context.video.ended || !this.isCanvasRenderer) return;
    this.ladder.onWaiting();
    this.isWaiting = true;
    this.notePaused();
  }

  /** The sink needs a moment before it can draw. */
  protected onRendererWaiting(): void {
    this.notePaused();
    this.context.evt.emit(KEvents.DECODER_WAITING, undefined);
  }

  private notePaused(): void {
    this.pausedOnWaiting ??= this.context.video.paused;
  }

  private readonly tick = () => {
    if (this.isRunning && this.canvas) {
      this.pushState();
      requestAnimationFrame(this.tick);
    } else {
      this.isRunning = false;
    }
  };

  /** A hidden page has no animation frames. */
  private followVisibility(isHidden: boolean): void {
    const { timer } = this.context;
    if (this.hiddenTimer !== undefined) timer.removeInterval(this.hiddenTimer);
    this.hiddenTimer = undefined;
    if (!isHidden) return;
    this.hiddenTimer = timer.addInterval(() => {
      if (this.isRunning && this.canvas) this.pushState();
    }, HIDDEN_MS);
  }
}
