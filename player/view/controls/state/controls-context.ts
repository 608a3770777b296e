/*
 * Mirrors the player in a store for the control bar, and carries the bar's actions to the player.
 * The first state is read in one go; after that, player events hand small changes to `follow`,
 * which works out the dependent flags again and writes both together. Actions act on the player,
 * and speed, volume and pause come back as events, while a chosen quality or sound track is also
 * written to the state at once. The functions at the end name and order the entries of the lists.
 */
import { LiveShiftType } from "#player/base";
import type { AudioTrackInfo, LevelInfo, ManifestParsedData } from "#player/kernel";
import { FullscreenType } from "../../base/enums.ts";
import type { PlayerError } from "../../base/events.ts";
import type { Controls } from "../../base/options.ts";
import { IS_MOBILE } from "../../base/platform.ts";
import { Store } from "../../base/store.ts";
import { sourceOf } from "../../engine/sources.ts";
import { listen } from "../../plugin/listen.ts";
import type { WebPlayer } from "../../web-player.ts";
import type { ControlsDeps } from "../base/deps.ts";
import { ControlsText } from "../base/texts.ts";
import { isInPictureInPicture, togglePictureInPicture } from "./picture-in-picture.ts";

const TAG = "controls-context";

/** A quality or a sound track to choose; `val` is -1 for the automatic choice. */
export interface LevelEntry {
  val: number;
  label: string;
  type: string;
}

/**
 * The part of the state that is followed. What can be worked out from it belongs in
 * `chooseControls`, so that the two can't drift apart.
 */
interface PlayerState {
  isLive: boolean;
  levels: LevelEntry[];
  audioLevels: LevelEntry[];
  currentLevel: number;
  currentAudioLevel: number;
  error: PlayerError | undefined;
  playbackRate: number;
  isInPIP: boolean;
  muted: boolean;
  volume: number;
  waiting: boolean;
  paused: boolean;
  isFullscreen: boolean;
  isWindowFullscreen: boolean;
  /** A canvas shows the picture. */
  isCanvasRender: boolean;
  isLoop: boolean;
  firstFrameReady: boolean;
  controls: Controls;
  isLiveShift: boolean;
  liveShiftType: LiveShiftType;
  disablePictureInPicture: boolean;
}

/**
 * The flags take their type from `chooseControls`, so one that is added there needs no declaration
 * here.
 */
type ControlsState = PlayerState & ReturnType<typeof chooseControls>;

/** The player's state as the control bar sees it, for one source, and what can be done to it. */
export class ControlsContext extends Store<ControlsState> {
  readonly showFullScreen: boolean;
  readonly showWindowFullScreen: boolean;
  readonly showProgressTime: boolean;
  readonly showContextMenu: boolean;
  readonly showLevel: boolean;

  /** Ends the listening. */
  readonly destroy: () => void;

