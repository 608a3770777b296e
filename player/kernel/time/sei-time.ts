import type { Logger } from "#logging";
import { AbstractDestroyable, KEvents, TrackType } from "#player/base";
import type { SampleAacPriv, SamplePrivNal, SampleSei } from "#player/pipeline";
import type { Timed } from "../bus/kernel-events.ts";
import type { KernelContext, StreamClock } from "../context/kernel-context.ts";

const TAG = "sei-time";

/** Additions between two looks for old entries. */
const TRIM_PERIOD = 20;

interface SeiTimeContext
  extends Pick<KernelContext, "evt" | "logger" | "currentTime" | "bufferedSt"> {
  readonly video: Pick<HTMLMediaElement, "seeking">;
  readonly streamTime: Pick<StreamClock, "getLocalTime">;
}

/** Holds what was found inside the media until playback gets there. */
export class SeiTime extends AbstractDestroyable {
  private additions = 0;
  private readonly sei: SideDataQueue<SampleSei>;
  private readonly aacPriv: SideDataQueue<SampleAacPriv>;
  private readonly privNal: SideDataQueue<SamplePrivNal>;

  constructor(private readonly context: SeiTimeContext) {
    super();
    const { evt, logger } = context;
    this.sei = new SideDataQueue("sei", (entry) => evt.emit(KEvents.SEI, entry));
    this.aacPriv = new SideDataQueue("aacPriv", (entry) => evt.emit(KEvents.AAC_PRIV, entry));
    this.privNal = new SideDataQueue("privNal", (entry) => evt.emit(KEvents.PRIV_NAL, entry));
    this.owned.push(
      evt.on(KEvents.NEW_SOURCE, () => this.clear()),
      evt.on(KEvents.PARSING_DATA, ({ expired, segments }) => {
        if (expired) return;
        for (const segment of segments) {
          if (segment.type === TrackType.VIDEO) {
            this.add(this.sei, segment.sei);
            this.add(this.privNal, segment.privNal);
          } else this.add(this.aacPriv, segment.aacPriv);
        }
        this.emitDue();
        this.trim();
      }),
      evt.on(KEvents.RAW_DATA, (data) => {
        if (!data.expired && "sei" in data) this.add(this.sei, data.sei);
        this.trim();
      }),
      evt.on(KEvents.TIMEUPDATE, () => this.emitDue()),
      evt.on(KEvents.SEEK_WITH_LOAD, () => {
        logger.i(TAG, "seek with load. remove all sei");
        this.clear();
      }),
      evt.on(KEvents.SEEKING, () => {
        for (const queue of this.queues) queue.seek(context.currentTime * 1000);
      }),
    );
  }

  get seiLength(): number {
    return this.sei.length;
  }

  get seiIdx(): number {
    return this.sei.idx;
  }

  get aacPrivLength(): number {
    return this.aacPriv.length;
  }

  get aacPrivIdx(): number {
    return this.aacPriv.idx;
  }

  get privNalLength(): number {
    return this.privNal.length;
  }

  get privNalIdx(): number {
    return this.privNal.idx;
  }

  private get queues() {
    return [this.sei, this.aacPriv, this.privNal];
  }

  private clear(): void {
    this.additions = 0;
    for (const queue of this.queues) queue.clear();
  }

  private add<SideData extends StreamTimed>(
    queue: SideDataQueue<SideData>,
    records: SideData[] = [],
  ): void {
    const timed = records.flatMap((record) => {
      const local = this.context.streamTime.getLocalTime(record.streamTimestamp / 1000);
      return local === undefined ? [] : [{ ...record, time: Math.round(local * 1000) }];
    });
    queue.add(timed);
  }

  private emitDue(): void {
    if (this.context.video.seeking) return;
    for (const queue of this.queues) queue.emitDue(this.context.currentTime * 1000);
  }

  private trim(): void {
    const { bufferedSt, logger } = this.context;
    if (this.additions++ <= TRIM_PERIOD || bufferedSt < 0) return;
    for (const queue of this.queues) queue.trim(bufferedSt * 1000, logger);
    this.additions = 0;
  }
}

interface StreamTimed {
  streamTimestamp: number;
}

/** Entries by their time in ms. Those before `idx` have been emitted, and wait for a seek back. */
class SideDataQueue<SideData extends StreamTimed> {
  idx = 0;
  private entries: Timed<SideData>[] = [];
  /** Those that came when later ones had been emitted already. */
  private late: Timed<SideData>[] = [];

  constructor(
    private readonly name: string,
    private readonly emit: (entry: Timed<SideData>) => void,
  ) {}

  get length(): number {
    return this.entries.length;
  }

  clear(): void {
    this.idx = 0;
    this.entries = [];
    this.late = [];
  }

  add(entries: Timed<SideData>[]): void {
    const emitted = this.entries[this.idx - 1]?.time ?? Number.NEGATIVE_INFINITY;
    const late = entries.filter(({ time }) => time < emitted);
    this.idx += late.length;
    this.late = [...this.late, ...late].sort(byTime);
    this.entries = [...this.entries, ...entries].sort(byTime);
  }

  emitDue(now: number): void {
    const next = this.entries.findIndex(({ time }, index) => index >= this.idx && time > now);
    const end = next < 0 ? this.entries.length : next;
    const due = [...this.late, ...this.entries.slice(this.idx, end)];
    this.late = [];
    this.idx = Math.max(this.idx, end);
    for (const entry of due) this.emit(entry);
  }

  seek(now: number): void {
    const next = this.entries.findIndex(({ time }) => time >= now);
    if (next >= 0) this.idx = next;
    this.late = [];
  }

  /** Forgets emitted entries from before what is buffered. */
  trim(bufferedStart: number, logger: Logger): void {
    const kept = this.entries.findIndex(
      ({ time }, index) => index < this.idx && time >= bufferedStart,
    );
    if (kept <= 0) return;
    this.entries = this.entries.slice(kept);
    this.idx = Math.max(0, this.idx - kept);
    logger.i(TAG, "remove", kept, this.name, bufferedStart, this.entries.length);
  }
}

function byTime(a: { time: number }, b: { time: number }): number {
  return a.time - b.time;
}
