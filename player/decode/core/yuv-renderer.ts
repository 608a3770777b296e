/*
 * Passes raw pictures straight to the renderer and keeps it informed of the element's time and the
 * canvas size. The frame loop of the base class calls pushState(), and waits and seeks are
 * answered over the bus. A seek that the renderer can't meet resets it under a new decId and is
 * then announced as a decoder's miss, so that data are loaded anew.
 */
import { type CodecType, type Decoder, KEvents, VideoRendererType } from "#player/base";
import type { RawDataPayload } from "#player/pipeline";
import type { DecMediaInfo } from "../contracts.ts";
import { CanvasProvider } from "./canvas-provider.ts";

const TAG = "yuv-renderer";

/** Shows sources of raw pictures, which need no decoder. */
export class YuvRenderer extends CanvasProvider {
  readonly isCanvasRenderer = true;
  readonly decBufLow = false;
  /**
   * Read by heartbeat() for its log; the answers to seeks don't depend on it.
   */
  private seeking: { id: number } | undefined;

  /**
   * Call it once: the listeners are added here, and another call would add them a second time.
   */
  init(codecType: CodecType | undefined, bitDepth: number): void {
    const { context, renderer } = this;
    const { evt, logger } = context;
    const bus = evt.as("pipeline");
    logger.i(TAG, "init", codecType, bitDepth);
    this.owned.push(
      bus.on(KEvents.DEC_VIDEO_READY, () => this.onReady()),
      bus.on(KEvents.DECODER_WAITING, () => this.onStarved()),
      bus.on(KEvents.RENDERER_SEEK, ({ hitCache, id }) => this.onSeek(hitCache, id)),
      bus.on(KEvents.RENDERER_WAITING, () => this.onRendererWaiting()),
      bus.on(KEvents.RENDERER_WAITING_END, () => this.onReady()),
    );
    renderer.id = this.decId;
    renderer.init(false);
    this.start();
  }

  appendData({ samples }: RawDataPayload): void {
    // Samples without a raw picture are skipped.
    for (const { yuv } of samples) if (yuv) this.renderer.append(yuv);
  }

  endOfData(): void {
    this.renderer.endOfData();
  }

  setMediaInfo(info: DecMediaInfo): void {
    this.renderer.updateMediaInfo(info);
  }

  heartbeat(): void {
    this.context.logger.i(TAG, "heartbeat. seek: ", this.seeking?.id);
  }

  seek(sec: number, id: number): void {
    this.seeking = { id };
    this.renderer.seek(sec * 1000, id);
    this.start();
  }

  seekWithLoad(): void {
    this.reset(true);
    this.pushState();
  }

  clean(keep = 0): void {
    // Any value but 0 leaves everything as it is.
    if (keep === 0) this.reset(false);
  }

  decoderChange(decoder: Decoder, timeOffsetSec: number): void {
    this.context.logger.i(TAG, "decoder change", decoder, timeOffsetSec);
  }

  protected pushState(): void {
    const { canvas, context, renderer } = this;
    // The loop and the hidden timer check for a canvas first, so this can be met through
    // seekWithLoad().
    if (!context.cOutput) throw new Error("canvas output undefined.");
    if (!canvas) return;
    const { state, isChanged } = this.readState(canvas);
    // Measured before the test below, so that a new size is remembered even when the state has
    // changed as well.
    const isResized = this.measure(canvas);
    if (!isChanged && !isResized) return;
    const { w: width, h: height } = this.canvasSize;
    renderer.update({ ...state, width, height, output: VideoRendererType.canvas });
  }

  /**
   * A hit ends the wait but doesn't play the element, as onReady() may. On a miss the reset comes
   * before the event, so whatever its listeners load belongs to the new run.
   */
  private onSeek(hitCache: boolean, id: number): void {
    this.seeking = undefined;
    if (hitCache) {
      this.isWaiting = false;
      return;
    }
    this.seekWithLoad();
    // The kernel loads anew when it hears of this.
    this.context.evt.emit(KEvents.DECODER_SEEK, { hitCache: false, id });
  }

  private reset(isSeeking: boolean): void {
    this.decId++;
    this.audioSegments = 0;
    if (!isSeeking) this.seeking = undefined;
    this.renderer.id = this.decId;
    this.renderer.reset(isSeeking);
    this.isWaiting = true;
  }
}
