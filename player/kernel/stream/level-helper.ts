/** Keeps the fragment times of playlists true to the media, and to earlier readings of them. */

import type { Logger } from "#logging";
import { LiveShiftType } from "#player/base";
import type { TrackTimeRange } from "../bus/kernel-events.ts";
import type { Fragment } from "../source/fragment.ts";
import type { PlaylistLevel } from "../source/level.ts";

const TAG = "LevelHelper";

/**
 * Writes the times that were found inside the media into their fragment, and moves the others of its
 * level along. Answers by how many seconds it began later than the playlist said.
 */
export function updateFragmentTiming(
  logger: Logger,
  level: PlaylistLevel | undefined,
  fragment: Fragment,
  found: TrackTimeRange,
): number {
  let { startPTS, endPTS, startDTS, endDTS } = found;
  let maxStartPTS = startPTS;
  const { startPTS: oldStart } = fragment;
  if (oldStart !== undefined && Number.isFinite(oldStart)) {
    // Sound and pictures are measured one after the other.
    fragment.deltaPTS = Math.max(fragment.deltaPTS ?? 0, Math.abs(oldStart - startPTS));
    maxStartPTS = Math.max(startPTS, oldStart);
    startPTS = Math.min(startPTS, oldStart);
    endPTS = Math.max(endPTS, fragment.endPTS ?? endPTS);
    startDTS = Math.min(startDTS, fragment.startDTS ?? startDTS);
    endDTS = Math.max(endDTS, fragment.endDTS ?? endDTS);
  }
  const drift = startPTS - fragment.start;
  const duration = endPTS - startPTS;
  logger.v(TAG, "update frag duration:", fragment.duration, "->", duration);
  Object.assign(fragment, { startPTS, endPTS, startDTS, endDTS, maxStartPTS, duration });
  fragment.start = startPTS;

  const index = level?.placeOf(fragment.sn) ?? -1;
  if (!level || index < 0) return 0;
  const { fragments } = level;
  fragments[index] = fragment;
  for (let i = index; i > 0; i--) alignNeighbourFragment(logger, fragments, i, i - 1);
  chainFragmentTimes(logger, level, index);
  level.ptsKnown = true;
  return drift;
}

/** Places the fragment at `to` beside that at `from`, or makes that one as long as the gap is. */
export function alignNeighbourFragment(
  logger: Logger,
  fragments: readonly Fragment[],
  from: number,
  to: number,
): void {
  const fixed = fragments[from];
  const moved = fragments[to];
  if (!fixed || !moved) return;
  const isForward = to > from;
  if (moved.startPTS === undefined || !Number.isFinite(moved.startPTS)) {
    moved.start = isForward ? fixed.end : Math.max(fixed.start - (moved.duration ?? 0), 0);
    return;
  }
  const earlier = isForward ? fixed : moved;
  const duration = isForward ? moved.startPTS - fixed.start : fixed.start - moved.startPTS;
  earlier.duration = duration;
  if (duration >= 0) return;
  const { sn, level } = earlier;
  logger.w(
    TAG,
    `negative duration computed for frag ${sn},level ${level}, duration ${duration}, there should be some duration drift between playlist and fragment!. ${isForward ? "from" : "to"}`,
  );
}

/** Each fragment after that index follows the one before it. */
export function chainFragmentTimes(logger: Logger, { fragments }: PlaylistLevel, from: number) {
  for (let i = from; i < fragments.length - 1; i++)
    alignNeighbourFragment(logger, fragments, i, i + 1);
}

/** ms until a live playlist is worth another look. `requestedAt` is on the page's clock. */
export function liveReloadDelay(
  old: PlaylistLevel | undefined,
  fresh: PlaylistLevel,
  requestedAt?: number,
): number {
  // A playlist without fragments has no average.
  const whole = 1000 * (fresh.averagetargetduration || fresh.targetduration);
  const half = whole / 2;
  const wanted = old && old.endSN === fresh.endSN ? half : whole;
  const spent = requestedAt === undefined ? 0 : performance.now() - requestedAt;
  return Math.round(Math.max(half, wanted - spent));
}

/**
 * Takes a newer reading of its playlist into a level. With `keepsGaps`, what was never listed leaves a
 * gap in time, so that sound and pictures that come apart stay together.
 */
