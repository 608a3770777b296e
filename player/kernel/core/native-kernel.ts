/*
 * Plays a source by giving the media element the address of a level; the code around that follows
 * the element's events and translates them for the rest of the player. load() picks the level and
 * passes on to startLoading(), which clears what the last attempt left and ends in playLevel(),
 * where the address is set; retries enter at startLoading(), level changes at playLevel(). A start
 * position waits in the shared state until the element has data, or on Android until its time
 * first moves, and is then used up. Listeners may destroy the kernel during an event, so several
 * steps check for that before they go on.
 */
import {
  CoreType,
  Decoder,
  ErrorDetails,
  ErrorTypes,
  KEvents,
  LoadType,
  raiseError,
  UserAgentInfo,
  VideoErrorDetails,
} from "#player/base";
import { SingleAbr } from "../abr/single-abr.ts";
import type { LevelSwitchData } from "../bus/kernel-events.ts";
import type { MediaInfo } from "../bus/media-info.ts";
import type { KernelContext } from "../context/kernel-context.ts";
import { FallbackType } from "../fallback/fallback-type.ts";
import { createFallback } from "../fallback/rules.ts";
import { isHlsBox } from "../source/box.ts";
import { codecTypeFromString, splitV2Codecs } from "../source/codecs.ts";
import { HttpStatusProbe } from "./http-status-probe.ts";
import { keepPlaybackRate, keepPosition } from "./keep-playback.ts";
import { KernelBase } from "./kernel-base.ts";
import { PictureProbe } from "./picture-probe.ts";
import { WaitState } from "./wait-state.ts";

const TAG = "kernel-native";

/** Of a media element's error. */
const NETWORK = 2;
/**
 * Browsers also report this code when an address answers with an HTTP error, which is why
 * onError() asks for the status here too.
 */
const NOT_SUPPORTED = 4;

/** The media element fetches and decodes the address by itself. */
export class NativeKernel extends KernelBase {
  readonly type = CoreType.native;
  private readonly abr: SingleAbr;
  private readonly probe: HttpStatusProbe;
  private readonly pictureProbe: PictureProbe;
  /** Android takes a start position only once it plays. */
  private seeksOnTimeUpdate = false;
  /**
   * Kept for onCanPlay(), since the level context already names the new level by then.
   */
  private prevLevel = 0;

  constructor(context: KernelContext) {
    super(context);
    this.probe = new HttpStatusProbe(context.logger, context.timer);
    this.pictureProbe = new PictureProbe(context.logger);
    this.abr = new SingleAbr(context);
    // The two probes are not handed over like this, so destroy() has to stop them itself.
    this.owned.push(this.abr);
  }

  load(type: LoadType = LoadType.normal): void {
    const { context, logger } = this;
    const { lctx, stat } = context;
    logger.i(TAG, "load", stat.startFromSec);
    this.registerBackup();
    if (lctx.levels.length === 0) {
      const reason = "manifest parse error. core: native";
      raiseError(this, ErrorTypes.OTHER_ERROR, ErrorDetails.MANIFEST_PARSING_ERROR, reason);
      return;
    }
    // Runs even if its answer isn't used, which is the case while automatic choice isn't
    // available.
    const automatic = this.abr.init();
    const index = context.isAbrAvailable ? automatic : this.startingLevel;
    logger.i(TAG, "level: ", index, lctx.levels[index]?.qualityType);
    // Set before the event, so that its listeners and playLevel() find the level that was picked.
    lctx.currentIdx = index;
    lctx.nextIdx = index;
    this.emit(KEvents.MANIFEST_PARSED, { levels: [], currentLevel: 0 });
    // Whoever heard of it may have given the source up.
    if (!this.isDestroyed) this.startLoading(type);
  }

  refresh(): void {
    // A new address sets the element back to its beginning and to its default rate, so both are
    // noted before the load.
    keepPosition(this.context);
    keepPlaybackRate(this.context, () => this.startLoading(LoadType.retry));
    this.askToPlay("refresh. call play() fail.");
  }

  /** What the element loads is its own affair. */
  stopLoad(): void {
    this.emit(KEvents.STOP_LOAD, undefined);
    this.stopHeartbeat();
  }

  liveEnd(): void {}

  onAbrLevelsUpdated(): void {
    this.abr.onAbrLevelsUpdated();
  }

