import type { MediaCache, VideoObject } from "../../media/media-cache.ts";
import { MediaType } from "../../media/media-cache-item.ts";
import {
  isOutOfSync,
  placeElement,
  playElement,
  setElementSpeed,
  sourceTime,
} from "../../media/place-element.ts";
import { logger } from "../../util/log.ts";
import { isMediaPlaySegmentEqual, type MediaPlaySegment } from "../../util/ranges.ts";
import { isSafari } from "../../util/web-view.ts";
import { type GainPoint, RAMP_SECONDS, silentFrom, silentUntil } from "./gain-curve.ts";
import { LONGEST_DELAY_SECONDS, SoundPath } from "./sound-path.ts";
import { isInStep, type SoundRun } from "./sound-run.ts";

const TAG = "[RunPlayer]";

/** An element starts so long before its time: it needs an unknown while, most on a busy machine. */
const LEAD_SECONDS = 0.5;
/** Decoded without the packet before it, the first one after a seek sounds wrong: it isn't heard. */
const UNHEARD_SECONDS = 0.06;
/** What a seek may take while the clock runs. */
const SEEK_SECONDS = 0.12;
/** The steps of the audio clock and of an element's own time make each look up to this wrong. */
const SMALLEST_CHANGE_SECONDS = 0.004;
/** While it is heard, a new delay is worth its click only from here on. */
const AUDIBLE_CHANGE_SECONDS = 0.03;
/** How much faster a late sound plays until it is in time. */
const CATCH_UP_RATE = 1.1;

/** A sound that an edit takes away goes on until the one that takes its place has been sought. */
const LEAVING_SECONDS = SEEK_SECONDS + 0.02;

/**
 * Plays a run through one element of the pool. The element waits at the start of the run and starts
 * ahead of its time; a delay that is measured while it plays brings its sound exactly to its time on
 * the audio clock.
 */
export class RunPlayer {
  /** Nothing when the player has no audio graph. */
  readonly path: SoundPath | undefined;
  private readonly media: VideoObject;
  /** What `media` was fetched with; the run may have changed since. */
  private readonly fetchedSegment: MediaPlaySegment;
  private isStarted = false;
  /** The draft has the run no longer. */
  private isLeaving = false;
  private curve: GainPoint[] = [];
  /** Audio time at which the timeline would have begun. */
  private timelineStart = 0;
  /** What the last look at the clocks gave. */
  private lastAhead = Number.NaN;
  /** Nothing is heard before, since an element was put into place. Timeline seconds. */
  private heardFrom = 0;

  constructor(
    public run: SoundRun,
    private readonly pool: MediaCache,
    time: number,
  ) {
    this.fetchedSegment = run.segment;
    this.media = pool.fetchMediaObject(run.sourceUri, MediaType.AUDIO_MEDIA_TYPE, run.segment);
    const source = this.media.mediaElementAudioSourceNode;
    this.path = source && new SoundPath(source);
    this.wait(time);
  }

  /** Whether the element can go on with a run of a changed draft. */
  fits(run: SoundRun, time: number): boolean {
    if (run.sourceUri !== this.run.sourceUri) return false;
    // One that waits may be shared with an equal sound, and costs nothing to give back.
    if (!this.isStarted) return isMediaPlaySegmentEqual(this.fetchedSegment, run.segment);
    if (!isInStep(this.run.segment, run.segment)) return false;
    return time < run.end && (run.start <= time || run.start === this.run.start);
  }

  /** An Undo may bring back what was just leaving. */
  goOnWith(run: SoundRun): void {
    this.run = run;
    this.isLeaving = false;
  }

  setCurve(curve: GainPoint[]): void {
    this.curve = curve;
    this.plan();
  }

  /** Plays while the clock runs, from a moment before the run until a moment after it. */
  play(time: number, timelineStart: number, mustSync: boolean): void {
    const { run, path } = this;
    if (time < run.start - (path ? LEAD_SECONDS : 0)) {
      if (this.isStarted) this.pauseMediaItem();
      this.wait(time);
      return;
    }
    if (timelineStart !== this.timelineStart) {
      if (this.isLeaving) {
        // Its end was planned for the place that the play has left.
        this.pauseMediaItem();
        return;
      }
      this.timelineStart = timelineStart;
      this.heardFrom = Math.min(this.heardFrom, time);
      this.plan();
    }
    if (this.isStarted) this.follow(time, mustSync);
    else this.start(time);
  }

