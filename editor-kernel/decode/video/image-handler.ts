import type { ImageObject } from "../../media/media-cache.ts";
import { MediaType } from "../../media/media-cache-item.ts";
import { videoDecodeError } from "../../media/video-decode-error.ts";
import type { MediaPlaySegment } from "../../util/ranges.ts";
import { ErrorCode } from "../../vocabulary/errors.ts";
import { DecodeAssetHandler, type DecodedImage } from "./asset-handler.ts";
import type { CancellationToken } from "./cancellation.ts";
import { drawStill, TargetOutputFormat, takePicture } from "./decoded-image.ts";

/** Shows a still picture. */
export class DecodeImageAssetHandler extends DecodeAssetHandler<HTMLImageElement> {
  protected readonly name = "DecodeImageAssetHandler";
  protected readonly clippedStart = 0;
  /** The picture as bitmaps are made from. */
  private canvas: OffscreenCanvas | undefined;

  goesOnWith(): boolean {
    return true;
  }

  seekTo(): void {
    this.loadMediaIfNeeded().tryAgain();
  }

  playContinuousTick(): void {
    this.loadMediaIfNeeded();
  }

  warmupCache(): void {
    this.loadMediaIfNeeded();
  }

  playStop(): void {}

  override discardCache(): void {
    super.discardCache();
    this.canvas = undefined;
  }

  async fetchDecodedImage(time: number, token: CancellationToken): Promise<DecodedImage> {
    const media = this.loadMediaIfNeeded();
    if (!media.getReady()) await this.waitForChange(token);
    if (!media.getReady()) throw this.notReady("fetchDecodedImage", "not ready");
    return {
      referenceId: this.getAssetId(time),
      assetExpectedPts: 0,
      assetPts: 0,
      image: await takePicture(this.sourceOf(media.media), this.state.outputFormat),
    };
  }

  protected fetchMedia(segment: MediaPlaySegment): ImageObject {
    return this.pool.fetchMediaObject(this.assetPath, MediaType.IMAGE_MEDIA_TYPE, segment);
  }

  private sourceOf(image: HTMLImageElement): HTMLImageElement | OffscreenCanvas {
    if (this.state.outputFormat === TargetOutputFormat.VideoElement) return image;
    this.canvas ??= drawStill(image);
    if (this.canvas) return this.canvas;
    throw this.notReady("fetchDecodedImageUnit", "cache canvas not ready");
  }

  private notReady(operation: string, reason: string): Error {
    const text = `${this.name} ${operation} path:${this.assetPath} ${reason}`;
    return videoDecodeError(ErrorCode.TIMEOUT_ERROR_CODE, text);
  }
}
