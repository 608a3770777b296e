import type { Logger } from "#logging";
import { EngineConstants, KEvents, UserAgentInfo } from "#player/base";
import { askToPlay } from "../../context/ask-to-play.ts";
import { isHlsBox } from "../../source/box.ts";
import { WaitState } from "../wait-state.ts";
import type { InitGate } from "./init-gate.ts";
import type { LevelSwitches } from "./level-switches.ts";
import type { MseCore } from "./mse-core.ts";

const TAG = "kernel-base-mse";

/** Moves the playhead by so little that the same picture stays. */
const NUDGE_SEC = 0.001;
/** Streams that begin this early begin at 0 for the viewer. */
const LATE_START_SEC = 1;
const FIRST_SOUND_EDGE = 88;
/** Pictures that refer to later ones put off the first of a fragment by up to so much. */
const PICTURE_DELAY_SEC = 0.2;
/** Where elements have no picture they take one that begins soon after; how soon depends on the film. */
const SOON_SEC = 1;
/** Browsers round the time that they are given. */
const SAME_PLACE_SEC = 0.01;

/** What a new position means for loading: nothing, media from elsewhere, or a way back. */
export class Seeking {
  /** Where the kernel sends the playhead: the loader is there already. */
  private target: number | undefined;
  /** The last place that the element has told of. */
  private toldSec: number | undefined;
  /** Where playback was last, for sources that can't be entered elsewhere. */
  private rollbackSec = 0;
  private readonly logger: Logger;

  constructor(
    private readonly core: MseCore,
    private readonly gate: InitGate,
    private readonly switches: LevelSwitches,
  ) {
    this.logger = core.context.logger;
  }

  /** The loader is there already. */
  moveTo(sec = this.rollbackSec): void {
    const { currentTime, video } = this.core.context;
    const isWithoutMedia = video.readyState === video.HAVE_NOTHING;
    const isThere = sec === currentTime;
    // Where nobody knows the length yet, the element may fall back to the first media that come.
    if (isThere && (!isWithoutMedia || sec === 0)) return;
    // The element goes where the viewer has sent it as soon as there are media.
    if (isWithoutMedia && currentTime > 0 && !isThere && !this.isTarget(currentTime)) return;
    this.target = sec;
    this.core.internalSeek(sec);
  }

  onSeeking(isInternal: boolean): void {
    const { core, logger } = this;
    const { context, canvas, transmuxer } = core;
    const { config, mse, stat, video } = context;
    const id = stat.seekingId++;
    const sec = video.currentTime;
    logger.i(TAG, `seek[${id}]: to `, sec, " internal:", isInternal);
    this.toldSec = sec;
    this.switches.onSeeking();
    const isPastEnd = sec >= video.duration;
    if (config.forceRenderOnSeekEnd && !canvas?.isCanvasRenderer && isPastEnd) {
      logger.i(TAG, "force render on seek end", sec, video.duration);
      video.currentTime = video.duration - NUDGE_SEC;
      if (video.paused) askToPlay(video, logger, TAG, "resume, call play() fail.");
      return;
    }
    if (!core.mediaInfo || (isPastEnd && mse?.ended())) return;
    context.streamingMux = true;
    // A live element goes no further than its buffer reaches: it is sent on when there are media.
    if (isInternal && this.isShortOfTarget(sec)) return;
    const isOwn = this.isTarget(sec);
    this.target = undefined;
    if (isOwn) return;
    core.emit(KEvents.SEEKING, { internal: isInternal });
    if (context.isLiveShift && !this.moveInShift(sec, isInternal)) return;
    if (canvas?.isCanvasRenderer) {
      if (isInternal) return;
      // The pictures of that time would wait for ever: both are loaded anew.
      if (this.hasLostSound(sec)) canvas.seekWithLoad();
      canvas.seek(sec, id);
      return;
    }
    if (context.isTimeinBuffered(sec) && !mse?.isLeaving(sec)) {
      if (isInternal) return;
      if (playsOldBuffers) {
        core.seeksOnCanPlay = true;
        this.seekAndLoad(id);
      } else if (isHlsBox(stat.box)) transmuxer?.seek(sec, false, true);
      return;
    }
    const { bufferedSt } = context;
    if (sec === 0 && bufferedSt >= 0 && bufferedSt < LATE_START_SEC) {
      if (!isInternal) core.internalSeek(bufferedSt);
      return;
    }
    this.seekAndLoad(id);
  }

  /** Browsers drop what was heard long ago, while the decoder still holds its pictures. */
  private hasLostSound(sec: number): boolean {
    const { context } = this.core;
    const { mse, stat } = context;
    if (!mse || (stat.isLive && !context.isLiveShift)) return false;
    if (context.isTimeinBuffered(sec)) return mse.isLeaving(sec);
    const next = context.nextBuffer(sec);
    return next !== undefined && next.start - sec > PICTURE_DELAY_SEC && !mse.isLeaving(next.start);
  }

