import type { Logger } from "#logging";
import {
  AbstractDestroyable,
  DestroyableList,
  ErrorDetails,
  type ErrorRecord,
  ErrorTypes,
  hostOf,
  KEvents,
  LiveShiftType,
  raiseError,
  StreamType,
} from "#player/base";
import { MultipartAbrController } from "../abr/multipart-abr-controller.ts";
import type { LevelSwitchData } from "../bus/kernel-events.ts";
import type { KernelContext } from "../context/kernel-context.ts";
import { FallbackType } from "../fallback/fallback-type.ts";
import { createFallback } from "../fallback/rules.ts";
import type { DownloadReport } from "../net/download-report.ts";
import { createManifestLoader, type ManifestLoader } from "../net/manifest-loaders.ts";
import { findFragmentIndex } from "../source/find-fragment.ts";
import { type Level, PlaylistLevel } from "../source/level.ts";
import { PlaylistFollower } from "./playlist-follower.ts";
import type { SourceController } from "./source-controller.ts";
import { StreamMedia } from "./stream-media.ts";
import { SubtitleLoader } from "./subtitle-loader.ts";
import type { TrackStream } from "./track-stream.ts";

const TAG = "multipart";

/** How often it is looked whether the fragment under way arrives in time. */
const ARRIVAL_CHECK_MS = 250;

/** Sound and subtitles wait until the pictures go on for so long after their start, in seconds. */
const PACE_SEC = 0.5;

/** Loads a source that consists of fragments: its playlists, and one stream for each track. */
export class MultipartController extends AbstractDestroyable implements SourceController {
  private readonly logger: Logger;
  private manifest: ManifestLoader | undefined;
  private follower: PlaylistFollower | undefined;
  /** Chooses the levels, unless the caller forbids it. */
  private abr: MultipartAbrController | undefined;
  private readonly streams = new DestroyableList();
  private main: StreamMedia | undefined;
  private audio: StreamMedia | undefined;
  private subtitles: SubtitleLoader | undefined;
  /** How exactly the next start from a wanted time hits it. */
  private startsAtKeyframe: boolean;
  private isDestroyed = false;

  constructor(private readonly context: KernelContext) {
    super();
    const { config, evt, fallback, logger } = context;
    this.logger = logger;
    logger.i(TAG, "constructor");
    this.startsAtKeyframe = config.startFromKeyframe;
    const bus = evt.as("stream");
    const backup = createFallback(FallbackType.USE_BACKUP_MULTIPART, context);
    this.owned.push(
      this.streams,
      fallback.register(
        FallbackType.USE_BACKUP_MULTIPART,
        backup.setRetryFunc((error) => this.nextBackup(error)),
      ),
      evt.as("follow-up").on(KEvents.RETRY, ({ fallback: rule }) => {
        // There may be several addresses.
        if (rule === FallbackType.USE_BACKUP_MULTIPART) backup.reset();
      }),
      bus.on(KEvents.MANIFEST_LOADED, () => this.onManifestLoaded()),
      bus.on(KEvents.LEVEL_LOADED, (data) => this.follower?.onLoaded(StreamType.MAIN, data)),
      bus.on(KEvents.AUDIO_TRACK_LOADED, (data) => this.follower?.onLoaded(StreamType.AUDIO, data)),
      bus.on(KEvents.SUBTITLE_TRACK_LOADED, (data) =>
        this.follower?.onLoaded(StreamType.SUBTITLE, data),
      ),
      bus.on(KEvents.DOWNLOAD, (report) => this.onDownload(report)),
      bus.on(KEvents.NEW_SOURCE, () => this.abr?.onNewSource()),
      bus.on(KEvents.ABR_NEXT, ({ startSec }) => this.chooseNext(startSec)),
      bus.on(KEvents.BUFFER_CLEANING, ({ startSec }) => this.audio?.seek(startSec, false, false)),
      bus.on(KEvents.RATE_CHANGE, () => this.follower?.reschedule()),
    );
  }

