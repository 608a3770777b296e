import type { InternalEventEmitter } from "../util/emitter.ts";
import { InternalEvents } from "../vocabulary/events.ts";

/** Keeps the drawing surface at the size at which the page shows the canvas. */
export abstract class RendererBase {
  protected canvas: HTMLCanvasElement | undefined;

  private readonly observer = new ResizeObserver((entries) => {
    for (const { target, contentRect } of entries) {
      if (target !== this.canvas) continue;
      const { width, height } = contentRect;
      this.events.emit(InternalEvents.PLAYER_CANVAS_RESIZE_BEGIN);
      this.onCanvasResize(width * devicePixelRatio, height * devicePixelRatio);
      this.events.emit(InternalEvents.PLAYER_CANVAS_RESIZE_END);
    }
  });

  constructor(protected readonly events: InternalEventEmitter) {}

  /** Device pixels, perhaps broken ones. */
  protected abstract onCanvasResize(width: number, height: number): void;

  /** The first report of its size comes without a change. */
  protected onAttachCanvas(canvas: HTMLCanvasElement): void {
    if (this.canvas === canvas) return;
    this.onDetachCanvas();
    this.canvas = canvas;
    this.observer.observe(canvas);
  }

  protected onDetachCanvas(): void {
    this.observer.disconnect();
    this.canvas = undefined;
  }
}
