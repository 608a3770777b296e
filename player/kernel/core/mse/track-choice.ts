/*
 * Turns a request for another level, sound or subtitle into a call on the transmuxer, and readies
 * the core for the media that follow. Requests enter through the setters, and the events of the
 * switches return through the handlers that listen() subscribes, where the switches are recorded
 * and the buffer is cleaned. For a reload, remember() stores the level and the subtitle, and the
 * next parsed manifest takes them up; forget() drops them for another source. Whether the levels
 * have been offered yet decides if there is a choice worth storing, and if a lacking transmuxer
 * means that playback was stopped.
 */
import type { Logger } from "#logging";
import { type Destroyable, KEvents, MediaBox } from "#player/base";
import type { KernelEvents, LevelSwitchData } from "../../bus/kernel-events.ts";
import type { KernelContext } from "../../context/kernel-context.ts";
import { SubtitleTrackController } from "../../stream/subtitle-tracks.ts";
import { WaitState } from "../wait-state.ts";
import type { CanvasSwitch } from "./canvas-switch.ts";
import type { InitGate } from "./init-gate.ts";
import type { LevelSwitches } from "./level-switches.ts";
import type { MseCore } from "./mse-core.ts";

const TAG = "kernel-base-mse";

/** With less buffered a level is changed at once, not where the buffer ends. */
const SMOOTH_SWITCH_SEC = 3;

interface Parts {
  gate: InitGate;
  switches: LevelSwitches;
  screen: CanvasSwitch;
}

/** Changes the level, the sound and the subtitles, and keeps what was chosen over reloads. */
export class TrackChoice implements Destroyable {
  private readonly context: KernelContext;
  private readonly logger: Logger;
  private subtitles: SubtitleTrackController | undefined;
  /** Chosen again once a reload knows the levels; -1 for automatic choice. */
  private restoredLevel: number | undefined;
  /**
   * Undefined means that nothing is to be restored, so a stored -1 still counts as a choice.
   */
  private restoredSubtitle: number | undefined;
  /** The caller has been told of the levels: from then on they are the viewer's to choose from. */
  private isOffered = false;

  constructor(
    private readonly core: MseCore,
    private readonly parts: Parts,
  ) {
    this.context = core.context;
    this.logger = core.context.logger;
  }

  /**
   * The caller owns the subscriptions and has to end them: destroy() here only ends the subtitles.
   */
  listen(): Destroyable[] {
    const bus = this.context.evt.as("core");
    return [
      bus.on(KEvents.MANIFEST_PARSED, (manifest) => this.onManifestParsed(manifest)),
      bus.on(KEvents.LEVEL_SWITCHING, (data) => this.onLevelSwitching(data)),
      bus.on(KEvents.AUDIO_TRACK_SWITCHING, (data) => this.onAudioSwitching(data)),
      bus.on(KEvents.SUBTITLE_LOADED, (piece) => this.subtitles?.parseVTTs(piece)),
      bus.on(KEvents.SUBTITLE_TRACK_SWITCHED, ({ level }) =>
        this.core.transmuxer?.setSubtitleTrack(level),
      ),
    ];
  }

  /** The same source is loaded again. */
  remember(): void {
    const { lctx } = this.context;
    // Before the first manifest nothing was chosen from its levels, so the start level of the
    // context goes on to count.
    if (!this.isOffered) return;
    // With automatic choice and a start level of 2, -1 is stored; onManifestParsed then takes -1
    // rather than 2, and sets no level.
    this.restoredLevel = lctx.abr ? -1 : lctx.currentIdx;
    // Another reload may be under way, and show none yet.
    this.restoredSubtitle ??= this.subtitles?.selected;
  }

  /** Another source begins. */
  forget(): void {
    // This also makes isStopped false until the next manifest, even while there is no transmuxer.
    this.isOffered = false;
    this.restoredLevel = undefined;
    this.restoredSubtitle = undefined;
  }

  /**
   * The controller itself stays, and offerSubtitles() uses it again.
   */
  reset(): void {
    this.subtitles?.reset();
  }

  destroy(): void {
    this.subtitles?.destroy();
  }

  /**
   * Waiting state, start position and gate are prepared before the transmuxer hears of the level.
   * The buffer is cleaned later, in onLevelSwitching(), when the switch is announced.
   */
  setCurrentLevel(index: number): void {
    const { core, context, logger, parts } = this;
    const { lctx, stat, currentTime } = context;
    logger.i(TAG, "set currentLevel", index);
    // Nothing is there to carry out the switch, so the choice is only noted in the level context.
    if (this.isStopped) {
      lctx.choose(index);
      return;
    }
    // This can't come back here: setNextLevel() calls setCurrentLevel() for an index of 0 or more
    // only.
    if (index < 0) {
      logger.i(TAG, "set currentLevel to auto.");
      this.setNextLevel(-1);
      return;
    }
    this.waitForNewMedia();
    context.streamingMux = true;
    if (context.isSwitchLevelByReload) {
      // A load that has a start of its own may not have got there yet.
      if (!stat.isLive || context.isLiveShiftVesk2) {
        // At 42 seconds with a start of -1, the reload begins at 42; a start of 60 that is still
        // pending stays 60.
        if (stat.startFromSec < 0) stat.startFrom(currentTime);
      } else if (stat.box === MediaBox.flv) {
        // A live stream that is opened anew begins at time 0.
        core.internalSeek(0);
      }
    }
    // Asked once, before the transmuxer gets the level, because the answer is needed on both sides
    // of that call.
    const isOther = lctx.isLevelSwitchWithLoad(index);
    if (isOther) parts.gate.reset();
    core.transmuxer?.setCurrentLevel(index);
    if (isOther) parts.screen.onLevelChange();
  }

