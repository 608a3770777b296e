import type { Logger } from "#logging";
import { type Destroyable, isSideways, VideoRendererType } from "#player/base";
import type { DecConfig } from "../contracts.ts";
import {
  type Context2d,
  create2dContext,
  createCanvas,
  createWebglContext,
  isPageCanvas,
  loseContext,
  type Surface,
} from "./canvas-utils.ts";
import { PictMode } from "./pict-mode.ts";

const TAG = "canvas-output";

export interface Size {
  w: number;
  h: number;
}

const nothing: Size = { w: 0, h: 0 };

/** The canvas on which pictures are drawn: of a player's page, or of the renderer. */
export class CanvasOutput implements Destroyable {
  /** What the viewer sees: the element's own picture, or the canvas. */
  rendererType: VideoRendererType = VideoRendererType.video;
  /** The area in which the canvas is shown, in device pixels. */
  canvasSize = nothing;
  /** The picture with square pixels, the right way up. */
  formatSize = nothing;
  /** The picture as it fits into the canvas. */
  displaySize = nothing;
  private gl: WebGLRenderingContext | undefined;
  private context2d: Context2d | undefined;

  constructor(
    private readonly logger: Logger,
    private readonly config: Pick<DecConfig, "preferCanvasColorSpace">,
    private surface?: Surface,
  ) {}

  /** As the style of the page's canvas wants it. */
  static getPictModeByCss(surface: Surface): PictMode {
    const fit = isPageCanvas(surface) ? surface.style.objectFit : "";
    if (fit === "fill") return PictMode.fill;
    return fit === "cover" ? PictMode.cover : PictMode.contain;
  }

  /** Made when it is asked for; see `pageCanvas` for a look that makes none. */
  get canvas(): Surface {
    this.surface ??= this.createSurface();
    return this.surface;
  }

  /** The canvas, if there is one and it belongs to the page. */
  get pageCanvas(): HTMLCanvasElement | undefined {
    return isPageCanvas(this.surface) ? this.surface : undefined;
  }

  get webgl(): WebGLRenderingContext | undefined {
    this.gl ??= createWebglContext(this.canvas);
    return this.gl;
  }

  get canvas2d(): Context2d | undefined {
    const { preferCanvasColorSpace: colorSpace } = this.config;
    this.context2d ??= create2dContext(this.canvas, colorSpace && { colorSpace });
    return this.context2d;
  }

  updateRendererType(type: VideoRendererType): void {
    this.rendererType = type;
    if (type === VideoRendererType.canvas) this.surface ??= this.createSurface();
  }

  updateCanvasSize(w: number, h: number): boolean {
    const isChanged = w !== this.canvasSize.w || h !== this.canvasSize.h;
    if (isChanged) {
      this.canvasSize = { w, h };
      this.resizeSurface();
    }
    this.updateDisplaySize();
    return isChanged;
  }

  updateFormatSize(width: number, height: number, rotation: number): void {
    const [w, h] = isSideways(rotation) ? [height, width] : [width, height];
    if (w === this.formatSize.w && h === this.formatSize.h) return;
    this.formatSize = { w, h };
    this.resizeSurface();
    this.updateDisplaySize();
  }

  /** A canvas that was drawn on, or went to a worker, can't serve another renderer. */
  dropCanvas(): void {
    if (this.gl) loseContext(this.gl);
    this.gl = undefined;
    this.context2d = undefined;
    this.pageCanvas?.remove();
    this.surface = undefined;
  }

  reset(): void {
    this.rendererType = VideoRendererType.video;
    this.dropCanvas();
  }

  destroy(): void {
    this.dropCanvas();
  }

  private createSurface(): Surface {
    this.logger.i(TAG, "create canvas");
    const surface = createCanvas();
    const { w, h } = this.canvasSize;
    if (w > 0) Object.assign(surface, { width: w, height: h });
    else this.canvasSize = { w: surface.width, h: surface.height };
    return surface;
  }

  /** The shape of the shown area, with no more pixels than the picture has along its limiting side. */
  private resizeSurface(): void {
    const { surface, canvasSize, formatSize } = this;
    if (!surface || canvasSize.h === 0) return;
    let { w, h } = canvasSize;
    const aspect = w / h;
    if (formatSize.h > 0) {
      const isWide = aspect > formatSize.w / formatSize.h;
      if (isWide && h > formatSize.h) [w, h] = [formatSize.h * aspect, formatSize.h];
      else if (!isWide && w > formatSize.w) [w, h] = [formatSize.w, formatSize.w / aspect];
    }
    // Setting a size clears the canvas, even when it is the same.
    if (surface.width !== Math.floor(w)) surface.width = w;
    if (surface.height !== Math.floor(h)) surface.height = h;
  }

  private updateDisplaySize(): void {
    const { surface, canvasSize, formatSize } = this;
    const w = surface?.width ?? canvasSize.w;
    const h = surface?.height ?? canvasSize.h;
    const aspect = formatSize.w / formatSize.h;
    this.displaySize =
      aspect > w / h ? { w, h: Math.round(w / aspect) } : { w: Math.round(h * aspect), h };
  }
}