  /** Ends the run soon, for a draft that has it no longer. */
  leave(): void {
    const { path, run } = this;
    const end = path ? path.now - this.timelineStart + LEAVING_SECONDS : 0;
    this.run = { ...run, end: Math.min(run.end, end) };
    this.isLeaving = true;
    this.plan();
  }

  get isReading(): boolean {
    return this.media.isReading();
  }

  /** Whether the element is of no more use. */
  isOver(time: number): boolean {
    return time > this.run.end + RAMP_SECONDS || (this.isLeaving && !this.isStarted);
  }

  pauseMediaItem(): void {
    if (this.isStarted) this.media.media.pause();
    this.isStarted = false;
  }

  release(): void {
    this.pauseMediaItem();
    this.path?.disconnect();
    this.pool.givebackMediaObject(this.media.uuid, this.fetchedSegment);
  }

  /** Puts the element where it will start. */
  private wait(time: number): void {
    const { start, segment } = this.run;
    placeElement(this.media.media, segment, time < start ? start - UNHEARD_SECONDS : time);
  }

  private start(time: number): void {
    this.isStarted = true;
    if (time < this.run.start) {
      // One that waits at its start begins at once; another seek would hold it up.
      this.wait(time);
      playElement(this.media.media, this.run.sourceUri);
    } else {
      this.jumpTo(time);
    }
  }

  /** Keeps the sound in time with the timeline. */
  private follow(tickTime: number, mustSync: boolean): void {
    const { path, run } = this;
    const { media } = this.media;
    if (this.media.hasFailed() || (media.ended && !mustSync)) return;
    const time = path ? path.now - this.timelineStart : tickTime;
    const expected = sourceTime(run.segment, time);
    const ahead = (media.currentTime - expected) / run.segment.speed;
    // A seek is silent for so long that less isn't worth one.
    const isLost = mustSync
      ? Math.abs(ahead) > SEEK_SECONDS
      : !isSafari() && isOutOfSync(media, expected);
    const isHeldBack = path !== undefined && canBeHeldBack(ahead);
    if (media.ended || (isLost && !isHeldBack)) {
      this.jumpTo(time);
    } else if (media.paused) {
      playElement(media, run.sourceUri);
    } else if (!media.seeking) {
      const isHeard = time >= run.start && time >= this.heardFrom;
      this.adjust(ahead, isHeard && !mustSync);
    }
  }

  private adjust(ahead: number, isHeard: boolean): void {
    const { path } = this;
    const { media } = this.media;
    const { speed } = this.run.segment;
    // A busy page may read one of the two clocks late. The next look tells.
    const isSure = Math.abs(ahead - this.lastAhead) < AUDIBLE_CHANGE_SECONDS;
    this.lastAhead = ahead;
    if (isHeard && !isSure) return;
    // One that started too late catches up; a seek would break it off.
    const isCatchingUp = media.playbackRate > speed;
    const isBehind = ahead < (isCatchingUp ? 0 : -AUDIBLE_CHANGE_SECONDS);
    setElementSpeed(media, isBehind ? speed * CATCH_UP_RATE : speed);
    const smallestChange = isHeard ? AUDIBLE_CHANGE_SECONDS : SMALLEST_CHANGE_SECONDS;
    if (path && canBeHeldBack(ahead) && Math.abs(ahead - path.heldBack) >= smallestChange)
      path.heldBack = Math.max(0, ahead);
  }

  /** While the clock runs, the element gets the time that a seek takes. */
  private jumpTo(time: number): void {
    const { path, run } = this;
    const { media } = this.media;
    const lead = path?.isRunning ? SEEK_SECONDS : 0;
    logger.i(TAG, `${run.sourceUri} from ${media.currentTime} to timeline ${time}`);
    placeElement(media, run.segment, time + lead);
    playElement(media, run.sourceUri);
    this.heardFrom = time + lead;
    if (path) path.heldBack = lead;
    this.plan();
  }

  private plan(): void {
    const curve = silentFrom(silentUntil(this.curve, this.heardFrom), this.run.end);
    this.path?.plan(curve, this.timelineStart);
  }
}

function canBeHeldBack(seconds: number): boolean {
  return seconds > -SMALLEST_CHANGE_SECONDS && seconds < LONGEST_DELAY_SECONDS;
}
