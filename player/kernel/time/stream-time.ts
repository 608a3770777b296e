/*
 * Converts between the stream's time stamps and the element's timeline, both in seconds. Parsed
 * and raw data fill a list of key frames that carry both times, and sound gives one plain offset.
 * A conversion counts from the last key frame at or before the time asked for and falls back on
 * the offset if there is none. A new source empties both, while a seek that loads anew drops only
 * key frames.
 */
import { AbstractDestroyable, KEvents, TrackType } from "#player/base";
import type { KeyTimeEntry } from "#player/pipeline";
import type { KernelContext, KeyTime, StreamClock } from "../context/kernel-context.ts";
import type { KernelStat } from "../context/kernel-stat.ts";
import { findFragmentIndex } from "../source/find-fragment.ts";
import type { Fragment } from "../source/fragment.ts";
import { PlaylistLevel } from "../source/level.ts";
import type { LevelContext } from "../source/level-context.ts";

const TAG = "stream-time";

interface StreamTimeContext
  extends Pick<KernelContext, "evt" | "logger" | "live" | "currentTime" | "bufferedSt"> {
  readonly stat: Pick<KernelStat, "multipart">;
  readonly lctx: Pick<LevelContext, "current">;
}

/** Remembers at which key frames the stream's time stamps and the element's timeline meet. */
export class StreamTime extends AbstractDestroyable implements StreamClock {
  /** From the sound, for streams without key frames; seconds. */
  localTimeOffset: number | undefined;
  /** By `pts`. */
  private keyTimes: KeyTime[] = [];

  constructor(private readonly context: StreamTimeContext) {
    super();
    const { evt, logger } = context;
    logger.i(TAG, "constructor");
    this.owned.push(
      evt.on(KEvents.NEW_SOURCE, () => this.reset()),
      evt.on(KEvents.PARSING_DATA, ({ expired, segments, frag }) => {
        if (expired) return;
        for (const segment of segments) {
          // Whatever isn't video sets the offset, and the latest segment wins: sound that starts
          // at 1 and was stamped 91 gives 90.
          if (segment.type === TrackType.VIDEO) this.addParsed(segment.keyTime, frag);
          else this.localTimeOffset = segment.originFirstDTS - segment.startDTS;
        }
      }),
      evt.on(KEvents.RAW_DATA, (data) => {
        if (!data.expired && "keyTime" in data) this.add(data.keyTime, data.frag);
      }),
      evt.on(KEvents.SEEK_WITH_LOAD, () => this.forgetWhatIsLoadedAgain()),
    );
  }

  /**
   * With a key frame at 2 that was stamped 102, 103 becomes 103 - 102 + 2 = 3. Undefined for
   * negative times, and while neither a key frame nor sound fits.
   */
  getLocalTime(streamSec: number): number | undefined {
    if (streamSec < 0) return undefined;
    const key = this.keyTimes.findLast(({ originPTS }) => originPTS <= streamSec);
    if (key) return streamSec - key.originPTS + key.pts;
    return this.localTimeOffset === undefined ? undefined : streamSec - this.localTimeOffset;
  }

  getStreamTime(localSec: number): number | undefined {
    if (localSec < 0) return undefined;
    const { logger } = this.context;
    const key = this.getKeyFrameTime(localSec);
    if (key) {
      logger.i(TAG, "get stream time", key.pts, key.originPTS, key.frag?.sn, this.keyTimes.length);
      return localSec - key.pts + key.originPTS;
    }
    logger.i(TAG, "get stream time. offset:", this.localTimeOffset);
    return this.localTimeOffset === undefined ? undefined : localSec + this.localTimeOffset;
  }

  /**
   * `step` counts entries from the one found, so 1 asks for the next key frame. Past the end of
   * the list that is undefined.
   */
  getKeyFrameTime(localSec: number, step = 0): KeyTime | undefined {
    const index = this.keyTimes.findLastIndex(({ pts }) => pts <= localSec);
    return index < 0 ? undefined : this.keyTimes[index + step];
  }

  reset(): void {
    this.context.logger.i(TAG, "reset");
    this.localTimeOffset = undefined;
    this.keyTimes = [];
  }

  /**
   * Only entries marked as key are announced, but all of them are stored.
   */
  private addParsed(entries: KeyTimeEntry[], frag: Fragment | undefined): void {
    for (const { key, pts, cts } of entries)
      if (key) this.context.evt.emit(KEvents.KEY_FRAME, { pts, cts });
    this.add(entries, frag);
    // Lookups take the last match in list order, so what is parsed after a seek back has to move
    // to its place.
    this.keyTimes.sort((a, b) => a.pts - b.pts);
  }

  private add(entries: KeyTimeEntry[], frag: Fragment | undefined): void {
    this.keyTimes.push(...entries.map((entry) => ({ ...entry, frag })));
    if (!this.context.live) return;
    // Nobody goes back there; each entry would keep its fragment for as long as the stream runs.
    const start = this.context.bufferedSt;
    // The last entry at or before the buffer's start stays, as times right after that start still
    // count from it. With entries at 0, 2, 4 and 6 and a start of 5, those at 0 and 2 go.
    const first = this.keyTimes.findLastIndex(({ pts }) => pts <= start);
    if (first > 0) this.keyTimes.splice(0, first);
  }

  /**
   * Cuts the list from some index on; without a multipart playlist that is 0, which empties it.
   */
  private forgetWhatIsLoadedAgain(): void {
    const { context } = this;
    context.logger.i(TAG, "on seek with load. current time: ", context.currentTime);
    const level = context.lctx.current;
    let start = 0;
    if (context.stat.multipart && level instanceof PlaylistLevel && level.hasFrag) {
      const time = context.currentTime;
      const frag = level.fragments[findFragmentIndex(level.fragments, time)];
      if (frag)
        start = this.keyTimes.findLastIndex(
          (entry) => entry.frag?.sn === frag.sn || entry.originPTS < time,
        );
      else context.logger.i(TAG, "no frag. clear video key time.");
    }
    context.logger.i(TAG, "clear video key time. st: ", start);
    // The entry at `start` goes too: 2 leaves the first two. A search without a match gives -1,
    // which has to become 0 because a negative length throws.
    this.keyTimes.length = Math.min(this.keyTimes.length, Math.max(0, start));
  }
}