  setNextLevel(index: number): void {
    const { core, context, logger, parts } = this;
    const { bufferedSec, lctx } = context;
    logger.i(TAG, "set nextLevel", index);
    if (this.isStopped) {
      lctx.choose(index);
      return;
    }
    // With 2.4 seconds buffered the level changes at once; with 8 it changes where the buffer
    // ends, unless switches go by reload or the stream is shifted in time.
    const isAtOnce = bufferedSec < SMOOTH_SWITCH_SEC || context.isSwitchLevelByReload;
    if (index >= 0 && (isAtOnce || context.isLiveShift)) {
      logger.i(TAG, "set nextLevel buf: ", bufferedSec, index);
      this.setCurrentLevel(index);
      return;
    }
    // A level that is already next leaves the gate as it is, and so does -1.
    if (index >= 0 && index !== lctx.nextIdx) parts.gate.reset();
    core.transmuxer?.setNextLevel(index);
  }

  setAudioTrack(index: number): void {
    const { core, context, logger, parts } = this;
    const { lctx, mse, error } = context;
    logger.i(TAG, "set audioTrack", index);
    // The current track, an index that is not valid and a player in error all end in the failure
    // event, so the caller gets an answer.
    const isPossible = lctx.verifyAudioTrackIdx(index) && index !== lctx.audioIdx && !error;
    if (!isPossible || !core.transmuxer || !mse) {
      logger.i(TAG, "set audioTrack fail.");
      core.emit(KEvents.AUDIO_TRACK_SWITCH_FAILED, undefined);
      return;
    }
    parts.gate.reset();
    core.transmuxer.setAudioTrack(index);
    this.waitForNewMedia();
    // Cleaned here without regard to how the switch is done; onAudioSwitching() cleans only when
    // it isn't smooth.
    this.makeRoom();
  }

  /** -1 for none. */
  setSubtitleTrack(index: number): void {
    // Unlike with the sound, a choice that changes nothing or comes too early is dropped without
    // an event.
    const { subtitles, core } = this;
    if (core.transmuxer && subtitles && index !== subtitles.selected) subtitles.select(index);
  }

  private get isStopped(): boolean {
    return !this.core.transmuxer && this.isOffered;
  }

  /** A change that the viewer has asked for. */
  private waitForNewMedia(): void {
    const { core } = this;
    // A load that hasn't finished keeps its own state, and no seek is asked of it.
    if (core.waitState === WaitState.INIT || core.waitState === WaitState.LOADING) return;
    core.waitState = WaitState.SELECT_BITRATE;
    core.seeksOnCanPlay = true;
  }

  private makeRoom(): void {
    this.context.mse?.clean();
    this.context.streamingMux = true;
  }

  private onLevelSwitching(data: LevelSwitchData): void {
    const { core, context, parts } = this;
    parts.switches.complete(data);
    const { bitrate = 0 } = context.lctx.levels[data.level] ?? {};
    // Written into the event's data before the switches keep them: -1 for automatic choice, 0 for
    // a level that isn't in the list.
    data.bitrate = data.level === -1 ? -1 : bitrate;
    // A smooth switch, or one to the same level, keeps what is buffered.
    if (!data.smooth && data.level !== data.prevLevel) this.makeRoom();
    if (data.fallback) {
      this.logger.i(TAG, "level switch fallback, set seek on canplay");
      core.seeksOnCanPlay = true;
    }
    parts.switches.add(data);
  }

  private onAudioSwitching(data: LevelSwitchData): void {
    const { switches } = this.parts;
    switches.complete(data);
    if (!data.smooth) this.makeRoom();
    switches.audio = data;
  }

  private onManifestParsed(manifest: KernelEvents["manifestParsed"]): void {
    const { context, core, logger, restoredLevel } = this;
    const { lctx, stat } = context;
    // Returning this early leaves the stored choices in place for a later manifest.
    if (!core.transmuxer) return;
    logger.i(TAG, "avSeparated: ", stat.avSeparated);
    context.updateFlvLiveAbrStat();
    this.parts.gate.reset();
    this.isOffered = true;
    // Its value was read above; cleared here, it serves for one manifest only.
    this.restoredLevel = undefined;
    this.offerSubtitles();
    // After a reload the viewer's last choice counts, not the caller's first.
    const level = restoredLevel ?? lctx.startIdx;
    // Covers automatic choice as well as a stored level that the new list no longer has, such as 4
    // of 3 levels.
    if (level < 0 || level >= lctx.levels.length) return;
    logger.i(TAG, "set level:", level, ". reload:", restoredLevel !== undefined);
    core.transmuxer.setCurrentLevel(level);
    if (restoredLevel !== undefined) manifest.preventFollowUp = true;
  }

  private offerSubtitles(): void {
    const { context } = this;
    const { subtitleTracks } = context.lctx;
    if (subtitleTracks.length === 0) return;
    this.subtitles ??= new SubtitleTrackController(context);
    this.subtitles.addTracks(subtitleTracks);
    // The stream that loads them begins when this event is over.
    context.timer.nextTick(() => {
      // Read only when the tick comes, so a forget() in between still takes effect.
      const { restoredSubtitle } = this;
      this.restoredSubtitle = undefined;
      if (restoredSubtitle !== undefined) this.setSubtitleTrack(restoredSubtitle);
    });
  }
}
