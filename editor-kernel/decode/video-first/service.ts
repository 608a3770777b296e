import type { DecodeProjects } from "#editor-kernel/contract";
import type { PictureSource } from "../../engine/native-image.ts";
import type {
  AssetDecodeTimespanWrapper,
  SingleDecodeTimelineWrapper,
} from "../../engine/timelines.ts";
import type { MediaCache, MediaObject } from "../../media/media-cache.ts";
import { MediaType } from "../../media/media-cache-item.ts";
import { placeElement, playElement, sourceTime } from "../../media/place-element.ts";
import { videoDecodeError } from "../../media/video-decode-error.ts";
import { isSingleImage } from "../../util/addresses.ts";
import { type InternalEventEmitter, listen } from "../../util/emitter.ts";
import { logger } from "../../util/log.ts";
import {
  isMediaPlaySegmentEqual,
  isPtsInRangeLeftInclusiveRightExclusive,
  type MediaPlaySegment,
} from "../../util/ranges.ts";
import { ErrorCode } from "../../vocabulary/errors.ts";
import { InternalEvents } from "../../vocabulary/events.ts";
import {
  type DecodedImageUnit,
  drawStill,
  TargetOutputFormat,
  takePicture,
} from "../video/decoded-image.ts";
import { gatherImages } from "../video/gather-images.ts";
import type { VideoDecodeService } from "../video-decode-service.ts";
import { Segments } from "./segments.ts";

const TAG = "[TrackVideoDecodeService]";

const STATE_CHANGED = InternalEvents.MEDIA_OBJECT_STATE_CHANGE_INERNAL_EVENT;

/** Films of the next segment are put into place this long before it begins. */
const WARMUP_SECONDS = 1;

/** One span of a film or picture. */
interface AssetRecord {
  readonly assetRefId: string;
  readonly onMainTrack: boolean;
  readonly url: string;
  readonly isStill: boolean;
  readonly playSegment: MediaPlaySegment;
  media?: MediaObject | undefined;
  /** A still picture as bitmaps are made from. */
  canvas?: OffscreenCanvas | undefined;
}

/** Shows the draft segment by segment: it holds one element for each span of the current one. */
export class TrackVideoDecodeServiceImpl implements VideoDecodeService {
  private readonly records = new Map<string, AssetRecord>();
  private segments = new Segments();
  private index = 0;
  private duration = 0;
  private lastTickTime = 0;
  private isPlaying = false;
  private readonly stopListening: () => void;

  constructor(
    events: InternalEventEmitter,
    private readonly pool: MediaCache,
    private readonly outputFormat: TargetOutputFormat,
  ) {
    this.stopListening = listen(events, {
      [InternalEvents.PLAY_START_INERNAL_EVENT]: ({ playbackOffset }) => {
        this.isPlaying = true;
        this.changeSegment(playbackOffset);
      },
      [InternalEvents.PLAY_TICK_UPDATE_PLAYBACKTIME_EVENT]: ({ playbackTime }) =>
        this.tick(playbackTime),
      [InternalEvents.PLAY_STOP_INERNAL_EVENT]: () => {
        for (const record of this.recordsOf(this.index)) this.release(record);
        this.isPlaying = false;
      },
    });
  }

  loadDecodeTimelines(timelines: SingleDecodeTimelineWrapper[]): void {
    logger.i(TAG, "loadDecodeTimelines", timelines);
    const spans = timelines.flatMap(({ assetsDecodeTimespan }) => assetsDecodeTimespan);
    const played = spans.map(({ referenceId: refId, playRange }) => ({ refId, ...playRange }));
    this.duration = Math.max(0, ...played.map(({ end }) => end));
    for (const span of spans) this.loadSpan(span);
    const kept = new Set(played.map(({ refId }) => refId));
    for (const [refId, record] of this.records) {
      if (kept.has(refId)) continue;
      this.release(record);
      this.records.delete(refId);
    }
    this.changeSegment(this.lastTickTime, new Segments(played));
  }

  /** The timelines say it all. */
  loadDecodeProjects(projects: DecodeProjects): void {
    logger.i(TAG, "loadDecodeProjects", projects);
  }

  seek(time: number): void {
    this.changeSegment(time);
  }

  async fetchDecodedImageUnits(time: number, timeout: number): Promise<DecodedImageUnit[]> {
    this.tick(time);
    const records = this.recordsOf(this.index).filter(
      (record) => !this.mediaOf(record).hasFailed(),
    );
    await this.waitForReady(records, time, timeout);
    return gatherImages(records.map(async (record) => [await this.takeUnit(record, time)]));
  }

  destroy(): void {
    this.stopListening();
  }

