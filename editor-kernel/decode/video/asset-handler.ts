import type { MediaCache, MediaObject } from "../../media/media-cache.ts";
import { videoDecodeError } from "../../media/video-decode-error.ts";
import type { MediaPlaySegment } from "../../util/ranges.ts";
import { ErrorCode } from "../../vocabulary/errors.ts";
import { InternalEvents } from "../../vocabulary/events.ts";
import type { CancellationToken } from "./cancellation.ts";
import type { DecodedImageUnit, TargetOutputFormat } from "./decoded-image.ts";
import { type ContinuousTimePointAssetIdTableImpl, NO_ASSET } from "./frame-point-table.ts";

/** Shared by all handlers of one decode project. */
export interface DecodeProjectState {
  frameRate: number;
  readonly outputFormat: TargetOutputFormat;
}

/** What a handler knows of a picture. */
export type DecodedImage = Omit<DecodedImageUnit, "onMainTrack">;

const STATE_CHANGED = InternalEvents.MEDIA_OBJECT_STATE_CHANGE_INERNAL_EVENT;
const FATAL_ERROR = InternalEvents.MEDIA_OBJECT_FATAL_ERROR_INTERNAL_EVENT;

/**
 * Shows one group of clips that follow each other without a gap and play one source through. It holds
 * an element of the pool only while the preview is near. Times are timeline seconds.
 */
export abstract class DecodeAssetHandler<
  Media extends HTMLVideoElement | HTMLImageElement = HTMLVideoElement | HTMLImageElement,
> {
  protected media: MediaObject<Media> | undefined;
  protected table: ContinuousTimePointAssetIdTableImpl | undefined;
  /** What `media` was fetched with; the table may have changed since. */
  private fetchedSegment: MediaPlaySegment | undefined;
  private readonly waiters = new Set<() => void>();

  constructor(
    protected readonly state: DecodeProjectState,
    protected readonly pool: MediaCache,
    /** Address of the source. */
    readonly assetPath: string,
  ) {}

  /** Names the class in errors; class names don't survive the build. */
  protected abstract readonly name: string;
  abstract seekTo(time: number): void;
  abstract playContinuousTick(time: number): void;
  abstract playStop(): void;
  abstract warmupCache(): void;
  abstract fetchDecodedImage(time: number, token: CancellationToken): Promise<DecodedImage>;
  /** Whether the element that it holds has the right place in the clips of a new draft too. */
  abstract goesOnWith(table: ContinuousTimePointAssetIdTableImpl, time: number): boolean;
  protected abstract fetchMedia(segment: MediaPlaySegment): MediaObject<Media>;
  /** Source seconds shown at the start of the group. */
  protected abstract readonly clippedStart: number;

  /** The clips of a new draft. A source that failed is tried again with them. */
  setAssetIdTable(table: ContinuousTimePointAssetIdTableImpl): void {
    this.media?.tryAgain();
    this.table = table;
  }

  /** The source can't be shown, so frames are drawn without it. */
  get hasFatalError(): boolean {
    return this.media?.hasFailed() ?? false;
  }

  get isHolding(): boolean {
    return this.media !== undefined;
  }

  get isReading(): boolean {
    return this.media?.isReading() ?? false;
  }

  get isPlaying(): boolean {
    return this.media?.playing ?? false;
  }

  /** Frame point. */
  get playInPoint(): number {
    return this.table?.getInPoint() ?? 0;
  }

  /** Frame point. */
  get playOutPoint(): number {
    return this.table?.getOutPoint() ?? 0;
  }

  /** Whether the group begins within these seconds. */
  startsWithin(time: number, seconds: number): boolean {
    return (
      this.framePoint(time) < this.playInPoint && this.playInPoint < this.framePoint(time + seconds)
    );
  }

  shouldDecode(time: number): boolean {
    const point = this.framePoint(time);
    return this.playInPoint <= point && point <= this.playOutPoint;
  }

  shouldDiscardCache(time: number): boolean {
    return this.framePoint(time) > this.playOutPoint;
  }

  /** Gives the element back. A source that failed is tried again when it is needed next. */
  discardCache(): void {
    if (!this.media || !this.fetchedSegment) return;
    if (this.isPlaying) this.playStop();
    this.pool.off(STATE_CHANGED, this.onStateChange, this);
    this.pool.off(FATAL_ERROR, this.onStateChange, this);
    this.pool.givebackMediaObject(this.media.uuid, this.fetchedSegment);
    this.media = undefined;
  }

  /** Rounded like the engine's frame points: the end of the draft must not lie behind its last clip. */
  protected framePoint(time: number): number {
    return Math.round(time * this.state.frameRate * 1e6) / 1e6;
  }

  protected getAssetId(time: number): string {
    return this.table?.getFirstAssetId(this.framePoint(time)) ?? NO_ASSET;
  }

  protected loadMediaIfNeeded(): MediaObject<Media> {
    if (this.media) return this.media;
    const { frameRate } = this.state;
    this.fetchedSegment = {
      start: this.playInPoint / frameRate,
      clippedStart: this.clippedStart,
      duration: (this.playOutPoint - this.playInPoint) / frameRate,
      volume: 0,
      speed: this.table?.averageSpeed ?? 1,
    };
    this.pool.on(STATE_CHANGED, this.onStateChange, this);
    this.pool.on(FATAL_ERROR, this.onStateChange, this);
    this.media = this.fetchMedia(this.fetchedSegment);
    return this.media;
  }

  /** Settles when the element gets ready or can't; fails when the token is cancelled first. */
  protected waitForChange(token: CancellationToken): Promise<void> {
    return new Promise((resolve, reject) => {
      const onChange = () => {
        removeCallback();
        resolve();
      };
      const removeCallback = token.onCancel(() => {
        this.waiters.delete(onChange);
        reject(this.cancelError());
      });
      this.waiters.add(onChange);
    });
  }

  protected cancelError(): Error {
    const text = `${this.name} waitForPlayPts path:${this.assetPath} cancel wait`;
    return videoDecodeError(ErrorCode.CANCEL_ERROR_CODE, text);
  }

  private onStateChange({ uuid }: { uuid: string }): void {
    if (uuid !== this.media?.uuid) return;
    if (!this.media.getReady() && !this.media.hasFailed()) return;
    const waiters = [...this.waiters];
    this.waiters.clear();
    for (const onChange of waiters) onChange();
  }
}