  init(): void {
    const { context } = this;
    if (context.config.adaptive) this.abr ??= new MultipartAbrController(context);
    this.manifest = createManifestLoader(context);
    if (!this.manifest) {
      this.refuse(ErrorTypes.OTHER_ERROR, `unsupported box: ${context.stat.box}`);
      return;
    }
    this.follower = new PlaylistFollower(context, this.manifest, {
      streamOf: (type) => this.streamOf(type),
      startFrom: (sec) => this.moveTo(sec, this.startsAtKeyframe, true),
    });
    const { timer } = context;
    const check = timer.addInterval(() => this.checkArrival(), ARRIVAL_CHECK_MS);
    this.owned.push(this.manifest, this.follower, { destroy: () => timer.removeInterval(check) });
  }

  loadSource(): void {
    this.logger.i(TAG, "load source");
    this.manifest?.loadManifest();
  }

  seek(sec: number, keyframeOnly = false, inBuffer = false): void {
    this.logger.i(TAG, "seek time:", sec, "key:", keyframeOnly, "inbuf:", inBuffer);
    this.abr?.onSeek(inBuffer);
    if (!inBuffer) this.moveTo(sec, keyframeOnly, false);
    else this.follower?.reschedule();
  }

  setCurrentLevel(index: number): void {
    const { main, context, logger } = this;
    const { lctx, video } = context;
    if (index < 0) {
      this.setAutomatic(true);
      return;
    }
    this.setAutomatic(false);
    if (!main) return;
    const level = Math.min(index, lctx.levels.length - 1);
    const prevLevel = lctx.currentIdx;
    const smooth = !lctx.isLevelSwitchWithLoad(level);
    const time = this.switchTime;
    if (!smooth) main.setIndex(level);
    logger.i(TAG, "setCurrentLevel:", level, "video ended:", video.ended, "currentTime:", time);
    if (!smooth) {
      if (!video.ended) this.seek(time);
      this.loadPlaylist(StreamType.MAIN, level);
    }
    this.announceSwitch({ time, level, smooth, auto: false, prevLevel });
  }

  setManualNextLevel(index: number): void {
    const { main } = this;
    const { lctx, currentTime } = this.context;
    this.setAutomatic(index < 0);
    // There is no place to change at before the playlist of the level has come.
    if (!main?.level?.hasFrag) {
      this.setCurrentLevel(index);
      return;
    }
    if (index < 0) return;
    const level = Math.min(index, lctx.levels.length - 1);
    if (!lctx.isLevelSwitchWithLoad(level)) {
      const prevLevel = lctx.currentIdx;
      this.announceSwitch({ time: currentTime, level, smooth: true, auto: false, prevLevel });
      return;
    }
    main.manualNext = level;
    // It has no fragment left to change at.
    if (main.index !== level) return;
    if (!this.loadPlaylist(StreamType.MAIN, level)) main.setDownloadEnabled(true);
  }

  setAudioTrack(index: number): void {
    const { context, main } = this;
    const { lctx, stat, video } = context;
    if (!main) return;
    const level = Math.min(index, lctx.audioTracks.length - 1);
    const prevLevel = lctx.audioIdx;
    const time = this.switchTime;
    const wasApart = stat.avSeparated;
    this.openSound(level);
    // Else the levels would bring their own sound until the list of the chosen one is there.
    if (stat.avSeparated && !wasApart) main.drop();
    if (!video.ended) this.seek(time);
    if (this.audio) this.loadPlaylist(StreamType.AUDIO, level);
    context.evt.emit(KEvents.AUDIO_TRACK_SWITCHING, {
      id: 0,
      time,
      level,
      smooth: false,
      auto: false,
      prevLevel,
    });
  }

  setSubtitleTrack(index: number): void {
    const { subtitles, context } = this;
    if (!subtitles) return;
    const level = Math.min(index, context.lctx.subtitleTracks.length - 1);
    subtitles.setIndex(level);
    if (level < 0 || !this.loadPlaylist(StreamType.SUBTITLE, level))
      subtitles.seek(this.switchTime);
  }

  setDownloadEnabled(enabled = true): void {
    this.context.stat.isNetworkInUse = enabled;
    this.main?.setDownloadEnabled(enabled);
  }

