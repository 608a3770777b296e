/*
 * Drives a canvas renderer without the caller having to know on which thread it runs. `init` tries
 * a worker if asked to and falls back to a renderer on the page; from then on each command is a
 * message that `send` posts to the worker or carries out directly. Before a successful `init`, and
 * after `destroy`, commands go nowhere. The number of waiting pictures comes back through events,
 * so it can lag behind a renderer in a worker.
 */
import {
  AbstractDestroyable,
  ErrorDetails,
  ErrorTypes,
  KEvents,
  playerSettings,
  raiseError,
  type StepType,
  VideoRendererType,
} from "#player/base";
import { createEngineWorker, type YuvFrame } from "#player/pipeline";
import type { CanvasOutput } from "../canvas/canvas-output.ts";
import type { DecMediaInfo, DroppedFrames, ScreenshotOptions } from "../contracts.ts";
import type { DecodeContext } from "../decode-context.ts";
import { readClocks, WorkerLink } from "../worker-link.ts";
import {
  planeBuffers,
  type RendererMessage,
  type RendererState,
  VideoWorkerCommand,
} from "../worker-messages.ts";
import { CanvasRenderer } from "./canvas-renderer.ts";
import { obeyRenderer } from "./renderer-commands.ts";
import RendererWorker from "./renderer-worker.ts?worker&inline";

const TAG = "canvas-renderer-wrapper";
const role = { tag: TAG, errorType: ErrorTypes.RENDERER_ERROR, errorPrefix: "r: " };

/** A renderer in a worker, or on the page's thread; its events come on the kernel's bus either way. */
export class CanvasRendererWrapper extends AbstractDestroyable {
  /** Goes with every reset. */
  id = 1;
  /** Pictures that wait to be drawn. */
  frameBufLen = 0;
  private readonly canvasOutput: CanvasOutput;
  private worker: WorkerLink<RendererMessage> | undefined;
  private renderer: CanvasRenderer | undefined;

  constructor(private readonly context: DecodeContext) {
    super();
    const { cOutput, evt } = context;
    if (!cOutput) throw new Error("canvas output undefined.");
    this.canvasOutput = cOutput;
    // Both events carry the count that is left, so the latest one simply replaces the old value.
    const onBuffer = ({ yuvBufLen }: { yuvBufLen: number }) => {
      this.frameBufLen = yuvBufLen;
    };
    const bus = evt.as("pipeline");
    this.owned.push(
      bus.on(KEvents.RENDERER_DRAW, onBuffer),
      bus.on(KEvents.RENDERER_BUF_UPDATE, onBuffer),
    );
  }

  get isUseingWorker(): boolean {
    return this.worker !== undefined;
  }

  init(useWorker: boolean): void {
    const { canvasOutput, context, id } = this;
    const canvas = canvasOutput.pageCanvas;
    // Without a canvas neither `worker` nor `renderer` is set, and later commands have no effect.
    if (!canvas) {
      const reason = "init error worker:false canvas:false decoder:false";
      raiseError(context.evt, ErrorTypes.RENDERER_ERROR, ErrorDetails.DECODER_UNSUPPORTED, reason);
      return;
    }
    if (useWorker && this.startWorker(canvas)) return;
    const renderer = new CanvasRenderer(context.logger, context.evt);
    this.renderer = renderer;
    // It is another one when the first went to a worker that could not start.
    const surface = canvasOutput.canvas;
    renderer.init(id, context.getDecConfig(), surface, readClocks());
  }

  update(state: RendererState): void {
    this.send({ cmd: VideoWorkerCommand.UPDATE_STATE, ...state });
  }

  /** A worker takes the planes over. */
  append(frame: YuvFrame): void {
    // The transfer list matters to a worker only: posting detaches the buffers, so the planes
    // can't be read here afterwards. On the page the renderer gets the frame itself.
    this.send({ cmd: VideoWorkerCommand.APPEND_DATA, frame }, planeBuffers(frame));
  }

