import type { VideoObject } from "../../media/media-cache.ts";
import { MediaType } from "../../media/media-cache-item.ts";
import { isOutOfSync, setElementSpeed, setElementTime } from "../../media/place-element.ts";
import { isVideoDecodeError } from "../../media/video-decode-error.ts";
import { errorToString, logger } from "../../util/log.ts";
import { isNumberEqual } from "../../util/numbers.ts";
import type { MediaPlaySegment } from "../../util/ranges.ts";
import { EPSILON } from "../../vocabulary/tolerances.ts";
import { DecodeAssetHandler, type DecodedImage } from "./asset-handler.ts";
import type { CancellationToken } from "./cancellation.ts";
import { takePicture } from "./decoded-image.ts";
import type { ContinuousTimePointAssetIdTableImpl } from "./frame-point-table.ts";

/** How much faster than its clip a late film plays until it is in time, and an early one slower. */
const HURRY = 1.25;

/** So long a seek may hold up the next one: what it waits for may never come. */
const LONGEST_SEEK_MILLISECONDS = 500;

/** Shows a film: one element plays through all clips of the group. */
export class DecodeVideoAssetHandler extends DecodeAssetHandler<HTMLVideoElement> {
  protected readonly name = "DecodeVideoAssetHandler";
  /** When the element was last sent to another place, on the page's clock. */
  private seekTime = 0;

  goesOnWith(table: ContinuousTimePointAssetIdTableImpl, time: number): boolean {
    const point = Math.max(this.framePoint(time), this.playInPoint);
    return (
      table.covers(point) &&
      this.table?.covers(point) === true &&
      // The element may be shared with a copy of the clips, which keeps the old speed.
      isNumberEqual(table.averageSpeed, this.table.averageSpeed) &&
      isNumberEqual(table.getFirstAssetTime(point), this.table.getFirstAssetTime(point))
    );
  }

  seekTo(time: number): void {
    if (!this.shouldDecode(time)) return;
    this.loadMediaIfNeeded().tryAgain();
    if (!this.isSeeking()) this.ensureAssetPlayTime(time, true);
  }

  /** Loads the film at the start of the group. */
  warmupCache(): void {
    if (!this.media) this.ensureAssetPlayTime(this.startTime, true);
  }

  playContinuousTick(time: number): void {
    if (!this.media) this.ensureAssetPlayTime(Math.max(time, this.startTime), true);
    else if (this.shouldDecode(time)) this.ensureAssetPlayTime(time, false);
    const media = this.loadMediaIfNeeded();

    const { media: video } = media;
    if (video.duration > EPSILON && video.currentTime >= video.duration) {
      if (!video.paused) video.pause();
      media.playing = false;
    } else if ((video.paused || !media.playing) && !media.hasFailed()) {
      media.playing = true;
      video
        .play()
        .catch((error) => logger.e(this.name, `${this.name} play exception`, errorToString(error)));
    }
  }

  playStop(): void {
    if (!this.media) return;
    this.media.media.pause();
    this.media.playing = false;
  }

  async fetchDecodedImage(time: number, token: CancellationToken): Promise<DecodedImage> {
    if (!this.media) this.ensureAssetPlayTime(time, true);
    const media = this.loadMediaIfNeeded();
    while (!token.cancelled) {
      if (!media.getReady()) await this.waitForChange(token);
      try {
        const assetPts = media.getPts();
        return {
          referenceId: this.getAssetId(time),
          assetExpectedPts: this.getAssetTime(time),
          assetPts,
          image: await takePicture(media.media, this.state.outputFormat),
        };
      } catch (error) {
        // A seek may take the picture away between the check and the grab.
        const isLost =
          isVideoDecodeError(error) ||
          (error instanceof DOMException && error.name === "InvalidStateError");
        if (!isLost || media.getReady()) throw error;
        logger.w(this.name, `fetchDecodedImageUnit retry ${time}`);
      }
    }
    throw this.cancelError();
  }

  protected get clippedStart(): number {
    return this.table?.getFirstAssetTime(this.playInPoint) ?? 0;
  }

  protected fetchMedia(segment: MediaPlaySegment): VideoObject {
    return this.pool.fetchMediaObject(this.assetPath, MediaType.VIDEO_MEDIA_TYPE, segment);
  }

  private get startTime(): number {
    return this.playInPoint / this.state.frameRate;
  }

  private getAssetTime(time: number): number {
    return this.table?.getFirstAssetTime(this.framePoint(time)) ?? 0;
  }

  /**
   * A still frame is sought again until it is exact, so the seek before may end first. Otherwise a
   * playhead that is dragged faster than the film can seek would show no picture on its way.
   */
  private isSeeking(): boolean {
    if (!this.media || this.isPlaying || this.media.media.readyState === 0) return false;
    const isRecent = performance.now() - this.seekTime < LONGEST_SEEK_MILLISECONDS;
    return isRecent && !this.media.getReady();
  }

  /**
   * Brings the element to the source time of a timeline time when it is too far from it, or in any
   * case when forced. An element that is still without data will start there. One that plays catches
   * up, or waits, by its speed: each seek would make it fall behind the sound.
   */
  private ensureAssetPlayTime(time: number, isForced: boolean): void {
    const { table } = this;
    const { media } = this.loadMediaIfNeeded();
    if (!table) return;
    if (media.duration >= EPSILON) table.setFirstAssetDuration(media.duration);
    const expected = this.getAssetTime(time);
    const frame = 1 / this.state.frameRate;
    const lag = media.paused ? 0 : expected - media.currentTime;
    let speed = table.getFirstAssetSpeed(this.framePoint(time));
    if (lag > frame / 2) speed *= HURRY;
    if (lag < -frame / 2) speed /= HURRY;
    setElementSpeed(media, speed);
    const isOnTime = !media.paused && Math.abs(lag) < frame;
    if (isOnTime || (!isForced && !isOutOfSync(media, expected))) return;
    logger.i(this.name, `ensureAssetTime ${time} from ${media.currentTime} to ${expected}`);
    if (!isNumberEqual(media.currentTime, expected)) this.seekTime = performance.now();
    setElementTime(media, expected);
  }
}
