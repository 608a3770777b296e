import { type StreamType, TrackType } from "#player/base";
import type { MuxWorkerReply } from "#player/pipeline";
import type { KernelEvents, TrackTimeRange } from "../bus/kernel-events.ts";
import type { KernelContext } from "../context/kernel-context.ts";
import { type Fragment, INIT_SEGMENT } from "../source/fragment.ts";
import { DemuxFeeder, type Placement } from "./demux-feeder.ts";
import { EntryGate } from "./entry-gate.ts";
import type { ReceivedPart } from "./feeder.ts";

/** Seconds that the first picture of a fragment may have been moved before its times are void. */
const MAX_ADJUSTMENT_SEC = 1;

/**
 * The door to the media pipeline for one track of a playlist. It works out from the fragments how
 * they follow each other, and says with each result from which one it came.
 */
export class MultipartFeeder extends DemuxFeeder {
  /** The one whose results arrive now, and the last one that was pushed to its end. */
  private current: Fragment | undefined;
  private last: Fragment | undefined;
  /** What has been found of the current one. */
  private ranges: { [Type in TrackType]?: TrackTimeRange } = {};
  private readonly gate: EntryGate;

  /** `goBack` loads from an earlier fragment, where the one that was entered lacks a key picture. */
  constructor(
    context: KernelContext,
    id: StreamType,
    goBack: (sec: number) => boolean = () => false,
  ) {
    super(context, id, "mux-multipart");
    this.gate = new EntryGate(goBack);
  }

  /** The fragment has to show the picture of that time, in seconds, or an earlier one comes first. */
  enter(sec: number, { start }: Fragment): void {
    this.gate.await(sec, start);
  }

  /** The fragment that would show it can't be had: the next one is taken as it is. */
  enterAnywhere(): void {
    this.gate.reset();
  }

  override onFragLoaded(part: ReceivedPart): void {
    super.onFragLoaded(part);
    this.last = part.context.frag ?? this.last;
  }

  override reset(jump: boolean): void {
    super.reset(jump);
    this.last = undefined;
    this.gate.reset();
  }

  protected override admit(reply: MuxWorkerReply): MuxWorkerReply[] {
    return this.gate.pass(reply);
  }

  /** Parts of no fragment are none of the playlist's. */
  protected override place(part: ReceivedPart, isFirst: boolean): Placement | undefined {
    const { frag } = part.context;
    if (!frag) return undefined;
    this.current = frag;
    this.transmuxData.fragSn = frag.sn === INIT_SEGMENT ? undefined : frag.sn;
    const placement = isFirst
      ? this.placeFirst(frag, part.remuxContiguous === true)
      : { trackSwitch: false, discontinuity: false, contiguous: true, timeOffset: frag.start };
    return { ...placement, timeOffset: part.liveShiftOffset ?? placement.timeOffset };
  }

  protected override onParsing(data: KernelEvents["parsingData"]): void {
    data.frag = this.current;
    for (const segment of data.segments) {
      const { type, startPTS, startDTS, endPTS, endDTS } = segment;
      // What comes late in its fragment doesn't say where that begins.
      const isLate = segment.type === TrackType.VIDEO && segment.keyTime[0]?.late !== undefined;
      const isMoved =
        segment.type === TrackType.VIDEO && segment.adjustedStart > MAX_ADJUSTMENT_SEC;
      if (isMoved && !isLate) {
        this.logger.i(this.tag, "video segment adjustedStart: ", segment.adjustedStart, " > 1");
        continue;
      }
      const begin = isLate && data.frag ? data.frag.start : undefined;
      const start = { startPTS: begin ?? startPTS, startDTS: begin ?? startDTS };
      this.ranges[type] = { ...start, ...this.ranges[type], endPTS, endDTS };
    }
  }

  protected override onParsed(data: KernelEvents["parsedData"]): void {
    super.onParsed(data);
    data.frag = this.current;
    data.info = this.ranges;
    this.ranges = {};
  }

  protected override onRaw(data: KernelEvents["rawData"]): void {
    data.frag = this.current;
  }

  private placeFirst(frag: Fragment, mustFollow: boolean): Placement {
    const { last } = this;
    this.ranges = {};
    const isNext = typeof last?.sn === "number" && frag.sn === last.sn + 1;
    const trackSwitch = frag.level !== last?.level || frag.initSegment !== last.initSegment;
    const follows = !trackSwitch && isNext;
    return {
      trackSwitch,
      // A live stream has no way back to what it has left out.
      discontinuity: frag.cc !== last?.cc || (this.context.stat.isLive === true && !isNext),
      contiguous: follows || (last !== undefined && mustFollow),
      // Where its first picture is shown, or sound heard; it may be decoded earlier.
      timeOffset: last && mustFollow && !follows ? endOf(last) : frag.start,
    };
  }
}

function endOf({ end, startPTS, startDTS, endDTS }: Fragment): number {
  if (startPTS === undefined || startDTS === undefined || endDTS === undefined) return end;
  // The last picture to be decoded need not be the last one that is shown.
  return endDTS + startPTS - startDTS;
}