export function mergePlaylistUpdate(
  logger: Logger,
  level: PlaylistLevel,
  update: PlaylistLevel,
  shift: LiveShiftType = LiveShiftType.NONE,
  keepsGaps = false,
): void {
  const last = level.fragments.length - 1;
  if (!update.partOfData) inheritTimes(logger, level, update, keepsGaps);
  level.mergeFrom(update, shift !== LiveShiftType.NONE);
  if (shift === LiveShiftType.VESK2 && last > 0) chainFragmentTimes(logger, level, last);
}

/** What was measured of a fragment holds for its entry in the new list too. */
function inheritTimes(
  logger: Logger,
  level: PlaylistLevel,
  update: PlaylistLevel,
  keepsGaps: boolean,
): void {
  keepInitSegments(level, update);
  const offsets: { cc: number; start: number }[] = [];
  const measured: Fragment[] = [];
  forEachSharedFragment(level, update, (old, fresh) => {
    offsets.push({ cc: old.cc - fresh.cc, start: old.start - fresh.start });
    if (old.startPTS === undefined || !Number.isFinite(old.startPTS)) return;
    const { startPTS, endPTS, startDTS, endDTS, duration, dropped } = old;
    Object.assign(fresh, { startPTS, endPTS, startDTS, endDTS, duration, dropped });
    fresh.start = startPTS;
    measured.push(fresh);
  });
  const [first] = offsets;
  const ccOffset = offsets.at(-1)?.cc ?? 0;
  if (first) {
    if (ccOffset !== 0) {
      logger.v(TAG, "discontinuity sliding from playlist, take drift into account");
      for (const fragment of update.fragments) fragment.cc += ccOffset;
    }
    const anchor = measured.at(-1);
    const times = anchor && timesOf(anchor);
    if (anchor && times) updateFragmentTiming(logger, update, anchor, times);
    else shiftBy(update, first.start);
  } else if (level.live) {
    // The window has moved on by more than its length: the viewer's time goes on nevertheless.
    const latest = level.fragments.at(-1);
    const gap = latest && keepsGaps ? gapBetween(latest, update) : 0;
    shiftBy(update, latest ? latest.end + gap : 0);
  }
  update.ptsKnown = level.ptsKnown;
  // A player without media would go back to an end that leaves out what came before the window.
  const last = update.fragments.at(-1);
  if (last) update.totalduration = last.end;
}

/** Seconds from the end of a fragment to a list that begins later. */
function gapBetween(
  { sn, endProgramDateTime }: Fragment,
  { fragments, startSN, averagetargetduration = 0 }: PlaylistLevel,
): number {
  const date = fragments[0]?.programDateTime;
  if (date && endProgramDateTime) return Math.max(0, (date - endProgramDateTime) / 1000);
  const missing = typeof sn === "number" ? startSN - sn - 1 : 0;
  return Math.max(0, missing * averagetargetduration);
}

/** Those that have been loaded need not be loaded again. */
function keepInitSegments(old: PlaylistLevel, fresh: PlaylistLevel): void {
  const known = new Set(old.fragments.map(({ initSegment }) => initSegment));
  for (const fragment of fresh.fragments) {
    const { initSegment } = fragment;
    if (!initSegment) continue;
    const same = [...known].find((segment) => segment?.isSameResource(initSegment));
    fragment.initSegment = same ?? initSegment;
  }
}

/** In the order of the new list. */
function forEachSharedFragment(
  old: PlaylistLevel,
  fresh: PlaylistLevel,
  visit: (old: Fragment, fresh: Fragment) => void,
): void {
  const known = new Map(old.fragments.map((fragment) => [fragment.sn, fragment]));
  for (const fragment of fresh.fragments) {
    const same = known.get(fragment.sn);
    if (same) visit(same, fragment);
  }
}

/** What was found inside the media of a fragment; nothing before it has been remuxed. */
export function timesOf({
  startPTS,
  endPTS,
  startDTS,
  endDTS,
}: Fragment): TrackTimeRange | undefined {
  if (startPTS === undefined || endPTS === undefined) return undefined;
  return { startPTS, endPTS, startDTS: startDTS ?? startPTS, endDTS: endDTS ?? endPTS };
}

/** A list that begins so many seconds later than it says ends later too. */
export function placeLater(level: PlaylistLevel, sec: number): void {
  shiftBy(level, sec);
  level.totalduration += sec;
}

/** Moves all fragments of a level in time. What was measured of them doesn't hold any more. */
function shiftBy({ fragments }: PlaylistLevel, sec: number): void {
  for (const fragment of fragments)
    Object.assign(fragment, { start: fragment.start + sec, startPTS: undefined, maxStartPTS: 0 });
}
