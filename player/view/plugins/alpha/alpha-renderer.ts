import type { Logger } from "#logging";
import type { WebPlayer } from "../../web-player.ts";
import { PixelRatio, resizeCanvasToDisplaySize } from "./canvas.ts";
import { type PackedLayout, placePicture, type Size, type Viewport } from "./packed-frame.ts";

/** What is known of the film and of the place to draw it. */
export interface AlphaRenderContext {
  readonly player: WebPlayer;
  readonly logger: Logger;
  readonly view: HTMLCanvasElement;
  type: PackedLayout;
  /** Of the whole frame; 0 until a report names it. */
  videoWidth: number;
  videoHeight: number;
  objectFit: string;
}

/** A picture in the page, or one that the engine decoded itself. */
export type Frame = HTMLVideoElement | ImageData;

/** Draws single frames. */
export abstract class AlphaRenderer {
  constructor(protected readonly context: AlphaRenderContext) {}

  /** Whether there was a frame, and it could be drawn. */
  async draw(): Promise<boolean> {
    const { player } = this.context;
    // A frame of the element is drawn at once, while it is the one shown.
    const frame = player.canvas ? await player.screenshot() : player.video;
    if (!frame) return false;
    const size = this.sizeOf(frame);
    return size.width > 0 && size.height > 0 && this.drawFrame(frame, size);
  }

  /** What was prepared for drawing is lost. */
  forget(): void {}

  abstract clean(): void;
  abstract destroy(): void;
  protected abstract drawFrame(frame: Frame, size: Size): boolean;

  /** Fits the canvas to the page, and the picture to the canvas. */
  protected place(size: Size): Viewport {
    const { view, type, objectFit } = this.context;
    resizeCanvasToDisplaySize(view, PixelRatio.pixelRatio);
    return placePicture(type, size, objectFit, view, view.clientWidth / view.clientHeight);
  }

  private sizeOf(frame: Frame): Size {
    if (frame instanceof ImageData) return frame;
    const { videoWidth, videoHeight } = this.context.videoWidth ? this.context : frame;
    return { width: videoWidth, height: videoHeight };
  }
}
