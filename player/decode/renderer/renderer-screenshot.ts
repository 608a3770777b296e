/*
 * Takes a screenshot by drawing the shown sink's last picture into a second sink on a canvas of
 * its own, so the visible canvas is neither read nor changed. The picture, its colours and its
 * rotation come from the shown sink's drawData, and the result or an error code leaves through the
 * emitter. The canvas and the second sink are made for the first screenshot and used again for
 * later ones until destroy().
 */
import type { Logger } from "#logging";
import {
  AbstractDestroyable,
  CanvasContextType,
  type EngineEmitter,
  ErrorDetails,
  isSideways,
  KEvents,
} from "#player/base";
import type { YuvFrame } from "#player/pipeline";
import {
  create2dContext,
  createCanvas,
  createWebglContext,
  type Surface,
} from "../canvas/canvas-utils.ts";
import { ImageDataCopier } from "../canvas/image-data-copier.ts";
import type { FrameSink, RendererEvents, ScreenshotOptions } from "../contracts.ts";
import { Canvas2dFrame } from "./sinks/canvas2d-frame.ts";
import { WebglFrame } from "./sinks/webgl-frame.ts";

const TAG = "canvas-renderer-screenshot";

/** Draws the last picture of the renderer once more, at its own size, and answers it as pixels. */
export class RendererScreenshot extends AbstractDestroyable {
  private readonly copier: ImageDataCopier;
  /**
   * The sink draws into this surface for as long as it lives, so the two are dropped together.
   */
  private surface: Surface | undefined;
  private sink: FrameSink | undefined;

  constructor(
    private readonly logger: Logger,
    private readonly emitter: EngineEmitter<RendererEvents>,
  ) {
    super();
    this.copier = new ImageDataCopier(logger);
    this.owned.push(this.copier);
  }

  /** Ends in `SCREENSHOT`, always. */
  async screenshot(shown: FrameSink, { id, colorSpace }: ScreenshotOptions = {}): Promise<void> {
    const { buffer } = shown.drawData;
    // Goes into the good and the failed answers alike. The id is left out unless the caller gave
    // one; an id of 0 counts as given.
    const answer = { pts: buffer?.format.pts || -1, ...(id !== undefined && { id }) };
    const fail = (errorCode: ErrorDetails, errorMessage: string) =>
      this.emitter.emit(KEvents.SCREENSHOT, { ...answer, errorCode, errorMessage });

    if (!buffer) {
      fail(ErrorDetails.SCREENSHOT_EMPTY_DATA_ERROR, "empty yuv");
      return;
    }
    const surface = this.prepareSurface(buffer, shown.drawData.rotation);
    if (this.sink) this.sink.updatePreferCanvasColorSpace(colorSpace);
    else this.sink = this.createSink(surface, shown, colorSpace);
    const { sink } = this;
    if (!sink) {
      fail(ErrorDetails.SCREENSHOT_INIT_ERROR, "create frame sink error");
      return;
    }
    let image: ImageData | undefined;
    try {
      image = await this.draw(sink, shown, buffer, surface, colorSpace);
    } catch (failure) {
      this.logger.e(TAG, failure);
      fail(ErrorDetails.SCREENSHOT_CREATE_IMG_ERROR, "draw frame error");
      return;
    }
    if (image) this.emitter.emit(KEvents.SCREENSHOT, { ...answer, image });
    else fail(ErrorDetails.SCREENSHOT_CREATE_IMG_ERROR, "image data null");
  }

  override destroy(): void {
    this.sink?.destroy();
    this.sink = undefined;
    this.surface = undefined;
    super.destroy();
  }

  private prepareSurface({ format }: YuvFrame, rotation: number): Surface {
    this.surface ??= createCanvas();
    const { surface } = this;
    const { width, height } = format;
    // Sized as coded but turned: 1920 by 1080 at 90 degrees gives 1080 by 1920. The shape of the
    // pixels is dealt with later.
    surface.width = isSideways(rotation) ? height : width;
    surface.height = isSideways(rotation) ? width : height;
    return surface;
  }

  private createSink(
    surface: Surface,
    shown: FrameSink,
    colorSpace: PredefinedColorSpace | undefined,
  ): FrameSink | undefined {
    const config = { preferCanvasColorSpace: colorSpace };
    const gl = shown.type === CanvasContextType.webgl ? createWebglContext(surface) : undefined;
    if (gl) return new WebglFrame(this.logger, gl, config);
    const context = create2dContext(surface, colorSpace && { colorSpace });
    // The shown sink's converter already has its colour map, so it is borrowed. The new sink
    // doesn't own it, and destroying that sink leaves the converter running.
    const converter = shown instanceof Canvas2dFrame ? shown.yuv2rgbLib : undefined;
    return context && new Canvas2dFrame(this.logger, context, config, converter);
  }

  private async draw(
    sink: FrameSink,
    { drawData: { colorInfo, rotation } }: FrameSink,
    picture: YuvFrame,
    surface: Surface,
    colorSpace: PredefinedColorSpace | undefined,
  ): Promise<ImageData | undefined> {
    const { width: displayWidth, height: displayHeight } = surface;
    // The display size becomes that of the surface, so the WebGL viewport covers it exactly. It is
    // set on a copy, since the shown sink still draws with the original format.
    const copy = { ...picture, format: { ...picture.format, displayWidth, displayHeight } };
    await sink.drawFrame(copy, colorInfo, rotation);
    // This sink's image is already upright with square pixels. The WebGL surface still has the
    // coded pixel shape, so the copier is given the ratio.
    if (sink instanceof Canvas2dFrame) return sink.imageData;
    if (sink instanceof WebglFrame && sink.isLost) return undefined;
    return this.copier.copyImageData(surface, picture.format.sar, rotation, colorSpace);
  }
}