  /** The track that has failed moves to its next address, and the others with it that have one too. */
  nextBackup({ stream: failed, statusCode: status }: Partial<ErrorRecord> = {}): boolean {
    const { main, audio, subtitles, follower } = this;
    const [own, other] = failed === StreamType.AUDIO ? [audio, main] : [main, audio];
    if (!own?.nextBackup(status)) return own === main && this.avoidLevel(status);
    this.startsAtKeyframe = false;
    for (const stream of other?.nextBackup(status) ? [own, other] : [own]) {
      stream.setDownloadEnabled(false);
      follower?.request(stream.type, stream.index);
    }
    if (subtitles?.nextBackup(status)) follower?.request(StreamType.SUBTITLE, subtitles.index);
    return true;
  }

  onAbrLevelsUpdated(): void {
    const { abr, main, context } = this;
    const { abr: isAutomatic, abrLevels, levels, nextIdx } = context.lctx;
    abr?.onAbrLevelsUpdated();
    const planned = levels[nextIdx];
    if (!abr || !main || !isAutomatic || !planned || abrLevels.includes(planned)) return;
    const next = this.levelBelow(planned);
    if (next) this.planLevel(main, next.index, this.takeoverSec(main));
  }

  override destroy(): void {
    this.isDestroyed = true;
    this.abr?.destory();
    super.destroy();
  }

  /** The automatic choice goes on without a level that can't be had; false when it has no other. */
  private avoidLevel(status?: number): boolean {
    const { abr, main, context } = this;
    const { current, currentIdx: prevLevel, abr: isAutomatic } = context.lctx;
    if (!abr || !main?.isStuck || !current || !isAutomatic) return false;
    context.lctx.avoid(current);
    const next = this.levelBelow(current, status === 0 ? hostOf(current.currentUrl) : undefined);
    if (!next) return false;
    this.logger.i(TAG, "level failed:", prevLevel, "next:", next.index);
    abr.onAbrLevelsUpdated();
    main.goBack();
    this.goOnWith(main, next.index);
    return true;
  }

  /** What automatic choice may take in place of a level, if possible not from a host that doesn't answer. */
  private levelBelow({ bitrate: limit }: Level, silentHost?: string): Level | undefined {
    const { abrLevels } = this.context.lctx;
    const elsewhere = abrLevels.filter(({ currentUrl }) => hostOf(currentUrl) !== silentHost);
    const levels = elsewhere.length > 0 ? elsewhere : abrLevels;
    return levels.findLast(({ bitrate }) => bitrate <= limit) ?? levels[0];
  }

  /** A fragment that would arrive too late makes way for that of a lower level. */
  private checkArrival(): void {
    const { abr, main } = this;
    const arrival = main?.arrival;
    const level = arrival && abr?.levelInTime(arrival);
    if (!main || level === undefined) return;
    this.logger.i(TAG, "too late:", arrival, "next:", level);
    main.dropFragment();
    this.goOnWith(main, level);
  }

  /** The fragment that was to come next comes from another level. */
  private goOnWith(main: StreamMedia, level: number): void {
    const { currentIdx: prevLevel } = this.context.lctx;
    const time = this.takeoverSec(main);
    this.announceSwitch({ time, level, smooth: true, auto: true, prevLevel });
    main.setNext(level);
    if (this.loadPlaylist(StreamType.MAIN, level)) return;
    main.setDownloadEnabled(true, false);
    main.levelUpdated();
  }

  private streamOf(type: StreamType): TrackStream | undefined {
    if (type === StreamType.AUDIO) return this.audio;
    return type === StreamType.SUBTITLE ? this.subtitles : this.main;
  }