  /** Answers false for the viewer who asks for more than there is, and is sent back to its end. */
  private moveInShift(sec: number, isInternal: boolean): boolean {
    const { core, logger } = this;
    const { config, video } = core.context;
    const last = video.duration - config.liveShiftDelaySec;
    if (!isInternal && sec > last) {
      logger.i(TAG, "liveshift vesk2 seek out of range");
      core.internalSeek(last);
      return false;
    }
    core.context.updateLiveShiftStatuByTime(sec);
    return true;
  }

  seekAndLoad(id: number): void {
    const { core, logger, rollbackSec } = this;
    const { context, canvas, transmuxer } = core;
    const { config, mse, stat, currentTime } = context;
    logger.i(TAG, `seek[${id}]: seek with load`);
    if ((stat.isLive && !context.isLiveShift) || !transmuxer || !mse) return;
    if (this.isLevelOpening) {
      stat.startFrom(currentTime);
      this.switches.onSeek(currentTime);
      return;
    }
    // A decoder that asks for pictures has none left: it gets them anew, if need be from the start.
    const isRefused = !canvas?.isCanvasRenderer && !context.isMediaSeekable();
    if (isRefused && currentTime >= EngineConstants.SEEK_TOLERANCE_SEC) {
      logger.i(
        TAG,
        `seek[${id}]: seek disabled, rollback: `,
        rollbackSec,
        " seekTime: ",
        currentTime,
      );
      if (currentTime !== rollbackSec) core.internalSeek(rollbackSec);
      return;
    }
    canvas?.seekWithLoad();
    core.emit(KEvents.SEEK_WITH_LOAD, undefined);
    core.waitState = WaitState.SEEK;
    this.switches.onSeek(currentTime);
    this.gate.restart();
    // The element may have taken a later picture, which it doesn't give up by itself.
    const next = context.nextBuffer(currentTime);
    if (next && next.start - currentTime < SOON_SEC) core.seeksOnCanPlay = true;
    mse.clean();
    mse.setAppendEnabled(false);
    if (canvas?.isCanvasRenderer) core.seeksOnCanPlay = false;
    transmuxer.seek(currentTime, UserAgentInfo.msie === true || config.alwaysSeekKeyframe);
  }

  /** The file of another level has been asked for, and not described yet: it begins where it shall. */
  private get isLevelOpening(): boolean {
    const { multipart, startFromSec } = this.core.context.stat;
    return !multipart && startFromSec >= 0 && this.switches.hasPending;
  }

  /** Sets the playhead once more, now that its media are there. */
  settle(): void {
    const { core, logger } = this;
    const { mse, currentTime } = core.context;
    const sec = currentTime + NUDGE_SEC;
    if (!core.seeksOnCanPlay || !mse || mse.hasCleanUpTask()) return;
    if (!core.context.isTimeinBuffered(sec)) return;
    logger.i(TAG, "seek on canplay ", currentTime, NUDGE_SEC);
    core.seeksOnCanPlay = false;
    core.internalSeek(sec);
  }

  /** Sends the playhead on to where it couldn't go before there were media. */
  arrive(): void {
    const { core, logger, target } = this;
    const { context } = core;
    const { currentTime, mse } = context;
    if (target === undefined || !this.isShortOfTarget(currentTime)) return;
    const range = context.currentBuffer(target) ?? context.nextBuffer(target);
    const isThere = range !== undefined && range.start - target <= PICTURE_DELAY_SEC;
    if (!isThere || !mse || mse.hasCleanUpTask()) return;
    logger.i(TAG, "go on to", target, "from", currentTime);
    this.target = undefined;
    core.internalSeek(Math.max(target, range.start + NUDGE_SEC));
  }

  /** Elements wait for pictures that lie before the first one of a fragment: nothing will come there. */
  closeGap(): void {
    const { core, logger } = this;
    const { bufferedSt, currentTime, mse, video } = core.context;
    const gap = bufferedSt - currentTime;
    const isWaiting = video.seeking || core.seeksOnCanPlay;
    if (core.canvas || !isWaiting || !mse || mse.hasCleanUpTask()) return;
    // Of a newer seek we haven't heard, so what lies there wasn't asked for.
    if (currentTime !== this.toldSec) return;
    if (gap <= 0 || gap > PICTURE_DELAY_SEC) return;
    logger.i(TAG, "begin at the first picture", currentTime, bufferedSt);
    core.seeksOnCanPlay = false;
    core.internalSeek(bufferedSt + NUDGE_SEC);
  }

  onTimeUpdate(): void {
    const { video } = this.core.context;
    if (!video.seeking) this.rollbackSec = video.currentTime;
  }

  /** At the end, and for a new stream, nothing of what was before matters. */
  reset(): void {
    this.rollbackSec = 0;
    this.target = undefined;
  }

  private isShortOfTarget(sec: number): boolean {
    return this.target !== undefined && this.target - sec > PICTURE_DELAY_SEC;
  }

  private isTarget(sec: number): boolean {
    return this.target !== undefined && Math.abs(sec - this.target) < SAME_PLACE_SEC;
  }
}

/** They lose the sound after a seek inside the buffer. */
const playsOldBuffers =
  UserAgentInfo.msie === true ||
  (UserAgentInfo.msedge === true && UserAgentInfo.version.major < FIRST_SOUND_EDGE);