  /** In ms. */
  seek(time: number, id: number): void {
    this.send({ cmd: VideoWorkerCommand.SEEK, time, id });
  }

  step(type: StepType): void {
    this.send({ cmd: VideoWorkerCommand.STEP, type });
  }

  reset(seeking = false): void {
    // Set at once, as the renderer's own report of its empty buffer may come later from a worker.
    this.frameBufLen = 0;
    this.send({ cmd: VideoWorkerCommand.RESET, decId: this.id, seeking });
  }

  updateMediaInfo(mediaInfo: DecMediaInfo): void {
    this.send({ cmd: VideoWorkerCommand.MEDIA_INFO, mediaInfo });
  }

  /** False when more pictures come after all. */
  endOfData(isEnd = true): void {
    this.send({ cmd: VideoWorkerCommand.END_OF_DATA, isEnd });
  }

  dropFrame(data: DroppedFrames): void {
    this.send({ cmd: VideoWorkerCommand.DEC_DROP_FRAME, data });
  }

  screenshot(options: ScreenshotOptions): void {
    this.send({ cmd: VideoWorkerCommand.SCREENSHOT, options });
  }

  override destroy(): void {
    this.worker?.destroy();
    this.worker = undefined;
    this.renderer?.destroy();
    this.renderer = undefined;
    // The next renderer needs one that nobody has drawn on.
    this.canvasOutput.dropCanvas();
    super.destroy();
  }

  /** The canvas goes to the worker, which only one that runs may have. */
  private startWorker(canvas: HTMLCanvasElement): boolean {
    const { context, id } = this;
    const worker = createEngineWorker(RendererWorker);
    // Nothing has touched the canvas yet, so the renderer on the page can use the same one.
    if (!worker) return false;
    // Handing over a canvas can't be undone, and the page gets no drawing context from it
    // afterwards. This tells the failures that cost the canvas from those before it.
    let isTransferred = false;
    try {
      const surface = canvas.transferControlToOffscreen();
      // Set before the link is made and the message posted, so that a failure in either leads to a
      // new canvas.
      isTransferred = true;
      const link = new WorkerLink<RendererMessage>(worker, context, role);
      const message: RendererMessage = {
        cmd: VideoWorkerCommand.INIT_RENDERER,
        id,
        config: context.getDecConfig(),
        canvas: surface,
        sync: readClocks(),
        contextId: context.id,
        hasExternalLogger: context.config.logger !== undefined,
        decoderUrl: playerSettings.decoderUrl,
      };
      // An offscreen canvas can't be cloned, so it has to be in the transfer list as well as in
      // the message.
      link.post(message, [surface]);
      // Set only after the message has gone out: after a failure `isUseingWorker` stays false and
      // `send` uses the renderer on the page.
      this.worker = link;
      return true;
    } catch (failure) {
      context.logger.e(TAG, "the rendering worker can't start", failure);
      worker.terminate();
      if (isTransferred) this.replaceCanvas();
      return false;
    }
  }

  /**
   * Puts a fresh canvas in the place of the one that was handed over. The event comes last,
   * because it tells listeners of the new `pageCanvas`.
   */
  private replaceCanvas(): void {
    const { canvasOutput, context } = this;
    canvasOutput.dropCanvas();
    canvasOutput.updateRendererType(VideoRendererType.canvas);
    context.evt.emit(KEvents.VIDEO_RENDERER_CHANGE, {
      enabled: true,
      type: VideoRendererType.canvas,
      canvas: canvasOutput.pageCanvas,
    });
  }

  /**
   * `worker` and `renderer` are never both set, as `init` makes the second only when the first
   * could not start. Both ways use the same message, so a new command needs a case in
   * `obeyRenderer` too.
   */
  private send(message: Parameters<typeof obeyRenderer>[1], transfer: Transferable[] = []): void {
    if (this.worker) this.worker.post(message, transfer);
    else if (this.renderer) obeyRenderer(this.renderer, message);
  }
}
