import { speedOf } from "./abr-algorithm.ts";

/** A fragment that is under way. */
export interface Arrival {
  /** When it was asked for, or once more after a failure, on the page's clock in ms. */
  since: number;
  /** Bytes that have come so far, and all of them; 0 while that isn't known. */
  loaded: number;
  total: number;
  /** Seconds of media in it. */
  duration: number;
  /** It plays while it arrives. */
  isStreamed: boolean;
}

/** A speed is that of the last so many ms, and known after some of them. */
const SPAN_MS = 2000;
const MIN_SPAN_MS = 400;
/** What it takes to ask for another fragment, in seconds. */
const CHANGE_SEC = 0.3;

/** How fast a fragment comes at the moment. */
export class ArrivalSpeed {
  private since = 0;
  private marks: { loaded: number; time: number }[] = [];

  /** kbit/s; nothing before there is enough to go by. */
  measure({ since, loaded }: Arrival): number | undefined {
    const time = performance.now();
    if (since !== this.since) this.marks = [];
    this.since = since;
    // What a host takes to begin says nothing about the bytes.
    if (loaded === 0) return undefined;
    this.marks.push({ loaded, time });
    while (time - (this.marks[1]?.time ?? time) >= SPAN_MS) this.marks.shift();
    const [first = { loaded, time }] = this.marks;
    const span = time - first.time;
    return span < MIN_SPAN_MS ? undefined : Math.max(1, speedOf(loaded - first.loaded, span));
  }
}

/**
 * Where playback would stand still for a fragment: the position of the highest level that comes in time,
 * or else of the lowest, if that is the shorter wait. `bitrates` and `speed` are kbit/s, `playable` is how
 * long the buffer lasts, in seconds.
 */
export function levelInTime(
  bitrates: readonly number[],
  current: number,
  { loaded, total, duration, isStreamed }: Arrival,
  speed: number,
  playable: number,
): number | undefined {
  const size = total > 0 ? speedOf(total, 1000) : (bitrates[current] ?? 0) * duration;
  if (current === 0 || size === 0) return undefined;
  const share = Math.min(1, speedOf(loaded, 1000) / size);
  const missing = 1 - share;
  // Of a fragment that is handed on as it comes, the first part plays while the last one loads.
  const playedMeanwhile = isStreamed ? missing * duration : 0;
  const wait = (missing * size) / speed - playable - playedMeanwhile;
  if (wait <= 0) return undefined;
  const costs = bitrates.slice(0, current).map((bitrate) => (bitrate * duration) / speed);
  const lasts = playable + (isStreamed ? duration : 0);
  const highest = costs.findLastIndex((cost) => cost <= lasts);
  const next = Math.max(0, highest);
  // What has played already of a fragment comes once more.
  const repeated = isStreamed ? share : 1;
  const otherWait = (costs[next] ?? 0) * repeated - playable;
  return Math.max(0, otherWait) + CHANGE_SEC < wait ? next : undefined;
}
