import type { Logger } from "#logging";
import {
  AbstractDestroyable,
  type AspectRatio,
  displaySizeBySar,
  isSideways,
  type PlaneSize,
} from "#player/base";
import { type Context2d, create2dContext, createCanvas, type Surface } from "./canvas-utils.ts";

const TAG = "image-data-copier";

/** Copies what a video element or a canvas shows, with square pixels. */
export class ImageDataCopier extends AbstractDestroyable {
  private surface: Surface | undefined;
  private context: Context2d | undefined;

  constructor(private readonly logger: Logger) {
    super();
  }

  /** `sar` and `rotation` are those of the picture that a canvas shows. Nothing where it can't be had. */
  copyImageData(
    source: HTMLVideoElement | Surface,
    sar?: AspectRatio,
    rotation = 0,
    colorSpace?: PredefinedColorSpace,
  ): ImageData | undefined {
    const options = colorSpace && { colorSpace };
    this.surface ??= createCanvas();
    this.context ??= create2dContext(this.surface, { willReadFrequently: true, ...options });
    const { surface, context } = this;
    const { width, height } = sizeOf(source, sar, rotation);
    if (!context || width === 0 || height === 0) {
      this.logger.w(TAG, "nothing to copy", width, height);
      return undefined;
    }
    surface.width = width;
    surface.height = height;
    context.drawImage(source, 0, 0, width, height);
    return context.getImageData(0, 0, width, height, options);
  }

  override destroy(): void {
    this.surface = undefined;
    this.context = undefined;
    super.destroy();
  }
}

function sizeOf(
  source: HTMLVideoElement | Surface,
  sar: AspectRatio | undefined,
  rotation: number,
): PlaneSize {
  if ("videoWidth" in source) return { width: source.videoWidth, height: source.videoHeight };
  if (!isSideways(rotation)) return displaySizeBySar(source.width, source.height, sar);
  const upright = displaySizeBySar(source.height, source.width, sar);
  return { width: upright.height, height: upright.width };
}