  /**
   * An index in the list switches to that level, -1 turns automatic choice on, and the rest is
   * reported as failed. Picking the level that already plays counts as a switch while the choice
   * is automatic, because it ends that.
   */
  override setCurrentLevel(index: number): void {
    const { context, logger, video } = this;
    const { lctx, stat } = context;
    logger.i(TAG, "set currentLevel: ", index, video.currentTime, this.waitState);
    const prevLevel = lctx.currentIdx;
    this.prevLevel = prevLevel;
    // Smooth means that no new address is set here: the level needs no load of its own, or loading
    // hasn't begun.
    const smooth = !lctx.isLevelSwitchWithLoad(index) || this.waitState === WaitState.INIT;
    const level = lctx.levels[index];
    // Taken before the address changes, after which the element's time starts anew.
    const time = context.currentTime;
    if (level && (index !== prevLevel || lctx.abr)) {
      lctx.currentIdx = index;
      lctx.nextIdx = index;
      lctx.abr = false;
      this.waitState = WaitState.SELECT_BITRATE;
      if (!smooth) keepPosition(this.context);
      const id = ++this.switchCount;
      const { bitrate } = level;
      const data = { id, time, bitrate, level: index, smooth, auto: false, prevLevel };
      this.emit(KEvents.LEVEL_SWITCHING, data);
      if (!smooth && !this.isDestroyed) {
        // Has to be read before the new address is set, because that pauses an element that was
        // playing.
        const isPlaying = !video.paused;
        keepPlaybackRate(context, () => this.playLevel());
        if (isPlaying) this.askToPlay("set currentLevel, call play() fail.");
      }
      // Says that the switch was carried out, not that the new level shows; onCanPlay() reports
      // that with the same id. Listeners get a copy, apart from the data of the first event.
      this.emit(KEvents.LEVEL_SWITCHED, { ...data });
    } else if (index === -1 && context.isAbrAvailable) {
      // The address stays, so the state and the switch counter are left alone too.
      lctx.abr = true;
      const data: LevelSwitchData = { id: 0, level: -1, time, smooth: true, auto: true, prevLevel };
      this.emit(KEvents.LEVEL_SWITCHING, data);
      this.emit(KEvents.LEVEL_SWITCHED, { ...data });
    } else {
      // Reached with index 7 of 3 levels, for example, or with the current level while the choice
      // is already manual.
      const reason = `set currentLevel. failed. ${prevLevel} to ${index}. core: ${stat.coreType}`;
      this.emit(KEvents.LEVEL_SWITCH_FAILED, { reason });
    }
  }

  override destroy(): void {
    this.logger.i(TAG, "destroy");
    // Stopped first, so that no late answer raises an error for a kernel that is gone.
    this.probe.stop();
    this.pictureProbe.stop();
    super.destroy();
    // An empty address would be an error of the element.
    this.video.removeAttribute("src");
    // Without an address this makes the element let go of the media it holds.
    this.video.load();
  }

  protected override startLoading(type: LoadType): void {
    const { context, logger } = this;
    logger.i(TAG, "_load type: ", type);
    // It asks why the address before has failed.
    this.probe.stop();
    this.pictureProbe.stop();
    // Until onLoadedData() makes a new one, onDurationChange() has nothing to report on.
    this.mediaInfo = undefined;
    context.error = undefined;
    // Raised before the state turns to loading and before an address is set.
    if (context.isLiveShift) {
      const reason = `unsupported. core: ${this.type} liveShift: ${context.stat.liveShiftType}`;
      raiseError(this, ErrorTypes.OTHER_ERROR, ErrorDetails.UNSUPPORTED, reason);
      return;
    }
    this.waitState = WaitState.LOADING;
    super.startLoading(type);
    this.emit(KEvents.LOAD, { type });
    // A listener of the load event may have ended the kernel; setting an address now would start
    // the element again.
    if (this.isDestroyed) return;
    this.playLevel();
    this.startHeartbeat();
  }

  protected override onPlay(): void {
    // Play on an element without an address starts the whole load. After an error it doesn't, so
    // the error stands until something else loads anew.
    if (!this.context.error && !this.video.getAttribute("src")) this.load();
    super.onPlay();
  }

  protected override onSeeking(): void {
    const { context, video, logger } = this;
    logger.i(TAG, "seeking", video.currentTime);
    // The flag covers one event: the next seek counts as the viewer's again.
    if (this.isInternalSeek) {
      this.isInternalSeek = false;
      return;
    }
    // The viewer has moved on from where playback was to begin.
    context.stat.forgetStart();
    this.emit(KEvents.SEEKING, undefined);
    if (!context.isTimeinBuffered(video.currentTime)) this.emit(KEvents.SEEK_WITH_LOAD, undefined);
  }

  protected override onWaiting(): void {
    super.onWaiting();
    this.tellWaiting();
  }

