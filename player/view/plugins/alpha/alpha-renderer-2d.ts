/*
 * Splits a packed frame into colour and alpha with plain 2D canvases. Each frame is copied whole
 * to a scratch canvas, its colour part is scaled onto the visible canvas, and the alpha part is
 * then worked into those pixels. If either context is missing, `drawFrame` answers false.
 */
import { type AlphaRenderContext, AlphaRenderer, type Frame } from "./alpha-renderer.ts";
import { applyAlpha, cropFrame, type Size } from "./packed-frame.ts";

const TAG = "renderer-2d";

/** For machines without WebGL: it reads and writes every pixel. */
export class AlphaRenderer2d extends AlphaRenderer {
  private readonly output: CanvasRenderingContext2D | null;
  private scratch: CanvasRenderingContext2D | null;

  constructor(context: AlphaRenderContext) {
    super(context);
    this.output = context.view.getContext("2d", { willReadFrequently: true });
    const canvas = document.createElement("canvas");
    this.scratch = canvas.getContext("2d", { willReadFrequently: true });
    if (!this.scratch) context.logger.e(TAG, "create tmp ctx error.");
  }

  protected drawFrame(frame: Frame, size: Size): boolean {
    const { output, scratch } = this;
    if (!output || !scratch) return false;
    this.clean();
    const { view, type } = this.context;
    const { colour, alpha, target } = cropFrame(type, size, this.place(size), view);

    const { canvas } = scratch;
    // Setting a canvas's size wipes it even when the number stays the same, so it's set only on a
    // change.
    if (canvas.width !== size.width) canvas.width = size.width;
    if (canvas.height !== size.height) canvas.height = size.height;
    // `putImageData` can't scale, and needn't: decoded pixels come with their own size.
    if (frame instanceof ImageData) scratch.putImageData(frame, 0, 0);
    else scratch.drawImage(frame, 0, 0, size.width, size.height);

    const { x, y, width, height } = target;
    output.drawImage(canvas, colour.x, colour.y, colour.width, colour.height, x, y, width, height);
    const picture = output.getImageData(x, y, width, height);
    applyAlpha(picture, scratch.getImageData(alpha.x, alpha.y, alpha.width, alpha.height));
    // Replaces the pixels outright, so the new alpha isn't blended with the colour already there.
    output.putImageData(picture, x, y);
    return true;
  }

  clean(): void {
    const { width, height } = this.context.view;
    this.output?.clearRect(0, 0, width, height);
  }

  destroy(): void {
    // A canvas of no size needn't hold on to its pixel memory until it is collected.
    if (this.scratch) Object.assign(this.scratch.canvas, { width: 0, height: 0 });
    this.scratch = null;
  }
}