  private onManifestLoaded(): void {
    const { context, logger } = this;
    const { evt, lctx, stat } = context;
    // The address of a level may lead to a list of levels.
    this.streams.destroy();
    this.audio = undefined;
    this.subtitles = undefined;
    // The levels bring the only sound themselves: there is nothing to choose.
    if (!lctx.audioTracks.some(({ hasSource }) => hasSource)) lctx.audioTracks = [];
    if (lctx.levels.length === 0) {
      this.refuse(ErrorTypes.MUX_ERROR, "no supported codec");
      return;
    }
    this.openSound(lctx.audioIdx);
    logger.i(TAG, "manifest loaded. av separated:", stat.avSeparated);
    // It measures in any case: the caller may leave the choice to it later.
    const automatic = this.abr?.init() ?? lctx.default;
    const start = lctx.abr ? automatic : lctx.default;
    logger.i(TAG, "manifest", { abr: lctx.abr, default: lctx.default, start });
    this.main = new StreamMedia(context, StreamType.MAIN, start);
    this.streams.push(this.main);
    evt.emit(KEvents.MANIFEST_PARSED, { levels: [], currentLevel: 0 });
    // Whoever heard of it may have given the source up.
    if (this.isDestroyed) return;
    const { level, index } = this.main;
    if (level?.hasFrag) this.follower?.begin(level, index);
    else this.follower?.request(StreamType.MAIN, index);
    if (this.audio) this.startAudio(this.audio, level?.live === true);
    if (lctx.subtitleTracks.length > 0 && !this.isDestroyed) this.startSubtitles();
  }

  /** Sound that comes apart has a stream of its own; the levels bring any other along. */
  private openSound(index: number): void {
    const { audio, context, streams } = this;
    const { lctx, stat } = context;
    stat.avSeparated = lctx.audioTracks[index]?.hasSource === true;
    if (!stat.avSeparated) {
      this.closeSound();
      lctx.audioIdx = index;
    } else if (audio) audio.setIndex(index);
    else {
      this.audio = new StreamMedia(context, StreamType.AUDIO, index, () => this.main);
      streams.push(this.audio);
    }
  }

  private closeSound(): void {
    const { audio, follower, streams } = this;
    if (!audio) return;
    const { level } = audio;
    // Nobody follows a live list any more: it is laid beside the pictures anew when it comes back.
    if (level?.live) level.fragments = [];
    follower?.cancel(StreamType.AUDIO);
    streams.destroyItem(audio);
    audio.destroy();
    this.audio = undefined;
  }

  private startAudio({ level, index }: StreamMedia, isLive: boolean): void {
    if (level?.hasFrag) this.follower?.apply(StreamType.AUDIO, 0);
    if (!level?.hasFrag || isLive) this.follower?.request(StreamType.AUDIO, index);
  }

  private startSubtitles(): void {
    const subtitles = new SubtitleLoader(this.context);
    this.subtitles = subtitles;
    this.streams.push(subtitles);
    if (subtitles.level?.hasFrag) this.follower?.apply(StreamType.SUBTITLE, 0);
    else this.follower?.request(StreamType.SUBTITLE, subtitles.index);
  }

  /** Loads from another time, or remembers it until there is something to load. */
  private moveTo(sec: number, keyframeOnly: boolean, forced: boolean): void {
    const { main, audio, subtitles, context, logger } = this;
    const { stat } = context;
    const isMissing = !holds(main, sec) || !holds(audio, sec);
    if (stat.recordingType === LiveShiftType.VESK2 && !forced && isMissing) {
      this.startsAtKeyframe = keyframeOnly;
      this.restartShifted(sec);
      return;
    }
    if (!main?.knows(sec) || audio?.knows(sec) === false) {
      logger.i(TAG, "no frag. startFromSec:", sec);
      stat.startFrom(sec);
      this.startsAtKeyframe = keyframeOnly;
      return;
    }
    // What a live stream no longer lists never comes.
    const start = Math.max(sec, liveStartOf(main), liveStartOf(audio));
    logger.i(TAG, "seek:", sec, start);
    stat.forgetStart();
    // Sound that comes apart need not reach back to where the pictures' fragment begins.
    main.seek(start, keyframeOnly && !audio);
    audio?.seek(start, false, false);
    subtitles?.seek(start);
    this.follower?.reschedule();
  }

  /** Streams that are asked for by time: what is known now is of no use elsewhere. */
  private restartShifted(sec: number): void {
    const { context } = this;
    const { lctx, stat } = context;
    this.logger.i(TAG, "liveshift vesk2 reset", sec);
    stat.reopenRecording();
    context.updateLiveShiftStatuByTime(sec);
    lctx.clearFrag();
    this.main?.reset();
    this.audio?.reset();
    stat.liveShiftVesk2Params.paramName = "offset";
    stat.liveShiftOffset = 1000 * sec;
    stat.startFrom(sec);
    this.follower?.restart();
  }

