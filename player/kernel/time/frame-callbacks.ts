import type { Logger } from "#logging";
import { AbstractDestroyable, Decoder, KEvents } from "#player/base";
import type { RendererDrawInfo } from "#player/decode";
import type { KernelBus } from "../bus/kernel-events.ts";
import type { MediaInfo } from "../bus/media-info.ts";
import { ReportTypes } from "../bus/report-types.ts";
import type { KernelStat } from "../context/kernel-stat.ts";

const TAG = "video-frame-callback-proxy";

/** Assumed until the media says otherwise. */
const DEFAULT_FPS = 30;

interface FrameRequest {
  id: number;
  callback: VideoFrameRequestCallback;
}

/**
 * Calls back when a new picture is shown, whoever shows it: the element, which may or may not tell,
 * or the canvas of a software decoder.
 */
export class VideoFrameCallbackProxy extends AbstractDestroyable {
  private requests: FrameRequest[] = [];
  private lastId = 0;
  private cancelPending: (() => void) | undefined;
  private frameDuration = Math.floor(1000 / DEFAULT_FPS);
  private mediaInfo: MediaInfo | undefined;

  constructor(
    private readonly logger: Logger,
    evt: KernelBus,
    private readonly stat: KernelStat,
    private readonly element: HTMLMediaElement,
  ) {
    super();
    logger.i(TAG, "constructor");
    this.owned.push(
      evt.on(KEvents.REPORT, ({ type, value }) => {
        if (type !== ReportTypes.MEDIA_INFO || !value.fps) return;
        this.frameDuration = 1000 / value.fps;
        this.mediaInfo = value;
      }),
      evt.on(KEvents.RENDERER_DRAW, (frame) => this.onDraw(frame)),
    );
  }

  /** Sound has no pictures. */
  get activated(): boolean {
    return this.element instanceof HTMLVideoElement;
  }

  requestVideoFrameCallback(callback: VideoFrameRequestCallback): number {
    const id = ++this.lastId;
    this.requests.push({ id, callback });
    if (this.requests.length === 1) this.askPlatform();
    return id;
  }

  cancelVideoFrameCallback(id: number): void {
    this.requests = this.requests.filter((request) => request.id !== id);
    if (this.requests.length === 0) this.cancelPlatform();
  }

  reset(): void {
    this.logger.i(TAG, "reset");
    this.cancelPlatform();
    this.requests = [];
  }

  override destroy(): void {
    this.logger.i(TAG, "destroy", this.requests.length);
    this.cancelPlatform();
    this.requests = [];
    this.mediaInfo = undefined;
    super.destroy();
  }

  private askPlatform(): void {
    const { element, stat } = this;
    if (!(element instanceof HTMLVideoElement)) return;
    if ("requestVideoFrameCallback" in element && stat.decoder === Decoder.buildin) {
      const id = element.requestVideoFrameCallback((now, frame) => this.fire(now, frame));
      this.cancelPending = () => element.cancelVideoFrameCallback(id);
    } else if (stat.decoder !== Decoder.wasm) this.waitForAnimationFrame(performance.now());
  }

  private cancelPlatform(): void {
    this.cancelPending?.();
    this.cancelPending = undefined;
  }

  /** Paces itself by the frame rate. */
  private waitForAnimationFrame(since: number): void {
    const id = requestAnimationFrame(() => {
      const now = performance.now();
      if (now - since < this.frameDuration) {
        this.waitForAnimationFrame(since);
        return;
      }
      this.fire(now, {
        expectedDisplayTime: 0,
        presentationTime: 0,
        presentedFrames: 0,
        width: this.mediaInfo?.width ?? 0,
        height: this.mediaInfo?.height ?? 0,
        mediaTime: this.element.currentTime,
      });
    });
    this.cancelPending = () => cancelAnimationFrame(id);
  }

  private onDraw(frame: RendererDrawInfo): void {
    if (this.requests.length === 0) return;
    this.fire(performance.now(), frame);
  }

  /** Every request is answered once: whoever wants the next picture too asks again. */
  private fire(now: number, frame: VideoFrameCallbackMetadata): void {
    const answered = this.requests;
    this.requests = [];
    // The canvas may have been quicker than the element that was asked.
    this.cancelPlatform();
    for (const { callback } of answered) callback(now, frame);
  }
}
