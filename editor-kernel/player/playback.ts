import { type ActorOptions, createActor } from "xstate";
import type { TrackAudioDecodeServiceImpl } from "../decode/audio/service.ts";
import type { MediaCache } from "../media/media-cache.ts";
import { isVideoDecodeError } from "../media/video-decode-error.ts";
import { InternalEventEmitter } from "../util/emitter.ts";
import { errorToString, logger } from "../util/log.ts";
import { ErrorCode } from "../vocabulary/errors.ts";
import { InternalEvents, type KEventPayloads, KEvents } from "../vocabulary/events.ts";
import { RENDER_CONTINUE_LOST_FRAME_MAX } from "../vocabulary/tolerances.ts";
import { FramePipeline, type FramePipelineParts, largestMiss } from "./frame-pipeline.ts";
import {
  createPlayerMachine,
  type PlayerActor,
  type PlayerEvent,
  type PlayerMachine,
  type PlayerSteps,
} from "./machine.ts";
import { type ClockSource, PlaybackClock } from "./playback-clock.ts";
import type { TellPage } from "./public-events.ts";
import { RenderLoop } from "./render-loop.ts";

const TAG = "[PreviewPlayer]";

/** Milliseconds of a still frame after which the user no longer looks for another one. */
const REST_INTERVAL = 150;

export interface PlaybackOptions {
  /** Seconds; divided by the factor it gives the time between two frames. */
  displayRefreshInterval: number;
  displayRefreshRateFactor: number;
  /** Hears every step of the state machine. */
  inspect?: ActorOptions<PlayerMachine>["inspect"];
}

/** What playing needs of the player's parts. */
interface PlaybackParts extends FramePipelineParts {
  audio: ClockSource;
  pool: Pick<MediaCache, "setDataReadyState" | "isReading">;
  audioDecoder: Pick<TrackAudioDecodeServiceImpl, "forceSyncPts">;
}

/** Plays the draft: the steps of the state machine and the beats that draw. */
export abstract class Playback<Parts extends PlaybackParts = PlaybackParts> extends RenderLoop {
  /** At the end of the draft, play on from 0. */
  protected loop = false;
  /** A seek while playing goes on playing. */
  protected autoPlay = false;
  protected readonly listeners = new InternalEventEmitter<KEventPayloads>();
  protected readonly clock: PlaybackClock;
  protected readonly frames: FramePipeline;
  protected playing = false;
  private readonly actor: PlayerActor;
  private accurateSeek = true;
  /** Playing starts or goes on at a place whose frame hasn't come yet. */
  private isOnTheWay = false;
  /** The page has been told of a wait and not yet of its end. */
  private isBuffering = false;
  /** Decode time-outs since the clock last started running. */
  private renderContinueLostFrameCount = 0;
  private resting: ReturnType<typeof setInterval> | undefined;

  constructor(
    protected readonly parts: Parts,
    private readonly options: PlaybackOptions,
  ) {
    super();
    this.clock = new PlaybackClock(parts.audio);
    this.frames = new FramePipeline(parts, this.tell);
    const { inspect } = options;
    this.actor = createActor(createPlayerMachine(this.steps()), inspect && { inspect });
    this.actor.start();
  }

  /** Draws the still frame of the playback offset anew until it is exact. A playing player draws anyway. */
  forceRefresh(): void {
    this.positionDecoders(this.playing ? this.clock.playingTime : this.clock.offset);
    if (this.playing) return;
    this.startLoop(this.frameInterval * 1000, this.clock.offset);
  }

  override stopLoop(): void {
    clearInterval(this.resting);
    super.stopLoop();
  }

  /** Sends an event if the current state accepts it. */
  protected send(event: PlayerEvent): boolean {
    const snapshot = this.actor.getSnapshot();
    const isAccepted = snapshot.status === "active" && snapshot.can(event);
    if (isAccepted) this.actor.send(event);
    return isAccepted;
  }

  /** The machine's state, for the log. */
  protected get stateName(): string {
    return JSON.stringify(this.actor.getSnapshot().value);
  }

  /** A fault in a listener of the page must not stop the player. */
  protected readonly tell: TellPage = (event, ...payload) => {
    try {
      this.listeners.emit(event, ...payload);
    } catch (error) {
      reportError(error);
    }
  };

  protected stopMachine(): void {
    this.stopLoop();
    this.actor.stop();
  }

  protected async renderFreezeFrame(time: number): Promise<boolean> {
    if (this.playing) {
      logger.d(TAG, "no freeze frame while playing");
      return false;
    }
    const playbackTime = Math.min(time, this.clock.duration);
    const isCurrent = this.beginBeat();
    this.beginRender(playbackTime);
    this.positionDecoders(playbackTime);
    try {
      const frame = await this.renderFrame(playbackTime, isCurrent);
      const isExact = largestMiss(frame) <= this.frameInterval;
      if (!isExact || !isCurrent()) return false;
      clearInterval(this.resting);
      this.resting = setInterval(() => {
        const { events, pool } = this.parts;
        events.emit(InternalEvents.PLAY_REST_INTERNAL_EVENT, { playbackTime });
        if (!pool.isReading) clearInterval(this.resting);
      }, REST_INTERVAL);
      return true;
    } catch (error) {
      if (!isCurrent() || isVideoDecodeError(error, ErrorCode.TIMEOUT_ERROR_CODE)) return false;
      throw error;
    }
  }

