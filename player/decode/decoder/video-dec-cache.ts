import type { Logger } from "#logging";
import { binarySearch, EngineConstants, RawDataType } from "#player/base";
import { HevcNalType, type RawDataPayload, type VideoSample } from "#player/pipeline";

const TAG = "video-dec-cache";

const MAX_BYTES = 128 * 1024 * 1024;
/** The estimate of the frame duration needs more items. */
const MIN_ITEMS_FOR_ESTIMATE = 10;
const DEFAULT_FRAME_MS = 33;
/** Neighbours further apart than this are worth a line in the log. */
const STRANGE_GAP_MS = 1000;
const DISCONTINUITY_MS = 2000;
/** The sound of a film may begin that much before its first picture. */
const MAX_LATE_START_MS = 200;

/** Pictures that come after a key picture, are shown before it, and also build on those before that. */
const BETWEEN_GROUPS: readonly number[] = [
  HevcNalType.HEVC_NAL_RASL_N,
  HevcNalType.HEVC_NAL_RASL_R,
];

/** One access unit, with times in ms. */
export interface DecCacheItem {
  id: number;
  /** Decoding can start here. */
  key: boolean;
  /** The group of pictures; the first one is 1. */
  gopId: number;
  /** Bytes of all its units. */
  size: number;
  data: VideoSample;
  dts: number;
  pts: number;
  /** Its time does not go on where the one before ended. */
  discontinuity: boolean;
}

/** The compressed pictures of one decoder, in decoding order, with the place that it has reached. */
export class VideoDecCache {
  /** In ms; an estimate. */
  frameDuration = DEFAULT_FRAME_MS;
  /** Bytes of all items. */
  size = 0;
  private items: DecCacheItem[] = [];
  private position = 0;
  private nextId = 0;
  private gopId = 0;
  /** What came before the last key access unit is missing. */
  private isCutOff = false;
  /** Absent until there is a key access unit. */
  private largestPts: number | undefined;
  /** The time for which all of it was loaded: what begins later has no earlier pictures. */
  private loadedFor: number | undefined;
  private keyTypes: readonly number[] = [];
  /** The parameter sets of the stream, for key access units that come without. */
  private decoderConfig: VideoSample | undefined;

  constructor(private readonly logger: Logger) {}

  get data(): readonly DecCacheItem[] {
    return this.items;
  }

  get length(): number {
    return this.items.length;
  }

  /** The next item to decode; one past the end when there is none. */
  get idx(): number {
    return this.position;
  }

  set idx(index: number) {
    this.position = Math.min(Math.max(0, index), this.items.length);
  }

  get current(): DecCacheItem | undefined {
    return this.items[this.position];
  }

  /** Items that are still to decode. */
  get remain(): number {
    return this.items.length - this.position;
  }

  getItem(index: number): DecCacheItem | undefined {
    return this.items[index];
  }

  /** The types of NAL units at which decoding can start. */
  updateIdrFrame(types: readonly number[]): void {
    this.logger.i(TAG, "update idr frame", types);
    this.keyTypes = types;
  }

  isIDR({ units }: VideoSample): boolean {
    return units.some(({ type }) => this.keyTypes.includes(type));
  }

  appendData(payload: RawDataPayload): void {
    const { logger, items } = this;
    if (payload.type === RawDataType.decoderConfig) {
      this.decoderConfig = payload.samples[0];
      logger.i(TAG, "dec config", typesOf(this.decoderConfig));
      return;
    }
    for (const sample of payload.samples) this.append(sample);
    if (items.length > MIN_ITEMS_FOR_ESTIMATE) {
      const duration = items[items.length - 1].dts - items[0].dts;
      const shortest = EngineConstants.MS_PER_SECOND / EngineConstants.MAX_FPS;
      this.frameDuration = Math.max(shortest, duration / (items.length - 1));
    }
    this.trim();
  }

  /** The current item, which is current no more. */
  next(): DecCacheItem | undefined {
    const item = this.current;
    if (!item) return undefined;
    this.position++;
    this.trim();
    return item;
  }

  /** Of the item that is decoded at that time; -1 when there is none. */
  getItemIdxByDts(time: number): number {
    const { items } = this;
    return binarySearch.searchIndex(items, ({ dts }, index) => {
      const end = items[index + 1]?.dts ?? dts + this.frameDuration;
      if (time < dts) return -1;
      return time < end ? 0 : 1;
    });
  }