  constructor(readonly deps: ControlsDeps) {
    const { player, options } = deps;
    const state = readPlayer(deps);
    super({ ...state, ...chooseControls(state, deps) });
    this.showFullScreen = player.isFullscreenAvailable();
    // `!== false` shows a part unless the options refuse it; `=== true`, as for the progress time,
    // shows it only when asked for. These fields are read once and don't follow later changes.
    this.showWindowFullScreen = options.showWindowFullScreen !== false;
    this.showProgressTime = options.showProgressTime === true;
    this.showContextMenu = options.showContextMenu !== false;
    this.showLevel = options.showLevel !== false;

    const readPaused = () => this.follow({ paused: player.paused });
    const readVolume = () => this.follow(volumeOf(player));
    this.destroy = listen(player, {
      "attribute:change:src": () =>
        this.follow({ waiting: false, firstFrameReady: false, isLive: false }),
      // Emptying the media can reset several things at once, so they are read again from the
      // player, and the error of the former load goes.
      emptied: () => {
        const { paused, playbackRate, isLiveShift } = player;
        this.follow({ error: undefined, paused, playbackRate, isLiveShift });
      },
      // `waiting` has several ways to end, as no single event is sure to come: `seeked`,
      // `playing`, `canplay`, an error, a new source, or time that moves on with data ahead.
      waiting: () => this.follow({ waiting: true }),
      seeking: () => this.follow({ waiting: true }),
      seeked: () => this.follow({ waiting: false }),
      playing: () => {
        readVolume();
        this.follow({ paused: player.paused, waiting: false, firstFrameReady: true });
      },
      // A film that has yet to load is paused by the next click, so its button says so.
      play: readPaused,
      pause: readPaused,
      // A film that was paused while it loaded tells nothing else.
      canplay: () => this.follow({ paused: player.paused, waiting: false, firstFrameReady: true }),
      ended: readPaused,
      volumechange: readVolume,
      manifestparsed: (manifest) => this.onManifestParsed(manifest),
      report: (report) => {
        if (report.type === "mediaInfo") this.follow({ isLive: report.value.isLive === true });
      },
      // An error also ends the waiting, so the bar is not left with both.
      error: (error) => this.follow({ error, waiting: false }),
      loadeddata: () => this.follow({ error: undefined, isCanvasRender: Boolean(player.canvas) }),
      timeupdate: () => {
        // Above HAVE_CURRENT_DATA, which is 2, there is data beyond the present frame. At 2 or
        // less the film may still be stuck, so `waiting` stays. No video counts as 0.
        if ((player.video?.readyState ?? 0) > HTMLMediaElement.HAVE_CURRENT_DATA)
          this.follow({ waiting: false });
      },
      durationchange: () => {
        // NaN, before anything is loaded, and Infinity, of an endless stream, both fail this. With
        // live shift a finite duration proves nothing, so `isLive` is then left alone.
        const hasEnd = Number.isFinite(player.duration) && player.duration > 0;
        if (hasEnd && this.state.liveShiftType === LiveShiftType.NONE)
          this.follow({ isLive: false });
      },
      ratechange: () => this.follow({ playbackRate: player.playbackRate }),
      enterpictureinpicture: () => this.follow({ isInPIP: true }),
      leavepictureinpicture: () => this.follow({ isInPIP: false }),
      fullscreenchange: ({ type, isFull }) => {
        // Window fullscreen changes only its own flag. Leaving any other kind clears both, while
        // entering it leaves the window flag as it was.
        if (type === FullscreenType.WINDOW) this.follow({ isWindowFullscreen: isFull });
        else if (isFull) this.follow({ isFullscreen: true });
        else this.follow({ isFullscreen: false, isWindowFullscreen: false });
      },
      videorendererchange: () => this.follow({ isCanvasRender: Boolean(player.canvas) }),
      liveshiftchange: () => this.follow({ isLiveShift: player.isLiveShift }),
      liveshifttypechange: () => this.follow({ liveShiftType: player.liveShiftType }),
      "attribute:change:loop": () => this.follow({ isLoop: player.loop }),
      "attribute:change:controls": () => this.follow({ controls: player.controls }),
      "attribute:change:currentlevel": () => this.follow({ currentLevel: player.currentLevel }),
      "attribute:change:nextlevel": () => this.follow({ currentLevel: player.currentLevel }),
      "attribute:change:audiotrack": () => this.follow({ currentAudioLevel: player.audioTrack }),
      "attribute:change:disablepictureinpicture": () =>
        this.follow({ disablePictureInPicture: player.disablePictureInPicture }),
    });
  }

  /**
   * The one way for player state into the store. The flags are worked out from the old state with
   * the change laid over it, and go out in the same update, so a subscriber never sees a new state
   * with old flags. What `chooseControls` asks the player or the options directly is read again
   * only when a change gets this far.
   */
  private follow(change: Partial<PlayerState>): void {
    if (!this.isNews(change)) return;
    this.update({ ...change, ...chooseControls({ ...this.state, ...change }, this.deps) });
  }

  // What the controls do

