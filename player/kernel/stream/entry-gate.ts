import { KEvents, RawDataType, TrackType } from "#player/base";
import type {
  KeyTimeEntry,
  MuxWorkerReply,
  ParsingDataPayload,
  VideoSegment,
} from "#player/pipeline";

/** Whether the picture of a time can be shown, as far as the results say. */
type Entry = "open" | "late" | "unknown";

interface Wanted {
  sec: number;
  start: number;
}

/**
 * A stream that is entered at some time needs a key picture before it, and that may lie in an earlier
 * fragment. Until one has come, the results are held back: the element would show a later picture.
 */
export class EntryGate {
  private wanted: Wanted | undefined;
  /** Sound alone can be entered anywhere; unknown before the first fragment has been read. */
  private hasPictures: boolean | undefined;
  private held: MuxWorkerReply[] = [];

  /** `goBack` loads from an earlier fragment, or answers false when there is none. */
  constructor(private readonly goBack: (sec: number) => boolean) {}

  /** The next results have to show the picture of a time, and begin at `start`; both in seconds. */
  await(sec: number, start: number): void {
    if (this.hasPictures !== false) this.wanted = { sec, start };
  }

  reset(): void {
    this.wanted = undefined;
    this.held = [];
  }

  /** Answers the results that can go on now. */
  pass(reply: MuxWorkerReply): MuxWorkerReply[] {
    if (holdsPictures(reply)) this.hasPictures = true;
    if (reply.event === KEvents.PARSED_DATA) this.hasPictures ??= reply.data.lacksKey === true;
    if (this.wanted === undefined || !isMedia(reply)) return [reply];
    this.held.push(reply);
    const entry = findEntry(reply, this.wanted);
    if (entry === "unknown" || (entry === "late" && this.goBack(this.wanted.sec))) return [];
    const { held } = this;
    this.reset();
    return held;
  }
}

function isMedia({ event }: MuxWorkerReply): boolean {
  return (
    event === KEvents.PARSING_INIT_SEGMENT ||
    event === KEvents.PARSING_DATA ||
    event === KEvents.RAW_DATA ||
    event === KEvents.PARSED_DATA
  );
}

function holdsPictures(reply: MuxWorkerReply): boolean {
  if (reply.event === KEvents.RAW_DATA) return true;
  return reply.event === KEvents.PARSING_DATA && picturesOf(reply.data) !== undefined;
}

/** Not the black ones that stand where the pipeline has got none so far. */
function picturesOf({ segments }: ParsingDataPayload): VideoSegment | undefined {
  return segments.find(
    (segment): segment is VideoSegment =>
      segment.type === TrackType.VIDEO && segment.fillDuration === 0,
  );
}

function findEntry(reply: MuxWorkerReply, wanted: Wanted): Entry {
  if (reply.event === KEvents.PARSED_DATA) return reply.data.lacksKey ? "late" : "open";
  if (reply.event === KEvents.RAW_DATA && reply.data.type === RawDataType.videoFrame)
    return findKey(reply.data.keyTime, reply.data.samples.at(-1)?.pts ?? 0, wanted);
  if (reply.event !== KEvents.PARSING_DATA) return "unknown";
  const pictures = picturesOf(reply.data);
  return pictures ? findKey(pictures.keyTime, pictures.endPTS, wanted) : "unknown";
}

function findKey(keyTimes: readonly KeyTimeEntry[], end: number, { sec, start }: Wanted): Entry {
  const first = keyTimes.find(({ key }) => key);
  if (!first) return end > sec ? "late" : "unknown";
  // Not its `pts`: a picture that comes late is drawn forward to close the gap before it.
  return first.late !== undefined && start + first.late > sec ? "late" : "open";
}