  /** Where another level can follow on what there is; a level without a playlist doesn't tell. */
  private takeoverSec({ nextSec }: StreamMedia): number {
    const { bufferedSec, mse } = this.context;
    return Math.max(nextSec, this.switchTime + bufferedSec + (mse?.getBufferQueueSec() ?? 0));
  }

  private get switchTime(): number {
    const { stat, currentTime } = this.context;
    return stat.startFromSec >= 0 ? stat.startFromSec : currentTime;
  }

  /** Answers whether the stream has to wait for it. */
  private loadPlaylist(type: StreamType, index: number): boolean {
    const level = this.context.lctx.levelAt(type, index);
    if (!(level instanceof PlaylistLevel) || (level.hasFrag && !level.live)) return false;
    this.streamOf(type)?.setDownloadEnabled(false);
    this.follower?.request(type, index);
    return true;
  }

  /** Who chooses the level from now on. */
  private setAutomatic(isWanted: boolean): void {
    const { lctx, currentTime: time, isAbrAvailableDuringPlaying } = this.context;
    if (!this.abr) return;
    const isOn = isWanted && isAbrAvailableDuringPlaying;
    if (isOn && !lctx.abr) {
      const prevLevel = lctx.currentIdx;
      this.announceSwitch({ time, level: -1, smooth: true, auto: false, prevLevel });
    }
    lctx.abr = isOn;
  }

  /** The main stream has a fragment more; the next one may be of another level. */
  private chooseNext(startSec: number): void {
    const { abr, main } = this;
    const { lctx, isAbrAvailableDuringPlaying } = this.context;
    if (!abr || !main || !lctx.abr || !isAbrAvailableDuringPlaying) return;
    const level = abr.nextBitrateIndex();
    if (level !== lctx.currentIdx) this.planLevel(main, level, startSec);
  }

  /** The automatic choice goes on with another level when the fragment under way is there. */
  private planLevel(main: StreamMedia, level: number, time: number): void {
    const { currentIdx: prevLevel, nextIdx } = this.context.lctx;
    this.announceSwitch({ time, level, smooth: true, auto: true, prevLevel });
    if (level === nextIdx) return;
    main.setNext(level);
    this.loadPlaylist(StreamType.MAIN, level);
  }

  private announceSwitch(change: Omit<LevelSwitchData, "id">): void {
    this.context.evt.emit(KEvents.LEVEL_SWITCHING, { id: 0, ...change });
  }

  private onDownload(report: DownloadReport): void {
    // The time of a small file, such as a subtitle's, says little about the network.
    if (report.download_url === this.main?.loadedUrl) this.abr?.onDownload(report);
    if (this.context.config.videoEnabled === false) return;
    this.pace(this.audio);
    this.pace(this.subtitles);
  }

  /** Sound and subtitles never run ahead of the pictures. */
  private pace(other: TrackStream | undefined): void {
    const { main } = this;
    if (!main || !other) return;
    const lead = main.lastLoadedFrag;
    const own = other.lastLoadedFrag;
    if (!lead) other.setDownloadEnabled(true);
    else if (own) {
      // They may be cut into longer fragments than the pictures.
      const isAhead = own.start > lead.end - PACE_SEC;
      other.setDownloadEnabled(!isAhead);
    }
  }

  private refuse(type: ErrorTypes, reason: string): void {
    raiseError(this.context.evt, type, ErrorDetails.UNSUPPORTED, reason);
  }
}

/** A track that there isn't has nothing to load. */
function holds(stream: StreamMedia | undefined, sec: number): boolean {
  return !stream || findFragmentIndex(stream.level?.fragments ?? [], sec) >= 0;
}

/** Seconds; 0 for a stream that can be entered anywhere. */
function liveStartOf(stream: StreamMedia | undefined): number {
  const { live = false, fragments = [] } = stream?.level ?? {};
  return live ? (fragments[0]?.start ?? 0) : 0;
}