  protected async renderContinuous(): Promise<void> {
    if (!this.playing) {
      logger.d(TAG, "no continuous frame while paused");
      return;
    }
    const { playingTime, duration } = this.clock;
    const isLast = playingTime >= duration;
    const playbackTime = isLast ? duration : playingTime;
    const isCurrent = this.beginBeat();
    this.beginRender(playbackTime);
    try {
      await this.renderFrame(playbackTime, isCurrent);
      if (!isCurrent()) return;
      this.isOnTheWay = false;
      if (this.clock.isSuspended) {
        this.renderContinueLostFrameCount = 0;
        this.send({ type: "streamContinuous" });
      }
    } catch (error) {
      if (!isCurrent()) return;
      if (!isVideoDecodeError(error, ErrorCode.TIMEOUT_ERROR_CODE)) throw error;
      this.renderContinueLostFrameCount++;
      if (this.renderContinueLostFrameCount >= RENDER_CONTINUE_LOST_FRAME_MAX)
        this.send({ type: "streamLoading" });
    }
    if (!isLast) return;
    if (this.loop) {
      this.clock.restart();
      this.clock.offset = 0;
      this.parts.events.emit(InternalEvents.PLAY_LOOP_REWIND_INTERNAL_EVENT);
    } else {
      this.send({ type: "endOfStream" });
    }
  }

  protected onRenderError(error: unknown): void {
    this.send({ type: "setLastErrorInfo", error });
  }

  /** Seconds from frame to frame: also how long a frame waits for its pictures, and how exact a still one is. */
  private get frameInterval(): number {
    return this.options.displayRefreshInterval / this.options.displayRefreshRateFactor;
  }

  private renderFrame(time: number, isWanted: () => boolean) {
    return this.frames.render(time, this.frameInterval, isWanted);
  }

  private beginRender(playbackTime: number): void {
    const { timelineStart } = this.clock;
    const moment = { playing: this.playing, playbackTime, timelineStart };
    this.parts.events.emit(InternalEvents.PLAY_TICK_UPDATE_PLAYBACKTIME_EVENT, moment);
  }

  private positionDecoders(time: number): void {
    this.parts.videoDecoder.seek(time);
    this.parts.audioDecoder.forceSyncPts();
  }

  private steps(): PlayerSteps {
    const { clock, frames } = this;
    const { events, pool } = this.parts;
    const player = this;
    return {
      get autoPlay() {
        return player.autoPlay;
      },
      get needsStillFrame() {
        // On a busy machine the pictures of a playing film may come late.
        return player.isOnTheWay || frames.currentMiss > player.frameInterval;
      },
      setAccurateSeek: (isAccurate) => {
        this.accurateSeek = isAccurate;
      },
      setPlaybackOffset: (seconds) => {
        clock.offset = seconds;
      },
      enterPaused: () => {
        this.tell(KEvents.PLAYBACK_PAUSE);
        const target = this.accurateSeek ? `seek to ${clock.offset}` : "";
        logger.i(TAG, `paused at ${frames.currentTime}`, target);
        if (this.accurateSeek) this.forceRefresh();
      },
      stopLoop: () => this.stopLoop(),
      startPlaying: () => {
        pool.setDataReadyState(HTMLMediaElement.HAVE_FUTURE_DATA);
        clock.restart();
        this.playing = true;
        this.isOnTheWay = true;
        const playbackOffset = clock.offset;
        events.emit(InternalEvents.PLAY_START_INERNAL_EVENT, { playbackOffset });
        this.tell(KEvents.PLAYBACK_START);
        this.startLoop(this.frameInterval * 1000);
      },
      stopPlaying: () => {
        if (!this.isOnTheWay) clock.offset = frames.currentTime;
        this.stopLoop();
        pool.setDataReadyState(HTMLMediaElement.HAVE_CURRENT_DATA);
        events.emit(InternalEvents.PLAY_STOP_INERNAL_EVENT);
        this.playing = false;
        void this.stopClock();
      },
      restartClock: () => {
        this.outdateBeats();
        this.isOnTheWay = true;
        clock.restart();
        this.positionDecoders(clock.offset);
      },
      enterBuffering: () => {
        this.isBuffering = true;
        this.tell(KEvents.PLAYBACK_BUFFERING);
        void this.stopClock().then(() => {
          if (!this.isIn("renderBufferingState")) return;
          this.positionDecoders(clock.playingTime);
          logger.i(TAG, "clock suspend");
        });
      },
      enterRendering: () => void this.runClock(),
      finish: () => {
        clock.offset = clock.duration;
      },
    };
  }

  private async stopClock(): Promise<void> {
    try {
      await this.clock.suspend();
    } catch (error) {
      logger.w(TAG, "the clock can't be stopped", errorToString(error));
    }
  }

  private async runClock(): Promise<void> {
    try {
      await this.clock.resume();
      // A clock that was stopped before it ran settles its old start together with the next one.
      if (!this.isBuffering || !this.isIn("renderFrameState")) return;
      this.isBuffering = false;
      this.tell(KEvents.PLAYBACK_CONTINUOUS);
      logger.i(TAG, "clock resume");
    } catch (error) {
      logger.w(TAG, "the clock can't run", errorToString(error));
    }
  }

  /** The clock stops and starts late: the player may have moved on meanwhile. */
  private isIn(state: "renderBufferingState" | "renderFrameState"): boolean {
    return this.actor.getSnapshot().matches({ Playing: state });
  }
}
