import type { DecodedImageUnit as EngineDecodedImageUnit } from "#editor-kernel/contract";
import { type PictureSource, WebglImage } from "../../engine/native-image.ts";
import { readPicturePlanes } from "../../media/picture-planes.ts";
import { videoDecodeError } from "../../media/video-decode-error.ts";
import { ErrorCode } from "../../vocabulary/errors.ts";

/** The form in which pictures reach the engine. */
export enum TargetOutputFormat {
  /** Straight from the element, for an engine on the page's thread. */
  VideoElement = 0,
  /** As a bitmap that can be moved to the engine's worker. */
  ImageBitmap = 1,
}

/** The picture of an asset at a time. Whoever gets it destroys its image. */
export interface DecodedImageUnit extends EngineDecodedImageUnit {
  /** Source seconds that the timeline asks for. */
  assetExpectedPts: number;
  image: WebglImage;
}

/** The picture that a source shows now. */
export async function takePicture(
  source: PictureSource,
  format: TargetOutputFormat,
): Promise<WebglImage> {
  if (format === TargetOutputFormat.ImageBitmap)
    return WebglImage.FromSource(await createImageBitmap(source).catch(explainLoss(source)));
  const isFilm = source instanceof HTMLVideoElement;
  return WebglImage.FromSource(source, isFilm ? await readPicturePlanes(source) : undefined);
}

/** A seek may take the picture of a film away while it is copied. The next one comes in a moment. */
const explainLoss = (source: PictureSource) => (error: unknown) => {
  const hasPictures = source instanceof HTMLVideoElement && source.videoWidth > 0;
  const isGone = error instanceof DOMException && error.name === "InvalidStateError";
  throw hasPictures && isGone
    ? videoDecodeError(ErrorCode.TIMEOUT_ERROR_CODE, "The film went elsewhere")
    : error;
};

/** A still picture drawn once, so that a bitmap of it is quick to make. Nothing for one without a size. */
export function drawStill(image: HTMLImageElement): OffscreenCanvas | undefined {
  const { naturalWidth: width, naturalHeight: height } = image;
  if (width === 0 || height === 0) return undefined;
  const canvas = new OffscreenCanvas(width, height);
  canvas.getContext("2d")?.drawImage(image, 0, 0);
  return canvas;
}