  getItemByDts(time: number): DecCacheItem | undefined {
    return this.items[this.getItemIdxByDts(time)];
  }

  /** Of the picture that shows at `time`: before all others that is the first, after them the last. */
  shownTime(time: number, hasAllData: boolean): number {
    const { largestPts, loadedFor } = this;
    const first = this.items[0]?.pts;
    if (first === undefined || largestPts === undefined) return time;
    if (hasAllData && time > largestPts) return largestPts;
    const start = Math.min(first < MAX_LATE_START_MS ? 0 : first, loadedFor ?? first);
    return start <= time && time < first ? first : time;
  }

  /** Whether the picture of that time is here. */
  hit(time: number): boolean {
    const [first] = this.items;
    if (!first || this.largestPts === undefined) return false;
    return first.pts <= time && time <= this.largestPts + this.frameDuration;
  }

  /** Goes to the key item from which the picture of that time can be decoded, if it has one. */
  seek(time: number): boolean {
    const { items } = this;
    let index = this.getItemIdxByDts(time);
    const last = items.at(-1);
    if (index < 0 && last && time > last.dts && this.hit(time)) index = items.length - 1;
    while (index >= 0 && !(items[index].key && items[index].pts <= time)) index--;
    if (index < 0) return false;
    this.position = index;
    return true;
  }

  /** Goes on to the last key item before that time, if the next one to decode lies before it. */
  skipTo(time: number): boolean {
    const { position, largestPts = 0 } = this;
    if (this.seek(Math.min(time, largestPts)) && this.position > position) return true;
    this.position = position;
    return false;
  }

  /** What belongs to the stream and not to its pictures stays. The next ones are loaded for `time`. */
  clean(time?: number): void {
    this.logger.i(TAG, "clean");
    this.loadedFor = time;
    this.items = [];
    this.position = 0;
    this.size = 0;
    this.nextId = 0;
    this.gopId = 0;
    this.largestPts = undefined;
  }

  private append(sample: VideoSample): void {
    const { logger, items } = this;
    const key = this.isIDR(sample);
    // Nothing before the first key access unit can be decoded.
    if (!key && this.largestPts === undefined) return;
    if (!key && this.isCutOff && isBetweenGroups(sample)) return;
    const dts = sample.dts * EngineConstants.MS_PER_SECOND;
    const pts = Math.round(sample.pts * EngineConstants.MS_PER_SECOND);
    const gap = dts - (items.at(-1)?.dts ?? dts);
    const isStrange = Math.abs(gap) > STRANGE_GAP_MS;
    if (isStrange) logger.w(TAG, "append error. gap: ", gap, " dts: ", dts);
    if (key) {
      this.gopId++;
      this.isCutOff = isStrange;
    }
    const data = key ? this.withDecoderConfig(sample) : sample;
    const size = data.units.reduce((sum, unit) => sum + unit.data.length, 0);
    const discontinuity = Math.abs(gap) > DISCONTINUITY_MS;
    items.push({ id: this.nextId++, key, gopId: this.gopId, size, data, dts, pts, discontinuity });
    this.largestPts = Math.max(this.largestPts ?? pts, pts);
    this.size += size;
  }

  private withDecoderConfig(sample: VideoSample): VideoSample {
    const { decoderConfig, logger } = this;
    if (!decoderConfig) return sample;
    const present = typesOf(sample);
    if (typesOf(decoderConfig).every((type) => present.includes(type))) return sample;
    logger.i(TAG, "key sample has not dec config. push dec config units.");
    return { ...sample, units: [...decoderConfig.units, ...sample.units] };
  }

  /** The group that is being decoded and the one before it always stay. */
  private trim(): void {
    const { items } = this;
    const group = (this.current ?? items.at(-1))?.gopId ?? 0;
    let count = 0;
    while (this.size > MAX_BYTES && count < this.position && group - items[count].gopId >= 2)
      this.size -= items[count++].size;
    if (count === 0) return;
    this.loadedFor = undefined;
    items.splice(0, count);
    this.position -= count;
    this.logger.i(TAG, "remove", count);
  }
}

function isBetweenGroups({ units }: VideoSample): boolean {
  return units.some(({ type }) => BETWEEN_GROUPS.includes(type));
}

function typesOf(sample: VideoSample | undefined): number[] {
  return [...new Set(sample?.units.map(({ type }) => type))];
}