  protected override onCanPlay(): void {
    const { lctx, currentTime: time } = this.context;
    const level = lctx.current;
    // Has to be looked at before the state is reset below, so a switch is reported by its first
    // "canplay" only.
    if (level && this.waitState === WaitState.SELECT_BITRATE)
      this.emit(KEvents.LEVEL_SWITCH_PLAYING, {
        time,
        smooth: false,
        auto: false,
        id: this.switchCount,
        bitrate: level.bitrate,
        level: lctx.currentIdx,
        prevLevel: this.prevLevel,
      });
    this.waitState = WaitState.NONE;
    super.onCanPlay();
  }

  protected override onTimeUpdate(): void {
    super.onTimeUpdate();
    if (!this.seeksOnTimeUpdate) return;
    // Cleared before the seek, so that later time updates don't send playback back to the start.
    this.seeksOnTimeUpdate = false;
    this.logger.i(TAG, "timeupdate start from: ", this.context.stat.startFromSec);
    this.seekToStart();
  }

  protected override onDurationChange(): void {
    const { mediaInfo, video } = this;
    const { stat } = this.context;
    const { duration } = video;
    if (
      mediaInfo &&
      duration > 0 &&
      (UserAgentInfo.android || stat.isLive === undefined || mediaInfo.width === 0)
    ) {
      // A duration of 3600 makes it a film, Infinity a live stream. While the duration is unknown
      // it is NaN, which fails the test for more than 0 above.
      stat.isLive = !Number.isFinite(duration);
      mediaInfo.isLive = stat.isLive;
      this.readPictureSize();
      this.emit(KEvents.MEDIA_INFO, mediaInfo);
    }
    // onLoadedData() leaves this check out for such web views; here the size can be relied on to
    // tell something.
    if (this.isPictureLate && duration > 0) this.reportMissingPicture();
    super.onDurationChange();
  }

  /** Those who wait for the first picture go by "canplay" here. */
  protected override onLoadedData(): void {
    const { context, logger, video } = this;
    const { stat, lctx } = context;
    logger.i(TAG, "video loadeddata. duration: ", video.duration, stat.box);
    // If the error was raised, playback here is given up, and no media info is sent.
    if (!this.isPictureLate && this.reportMissingPicture()) return;
    if (stat.isLive === undefined && video.duration > 0)
      stat.isLive = !Number.isFinite(video.duration);
    const info: MediaInfo = { videoDecoder: Decoder.buildin };
    this.mediaInfo = info;
    this.readPictureSize();
    const codecs = splitV2Codecs(lctx.current?.codec ?? "");
    if (codecs.audio) info.audioCodec = codecs.audio;
    if (codecs.video) {
      info.videoCodec = codecs.video;
      stat.codecType = codecTypeFromString(codecs.video);
    }
    info.videoCodecType = stat.codecType;
    // The flag is picked up by the next onTimeUpdate(), which then seeks.
    if (UserAgentInfo.android) this.seeksOnTimeUpdate = true;
    else this.seekToStart();
    this.emit(KEvents.MEDIA_INFO, info);
    if (!this.isPictureLate && !this.isDestroyed) this.findPictures();
  }

  private findPictures(): void {
    const { context, video } = this;
    const { stat } = context;
    // Playlists are left out, and so are media whose pictures the element does show.
    if (!this.lacksPictures || isHlsBox(stat.box)) return;
    // Called at once with the codec that is already known, or later by the probe with the one that
    // it finds.
    const fail = (codec: string) => {
      const reason = `no decoder for the pictures: ${codec}`;
      raiseError(this, ErrorTypes.MEDIA_ERROR, ErrorDetails.VIDEO_NO_SIZE, reason);
    };
    // Our own pipeline has met them already.
    if (stat.decoder === Decoder.unsupported) fail(stat.codecType);
    else if (!stat.isLive) this.pictureProbe.start(video.currentSrc, fail);
  }

