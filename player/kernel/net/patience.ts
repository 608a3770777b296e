/** When something that a film needs is asked for again, after the tries that the caller has set. */
import { hostOf } from "#player/base";
import { mayRecover } from "../source/addresses.ts";

/** Waits grow from the first to the longest, but at most half of what can still be played is risked. */
const FIRST_WAIT_MS = 500;
const LONGEST_WAIT_MS = 8000;
/** Between two tries while playback is about to stand still, and when it has for some seconds. */
const URGENT_WAIT_MS = 250;
const LATE_WAIT_MS = 1000;

/** How long playback may stand still before its network counts as lost. */
const LOST_AFTER_MS = 30_000;
const LOST_LIVE_AFTER_MS = 60_000;

/** Another source needs so long to get going: seconds that playback keeps for it. */
const DETOUR_SEC = 10;

/** What a request goes by that has failed. */
export interface Surroundings {
  /** Seconds for which playback does without what was asked for. */
  readonly spareSec: number;
  readonly isLive: boolean;
  /**
   * A refusal is final when playback has no more than this left, in seconds. Below 0 playback may stand still
   * for so long, if it had anything.
   */
  readonly refusedAtSec: number;
  /** Hosts that something has come from. */
  readonly knownHosts: Set<string>;
  /** Milliseconds after which something else is tried in its place; 0 for a backup address. */
  detourAfter(status: number): number;
}

interface Failure {
  url: string;
  /** 0 when there was no answer. */
  status: number;
  /** On the clock of the page, in ms. */
  time: number;
}

/** Of one request: each new one is made with new patience. */
export class Patience {
  private wait = FIRST_WAIT_MS;
  private firstFailure: number | undefined;
  /** Since when playback has been standing still for it. */
  private missedSince: number | undefined;
  /** Playback had something to go on with. */
  private hadMedia = false;

  /** Milliseconds until the next try; nothing when there is none. */
  next({ url, status, time }: Failure, around: Surroundings): number | undefined {
    const { isLive, knownHosts, spareSec } = around;
    this.firstFailure ??= time;
    this.hadMedia ||= spareSec > 0;
    if (spareSec > 0) this.missedSince = undefined;
    else this.missedSince ??= time;
    const missed = time - (this.missedSince ?? time);
    const leftSec = spareSec > 0 ? spareSec : -missed / 1000;
    const isRefused = !mayRecover(status) && (!this.hadMedia || leftSec <= around.refusedAtSec);
    const isLost = missed >= (isLive ? LOST_LIVE_AFTER_MS : LOST_AFTER_MS);
    const hasDetour = takesDetour(status, time - this.firstFailure, around);
    if (isRefused || isLost || hasDetour || !knownHosts.has(hostOf(url))) return undefined;
    const longest =
      spareSec > 0 ? Math.min(LONGEST_WAIT_MS, 500 * spareSec) : Math.min(LATE_WAIT_MS, missed / 4);
    // Viewers who all come back several times a second don't help a host in trouble.
    const shortest = status < 300 ? URGENT_WAIT_MS : LATE_WAIT_MS;
    const wait = Math.min(this.wait, Math.max(shortest, longest));
    this.wait *= 2;
    return wait;
  }
}

/**
 * Whether something else is tried in place of what hasn't come for so many ms. Without an answer the network may be
 * at fault: then it is tried only when playback needs it.
 */
export function takesDetour(
  status: number,
  missedMs: number,
  { detourAfter, spareSec }: Surroundings,
): boolean {
  const isNeeded = status >= 300 || spareSec <= DETOUR_SEC;
  return isNeeded && missedMs >= detourAfter(status);
}