  readonly changeLevel = (index: number): void => {
    this.log("change level", index);
    if (this.isLevelInUse(index)) return;
    // The player gets the level first, then the state takes it over, so the list ticks the choice
    // without waiting for an event. An index of -1 stands for the automatic choice in both.
    this.deps.player.currentLevel = index;
    this.follow({ currentLevel: index });
  };

  readonly changeAudioLevel = (index: number): void => {
    this.log("change audio level", index);
    this.deps.player.audioTrack = index;
    this.follow({ currentAudioLevel: index });
  };

  readonly changePlaybackRate = (rate: number): void => {
    this.log("change playback rate level", rate);
    // The state is not touched: `ratechange` brings the new rate.
    this.deps.player.playbackRate = rate;
  };

  readonly changeVolume = (volume: number): void => {
    // Choosing a volume also ends the muting, or the new volume would not be heard. The state
    // follows with `volumechange`.
    this.deps.player.muted = false;
    this.deps.player.volume = volume;
  };

  readonly changePIP = (): void => {
    this.log("change pip");
    togglePictureInPicture(this.deps.player);
  };

  readonly toggleMuted = (): void => {
    // Asks the player and not the state, where `muted` is also true at volume 0.
    const muted = !this.deps.player.muted;
    this.log("toggle muted", muted);
    this.deps.player.muted = muted;
  };

  readonly togglePlay = (): void => {
    const { player } = this.deps;
    this.log("toggle play", player.paused);
    if (player.paused) player.play();
    else player.pause();
  };

  readonly toggleFullscreen = (): void => {
    this.log("toggle fullscreen");
    this.toggleFull(FullscreenType.SYSTEM);
  };

  readonly toggleWindowFullscreen = (): void => {
    this.log("toggle windows fullscreen");
    this.toggleFull(FullscreenType.WINDOW);
  };

  readonly jumpToLive = (): void => {
    this.log("jump to live");
    this.deps.player.jumpToLive();
  };

  readonly refresh = (): void => {
    this.log("refresh");
    this.deps.player.refresh();
  };

  /** Chosen again it would count as a failed change; only after an error it loads the film anew. */
  private isLevelInUse(index: number): boolean {
    // With automatic choice on, only -1 is in use, so a fixed level can be picked even while it is
    // the one playing. Otherwise the index must be both the current and the next level: during a
    // switch from 2 to 3 neither counts, and choosing 2 goes back.
    const { kernel, currentLevel, nextLevel } = this.deps.player;
    if (this.state.error) return false;
    if (kernel?.autoLevelEnabled) return index === -1;
    return index === currentLevel && index === nextLevel;
  }

  private toggleFull(type: FullscreenType): void {
    const { player } = this.deps;
    // Asks about this one type, so a player in window fullscreen can still be sent to system
    // fullscreen.
    if (player.isFullscreen(type)) player.exitFullscreen();
    else player.requestFullscreen(type);
  }

  private onManifestParsed(manifest: ManifestParsedData): void {
    this.log("manifest parsed");
    const { audioTracks, audioTrack = 0, isLive = false } = manifest;
    // Sets the entries and the current level together. With an automatic entry that level is -1,
    // whatever the manifest gave.
    this.follow(listLevels(manifest, this.deps.text(ControlsText.AUTO)));
    if (!audioTracks) return;
    const audioLevels = audioTracks.map(toAudioEntry);
    // An entry's `val` is the index of its track, so a manifest that names no current track ticks
    // the first, 0.
    this.follow({ audioLevels, currentAudioLevel: audioTrack, isLive });
  }

  private log(...values: unknown[]): void {
    this.deps.player.logger.i(TAG, ...values);
  }
}

/**
 * Levels, tracks and `isLive` start out empty or false until events fill them in. `isCanvasRender`
 * starts as true, which holds the picture-in-picture button back until `loadeddata` tells how the
 * film is drawn.
 */