  private loadSpan(span: AssetDecodeTimespanWrapper): void {
    const { referenceId: refId, assetPath: url, onMainTrack, playRange } = span;
    const playSegment = span.toPlaySegment(0);
    const old = this.records.get(refId);
    const isSame = old?.url === url && isMediaPlaySegmentEqual(old.playSegment, playSegment);
    if (isSame) return;
    if (old) this.release(old);
    const record = {
      assetRefId: refId,
      onMainTrack,
      url,
      isStill: isSingleImage(url, true),
      playSegment,
    };
    this.records.set(refId, record);
    this.place(record, playRange.start);
  }

  private changeSegment(time: number, segments = this.segments): void {
    const old = this.recordsOf(this.index);
    this.segments = segments;
    this.index = segments.indexAt(time);
    const current = new Set(this.recordsOf(this.index));
    for (const record of old) {
      const { start, duration } = record.playSegment;
      const isSeen = isPtsInRangeLeftInclusiveRightExclusive(time, start, start + duration);
      if (!current.has(record) || !isSeen) this.release(record);
    }
    for (const record of current) {
      this.place(record, time);
      if (this.isPlaying) this.play(record);
    }
  }

  private tick(time: number): void {
    const { points } = this.segments;
    const start = points[this.index];
    if (points.length < 2 || start === undefined)
      throw new Error("SegmentRanges Invalid Or Index Invalid!");
    const end = points[this.index + 1] ?? Number.POSITIVE_INFINITY;
    if (time < start || time > end || time < this.lastTickTime) this.changeSegment(time);
    this.warmUpNext(time);
    this.lastTickTime = time;
  }

  /** Puts the films of the next segment into place, once on the way to it. */
  private warmUpNext(time: number): void {
    const boundary = this.segments.points[this.index + 1];
    if (boundary === undefined || time >= this.duration) return;
    const from = boundary - WARMUP_SECONDS;
    if (time < from || this.lastTickTime > from) return;
    const current = this.segments.spansOf(this.index);
    for (const record of this.recordsOf(this.index + 1))
      if (!current.has(record.assetRefId) && !this.mediaOf(record).getReady())
        this.place(record, record.playSegment.start);
  }

  private recordsOf(index: number): AssetRecord[] {
    return [...this.segments.spansOf(index)].flatMap((refId) => this.records.get(refId) ?? []);
  }

  private mediaOf(record: AssetRecord): MediaObject {
    const { url, isStill, playSegment } = record;
    record.media ??= isStill
      ? this.pool.fetchMediaObject(url, MediaType.IMAGE_MEDIA_TYPE, playSegment)
      : this.pool.fetchMediaObject(url, MediaType.VIDEO_MEDIA_TYPE, playSegment);
    return record.media;
  }

  private release(record: AssetRecord): void {
    const { media } = record;
    if (!media) return;
    if (media.media instanceof HTMLVideoElement) media.media.pause();
    this.pool.givebackMediaObject(media.uuid, record.playSegment);
    record.media = undefined;
    record.canvas = undefined;
  }

  private place(record: AssetRecord, time: number): void {
    const { media, tryAgain } = this.mediaOf(record);
    tryAgain();
    if (media instanceof HTMLVideoElement) placeElement(media, record.playSegment, time);
  }

  private play(record: AssetRecord): void {
    const { media } = this.mediaOf(record);
    if (media instanceof HTMLVideoElement) playElement(media, record.assetRefId);
  }

  private waitForReady(records: AssetRecord[], time: number, timeout: number): Promise<void> {
    const isReady = () => records.every((record) => this.mediaOf(record).getReady());
    if (isReady()) return Promise.resolve();
    return new Promise((resolve, reject) => {
      const stop = () => {
        clearTimeout(deadline);
        this.pool.off(STATE_CHANGED, onChange);
      };
      const onChange = () => {
        if (!isReady()) return;
        stop();
        resolve();
      };
      const deadline = setTimeout(() => {
        stop();
        const text = `fetchDecodedImageUnits pts:${time} timeout:${timeout}`;
        reject(videoDecodeError(ErrorCode.TIMEOUT_ERROR_CODE, text));
      }, timeout * 1000);
      this.pool.on(STATE_CHANGED, onChange);
    });
  }

  private async takeUnit(record: AssetRecord, time: number): Promise<DecodedImageUnit> {
    const media = this.mediaOf(record);
    const assetPts = media.getPts();
    return {
      referenceId: record.assetRefId,
      onMainTrack: record.onMainTrack,
      assetPts,
      assetExpectedPts: record.isStill ? assetPts : sourceTime(record.playSegment, time),
      image: await takePicture(this.sourceOf(record, media), this.outputFormat),
    };
  }

  private sourceOf(record: AssetRecord, { media }: MediaObject): PictureSource {
    if (media instanceof HTMLVideoElement || this.outputFormat === TargetOutputFormat.VideoElement)
      return media;
    record.canvas ??= drawStill(media);
    return record.canvas ?? media;
  }
}

export function createTrackVideoDecodeService(
  events: InternalEventEmitter,
  pool: MediaCache,
  outputFormat: TargetOutputFormat,
): VideoDecodeService {
  return new TrackVideoDecodeServiceImpl(events, pool, outputFormat);
}