  protected override onError(event: Event): void {
    const { context, logger, video } = this;
    // The element may have no error object; code 0 then leads to the general video error.
    const { code = 0, message = "" } = video.error ?? {};
    const { codecType } = context.stat;
    logger.i(TAG, "video error", event, code);
    const details = VideoErrorDetails[code] ?? ErrorDetails.VIDEO_ERROR;
    // Another codec may still play, so this is raised without asking for the HTTP status first.
    if (code === NOT_SUPPORTED && context.canCodecFallback) {
      const reason = `buildin ${codecType} dec error. video error: ${code}`;
      raiseError(this, ErrorTypes.MEDIA_ERROR, details, reason);
      return;
    }
    // Read now, because the probe answers later, when the element may have another address.
    const url = video.src;
    const reason = `video error${video.error ? ` code:${code} message:${message}` : ""}`;
    const fail = (statusCode?: number) =>
      raiseError(this, ErrorTypes.MEDIA_ERROR, details, reason, { url, statusCode });
    // Other codes, such as a failure to decode, don't concern the address, so its status would
    // explain nothing.
    if (code !== NETWORK && code !== NOT_SUPPORTED) {
      fail();
      return;
    }
    logger.i(TAG, "video error start detect status code.");
    this.probe.start(url, (statusCode) => {
      logger.i(TAG, "video error check http status code:", statusCode);
      const isRefused = statusCode < 200 || statusCode > 299;
      // Code 2 with status 404 or 0 is a network error, and so is code 4 with 404. Code 4 with
      // status 0 stays a media error that carries the 0, and a status of 200 gives a media error
      // without a status.
      if (isRefused && (code === NETWORK || statusCode > 0))
        raiseError(this, ErrorTypes.NETWORK_ERROR, ErrorDetails.LOAD_ERROR, reason, {
          statusCode,
          url,
        });
      else fail(statusCode === 0 ? 0 : undefined);
    });
  }

  /** A new source has dropped the rules of the one before. */
  private registerBackup(): void {
    const reload = () => {
      // Read before the reload, which pauses the element.
      const { isPlaying } = this;
      // A live stream isn't sent back to the time at which it failed.
      if (!this.context.live) keepPosition(this.context);
      keepPlaybackRate(this.context, () => this.startLoading(LoadType.retry));
      if (isPlaying) this.askToPlay("reload. call play() fail.");
    };
    const rule = createFallback(FallbackType.USE_BACKUP, this.context).setRetryFunc(reload);
    this.context.fallback.register(FallbackType.USE_BACKUP, rule);
  }

  /** What the caller or the source wants. */
  private get startingLevel(): number {
    const { startIdx, levels, default: preferred } = this.context.lctx;
    // With 3 levels a start index of 1 is taken, while -1 or 5 gives way to the default.
    return startIdx >= 0 && startIdx < levels.length ? startIdx : preferred;
  }

  private playLevel(): void {
    const { context, logger, video } = this;
    const { lctx, stat, config } = context;
    this.abr.onLevelLoad(lctx.currentIdx);
    const level = lctx.current;
    if (!level) return;
    logger.i(TAG, "level", lctx.currentIdx);
    // A start that isn't set is negative, and is reported as 0.
    this.emit(KEvents.NEW_SOURCE, { sync: Math.max(0, stat.startFromSec) });
    // Without a hook, or when the hook returns nothing, the level's own address is used.
    const url = config.preprocessUrl?.stream?.(level.currentUrl) ?? level.currentUrl;
    logger.i(TAG, "play: ", url);
    // Assigning the address is what starts the load, and it ends the one before.
    video.src = url;
  }

  /** The position serves once: a later level must not begin there again. */
  private seekToStart(): void {
    const { stat } = this.context;
    // Has to be read before forgetStart() on the next line drops it.
    const { startFromSec } = stat;
    stat.forgetStart();
    if (startFromSec <= 0) return;
    this.logger.i(TAG, "start from: ", startFromSec);
    this.video.currentTime = startFromSec;
  }

  private readPictureSize(): void {
    const { mediaInfo, video } = this;
    // An audio element has no picture size, so the info goes without one.
    if (!mediaInfo || !(video instanceof HTMLVideoElement)) return;
    mediaInfo.width = video.videoWidth;
    mediaInfo.height = video.videoHeight;
  }

  /** Some web views of Android know the size of a playlist's picture only with its duration. */
  private get isPictureLate(): boolean {
    const { android, x5, xweb } = UserAgentInfo;
    return android === true && (x5 || xweb) && isHlsBox(this.context.stat.box);
  }

  /**
   * The element takes a codec and shows nothing: the source also has H.264. Answers whether that is
   * so.
   */
  private reportMissingPicture(): boolean {
    const { context, logger, video } = this;
    logger.i(TAG, "check video dec failed.");
    // A width above 0 proves that pictures are decoded; for an audio element the question doesn't
    // arise.
    if (!(video instanceof HTMLVideoElement) || video.videoWidth > 0) return false;
    // With no other codec to turn to, no error is raised, and what the element can play goes on.
    if (!context.canCodecFallback) return false;
    const reason = `buildin ${context.stat.codecType} dec no width.`;
    raiseError(this, ErrorTypes.MEDIA_ERROR, ErrorDetails.VIDEO_NO_SIZE, reason);
    return true;
  }
}