function readPlayer({ player }: ControlsDeps): PlayerState {
  return {
    isLive: false,
    levels: [],
    audioLevels: [],
    currentLevel: -1,
    currentAudioLevel: -1,
    error: undefined,
    waiting: false,
    firstFrameReady: false,
    isCanvasRender: true,
    isInPIP: isInPictureInPicture(player),
    playbackRate: player.playbackRate,
    ...volumeOf(player),
    paused: player.paused,
    isFullscreen: player.isFullscreen(FullscreenType.SYSTEM),
    isWindowFullscreen: player.isFullscreen(FullscreenType.WINDOW),
    isLoop: player.loop,
    controls: player.controls,
    isLiveShift: player.isLiveShift,
    liveShiftType: player.liveShiftType,
    disablePictureInPicture: player.disablePictureInPicture,
  };
}

/** As it is heard. */
function volumeOf({ muted, volume }: WebPlayer) {
  // Muted at 0.6 gives volume 0 and muted; unmuted at 0 gives the same. The player keeps its 0.6,
  // so unmuting shows it again.
  return { muted: muted || volume === 0, volume: muted ? 0 : volume };
}

/** What follows from the player's state, the options and the device. */
function chooseControls(state: PlayerState, { player, options }: ControlsDeps) {
  const { isLive, liveShiftType } = state;
  const liveShiftEnabled = liveShiftType !== LiveShiftType.NONE && isLive && !IS_MOBILE;
  const wishes = [player.showProgress, options.showProgress];
  const hasNoWish = wishes.every((wish) => wish === undefined);
  // With neither wish set the progress shows. Once one is set, a single true is enough, even
  // against a false; false alone hides it.
  const isProgressWished = hasNoWish || wishes.includes(true);
  // Phones get the speed in the overflow menu only, so this flag leaves the device out and
  // `showPlaybackRate` adds it.
  const showPlaybackRateOverflow = !isLive && options.showPlaybackRate !== false;
  return {
    liveShiftEnabled,
    /** There is nothing to control. */
    disabled: !sourceOf(player) || state.error !== undefined,
    showLoop: !isLive,
    showRefresh: isLive,
    showPictureInPicture:
      !IS_MOBILE &&
      player.isPictureInPictureAvailable() &&
      !state.disablePictureInPicture &&
      !state.isCanvasRender &&
      state.firstFrameReady,
    showPlaybackRate: showPlaybackRateOverflow && !IS_MOBILE,
    showPlaybackRateOverflow,
    showProgress: (!isLive || liveShiftEnabled) && isProgressWished,
    showTime: player.showTime !== false && options.showTime,
    showNext: player.showNext === true || options.showNext === true,
    showPrev: player.showPrev === true || options.showPrev === true,
  };
}

/** The best first, and before it the automatic choice where there is one. */
export function listLevels(
  { levels, currentLevel, auto }: ManifestParsedData,
  autoLabel: string,
): { levels: LevelEntry[]; currentLevel: number } {
  // Numbered before it is reversed, so `val` stays the index in the manifest: of three levels the
  // first entry has 2. `map` made a new array, so the manifest keeps its order.
  const entries = levels.map(toLevelEntry).reverse();
  // Between fewer than two qualities there is nothing to choose automatically.
  if (auto !== true || entries.length < 2) return { levels: entries, currentLevel };
  return { levels: [{ val: -1, label: autoLabel, type: "" }, ...entries], currentLevel: -1 };
}

function toLevelEntry(level: LevelInfo, val: number): LevelEntry {
  const { qualityLabel, qualityType, width, height } = level;
  // The shorter side names the size, so 1920 by 1080 and 1080 by 1920 are both 1080P. If a side is
  // missing or 0, the index stands in.
  const size = width && height ? `${Math.min(width, height)}P` : `${val}`;
  return { val, label: qualityLabel || qualityType || size, type: qualityType };
}

function toAudioEntry({ qualityLabel, qualityType, lang }: AudioTrackInfo, val: number) {
  // `||` passes over empty strings as well, so the label falls through to type, language and at
  // last the index.
  return { val, label: qualityLabel || qualityType || lang || `${val}`, type: qualityType };
}
