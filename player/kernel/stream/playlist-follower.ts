import type { Logger } from "#logging";
import {
  createErrorRecord,
  type Destroyable,
  ErrorDetails,
  ErrorTypes,
  KEvents,
  LiveShiftType,
  StreamType,
} from "#player/base";
import type { LevelLoadedData } from "../bus/kernel-events.ts";
import type { KernelContext } from "../context/kernel-context.ts";
import { buildPlaybackRateRules } from "../core/mse/playback-rate.ts";
import type { ManifestLoader } from "../net/manifest-loaders.ts";
import { isHlsBox } from "../source/box.ts";
import { PlaylistLevel } from "../source/level.ts";
import { liveReloadDelay, mergePlaylistUpdate, placeLater } from "./level-helper.ts";
import { MediaClock } from "./media-clock.ts";
import type { TrackStream } from "./track-stream.ts";

const TAG = "multipart";

/** Fragments of pictures and of sound that belong together don't begin exactly alike. */
const MAX_SOUND_ERROR_SEC = 0.2;

/** Whose tracks are followed. */
export interface FollowedTracks {
  streamOf(type: StreamType): TrackStream | undefined;
  /** Where playback shall begin is known, and so are the fragments. */
  startFrom(sec: number): void;
}

/** How a live playlist of one type is kept up to date. */
interface Reload {
  timeout?: number;
  /** Readings in a row that brought nothing new. */
  unchanged: number;
}

/** Requests the playlists of the levels in use, again and again while they are live. */
export class PlaylistFollower implements Destroyable {
  private readonly logger: Logger;
  private isDestroyed = false;
  /** Pictures and sound have got their first fragments. */
  private hasBegun = false;
  /** Where media time 0 lies in the programme, in ms since 1970, if the playlists tell. */
  private zeroDate: number | undefined;
  /** Tells how pictures and sound lie to each other where the playlists don't. */
  private clock: MediaClock | undefined;
  /** Sound and pictures have playlists of their own, each with its own pace. */
  private readonly reloads: { [Type in StreamType]: Reload } = {
    ...{ main: { unchanged: 0 }, audio: { unchanged: 0 }, subtitle: { unchanged: 0 } },
  };

  constructor(
    private readonly context: KernelContext,
    private readonly manifest: ManifestLoader | undefined,
    private readonly tracks: FollowedTracks,
  ) {
    this.logger = context.logger;
  }

  destroy(): void {
    this.isDestroyed = true;
    this.clock?.destroy();
    for (const type of Object.values(StreamType)) this.cancel(type);
  }

  request(type: StreamType, index: number): void {
    const { evt, lctx, stat } = this.context;
    if (this.isDestroyed) return;
    this.logger.i(TAG, "load level:", index, type);
    // It would only cut off this one, and may be for another level.
    this.cancel(type);
    const lists = { main: lctx.levels, audio: lctx.audioTracks, subtitle: lctx.subtitleTracks };
    const level = lists[type][index];
    if (level instanceof PlaylistLevel && level.url.length > 0 && isHlsBox(stat.box)) {
      this.manifest?.loadLevel(level, type, index);
      return;
    }
    const reason = `unsupported. ${stat.box} has no level manifest.`;
    const { UNSUPPORTED } = ErrorDetails;
    evt.emit(KEvents.ERROR, createErrorRecord(ErrorTypes.OTHER_ERROR, UNSUPPORTED, reason));
  }

  /** A playlist that the manifest brought along, or that is the manifest itself. */
  begin(level: PlaylistLevel, index: number): void {
    this.context.stat.isLive = level.live;
    this.placeInProgramme(level);
    this.prepareLive(level);
    this.apply(StreamType.MAIN, 0);
    if (level.live) this.schedule(StreamType.MAIN, index, liveReloadDelay(undefined, level));
  }

  onLoaded(type: StreamType, { details, level: index, stats }: LevelLoadedData): void {
    const { stat } = this.context;
    this.logger.i(TAG, "on level loaded. type:", type, "level:", index);
    const stream = this.tracks.streamOf(type);
    const level = stream?.level;
    if (!stream || !level || index !== stream.index) return;
    const isMain = type === StreamType.MAIN;
    // The other tracks have ends of their own, a little earlier or later.
    if (isMain && (stat.isLive === undefined || !details.live)) stat.isLive = details.live;
    const isFirst = !level.hasFrag;
    if (isFirst) this.placeInProgramme(details);
    // It may not go on with the next fragment.
    const hasGap = this.keepsGaps && details.startSN > level.endSN + 1;
    if ((isFirst || hasGap) && this.clock) this.compareMedia();
    if (!details.live || (isMain && !stat.isLive)) {
      // Not every playlist marks its end: the caller, or the manifest, may know better.
      details.live = false;
      this.cancel(type);
      this.merge(level, details);
      if (isMain && this.isAskedByTime) stat.liveEndTime = stat.liveStartTime + 1000 * endOf(level);
      this.apply(type, details.startSN);
      this.endWithPictures(StreamType.AUDIO);
      this.endWithPictures(StreamType.SUBTITLE);
      return;
    }
    const delay = liveReloadDelay(level, details, stats?.trequest);
    const isNew = isFirst || details.endSN !== level.endSN;
    if (isNew) {
      this.reloads[type].unchanged = 0;
      this.merge(level, details);
      if (isFirst) this.prepareLive(level);
      this.apply(type, details.startSN);
    }
    // By the standard, nothing can follow what two readings in a row haven't brought.
    const isQuiet = !isNew && this.reloads[type].unchanged > 0;
    if (this.endWithPictures(type, isQuiet) || (!isNew && !this.canWait(type))) return;
    this.logger.v(TAG, "live playlist, reload in", delay, "ms");
    if (this.context.isLiveShiftVesk2) this.scheduleShifted(type);
    else this.schedule(type, index, delay);
  }

  private merge(level: PlaylistLevel, update: PlaylistLevel): void {
    const { recordingType } = this.context.stat;
    mergePlaylistUpdate(this.logger, level, update, recordingType, this.keepsGaps);
  }

  /** Else sound that comes apart would leave the pictures behind. Time shift has no gaps. */
  private get keepsGaps(): boolean {
    const { avSeparated, recordingType } = this.context.stat;
    return avSeparated && recordingType === LiveShiftType.NONE;
  }

  /** The stream goes on with what is known now. */
  apply(type: StreamType, firstSN: number): void {
    const { evt, stat, currentTime, isLiveShift } = this.context;
    const stream = this.tracks.streamOf(type);
    const level = stream?.level;
    if (!stream || !level?.hasFrag) return;
    stream.setDownloadEnabled(true, false);
    const isSubtitle = type === StreamType.SUBTITLE;
    // It may find out where the list belongs.
    stream.levelUpdated(false);
    if (!this.hasBegun && !isSubtitle) this.beginTogether();
    const info = level.getTimeInfoAfter(firstSN);
    if (type === StreamType.MAIN) {
      stat.liveShiftVesk2Params.paramName = "seqId";
      evt.emit(KEvents.LEVEL_UPDATED, info);
    } else if (type === StreamType.AUDIO) evt.emit(KEvents.AUDIO_TRACK_UPDATED, info);

    const isSeekable = !level.live || isLiveShift;
    const isPending = stat.startFromSec >= 0 && !isSubtitle;
    // A plain live stream begins where both its pictures and its sound do.
    const canLoad = isSeekable || this.hasBegun || isSubtitle;
    stream.levelUpdated(canLoad && !isPending);
    if (isSeekable) this.logger.i(TAG, "start from", stat.startFromSec, "on level update");
    if (isPending && canLoad) this.tracks.startFrom(stat.startFromSec);
    else if (isSeekable && isSubtitle) stream.seek(currentTime);
  }

  /** For streams that are asked for by time: the pace follows the playhead, which has moved. */
  reschedule(): void {
    if (!this.context.isLiveShiftVesk2) return;
    for (const type of Object.values(StreamType))
      if (this.reloads[type].timeout !== undefined) this.scheduleShifted(type);
  }

  /** Everything is loaded anew, from another time. */
  restart(): void {
    for (const type of Object.values(StreamType)) {
      this.reloads[type].unchanged = 0;
      const stream = this.tracks.streamOf(type);
      if (stream?.level) this.request(type, stream.index);
    }
  }

  /**
   * Ends a live track when the pictures are over and it has come as far as they did, or is quiet. Its
   * playlist need not mark its end, and may even go on. Answers whether it has ended.
   */
  private endWithPictures(type: StreamType, isQuiet = false): boolean {
    const pictures = this.tracks.streamOf(StreamType.MAIN)?.level;
    const level = this.tracks.streamOf(type)?.level;
    if (!pictures?.hasFrag || pictures.live || !level?.hasFrag || !level.live) return false;
    const isWhole = endOf(level) > endOf(pictures) - level.targetduration / 2;
    if (!isWhole && !isQuiet) return false;
    level.live = false;
    this.cancel(type);
    this.apply(type, level.startSN);
    return true;
  }

  /** Counts a reading that brought nothing new; answers whether another one may. */
  private canWait(type: StreamType): boolean {
    const { config, evt, stat } = this.context;
    const reload = this.reloads[type];
    const retries = `${reload.unchanged}/${config.levelNoUpdateRetry}`;
    this.logger.i(TAG, "level no update. retry:", retries);
    if (reload.unchanged < config.levelNoUpdateRetry) {
      reload.unchanged++;
      return true;
    }
    const reason = `${stat.box} level no update retry: ${retries}`;
    const { LEVEL_NO_UPDATE_ERROR } = ErrorDetails;
    // A live stream goes on without its subtitles.
    const fatal = type !== StreamType.SUBTITLE;
    evt.emit(
      KEvents.ERROR,
      createErrorRecord(ErrorTypes.MUX_ERROR, LEVEL_NO_UPDATE_ERROR, reason, { fatal }),
    );
    return false;
  }

  private scheduleShifted(type: StreamType): void {
    const { level, index = 0 } = this.tracks.streamOf(type) ?? {};
    const delay = this.context.getVesk2LiveShiftReloadInterval(level);
    this.logger.i(TAG, "load level delay:", delay);
    this.schedule(type, index, delay);
  }

  private schedule(type: StreamType, index: number, ms: number): void {
    this.cancel(type);
    // Whoever heard of the new fragments may have ended it all.
    if (this.isDestroyed) return;
    const reload = this.reloads[type];
    reload.timeout = this.context.timer.addTimeout(() => {
      reload.timeout = undefined;
      this.request(type, index);
    }, ms);
  }

  private cancel(type: StreamType): void {
    this.context.timer.removeTimeout(this.reloads[type].timeout);
    this.reloads[type].timeout = undefined;
  }

  /** The live delay follows from the length of the fragments, which the level knows by now. */
  private prepareLive(level: PlaylistLevel): void {
    this.setLiveRates(level);
    this.setLiveStart(level);
  }

  /** How fast playback catches up with the live edge. */
  private setLiveRates({ live }: PlaylistLevel): void {
    const { context } = this;
    const { config, stat } = context;
    if (!live || config.liveDelayFragNum <= 0 || config.autoPlaybackRateConf) return;
    const delay = context.getLiveDelay() / 1000;
    buildPlaybackRateRules(this.logger, delay, delay / 2, stat.autoPlaybackRateConf, 0);
  }

  private setLiveStart(level: PlaylistLevel): void {
    const { context } = this;
    const { stat } = context;
    if (!stat.isLive || context.isLiveShiftVesk2) return;
    if (stat.liveShiftType === LiveShiftType.NONE) {
      if (!this.hasBegun) stat.startFromSec = -1;
      return;
    }
    if (stat.startFromSec < 0 && level.totalduration > 0) {
      const start = context.liveLocalTime + level.targetduration + 1;
      if (start <= 0) return;
      stat.startFromSec = start;
      this.logger.i(TAG, "live delay startFromSec:", start);
    }
    if (stat.startFromSec >= 0) context.updateLiveShiftStatuByTime(stat.startFromSec);
  }

  /** The playlists hold only what lies around a time in the programme. */
  private get isAskedByTime(): boolean {
    return this.context.stat.recordingType === LiveShiftType.VESK2;
  }

  /** A playlist that comes later, or is asked for by time, begins anywhere in the programme. */
  private placeInProgramme(level: PlaylistLevel): void {
    const { liveShiftOffset = 0, liveStartTime } = this.context.stat;
    const date = level.fragments[0]?.programDateTime;
    if (this.isAskedByTime) this.zeroDate = liveStartTime;
    if (date && this.zeroDate !== undefined) placeLater(level, (date - this.zeroDate) / 1000);
    else if (this.isAskedByTime) placeLater(level, liveShiftOffset / 1000);
  }

  /** Live pictures and sound that come apart need not begin at the same time. */
  private beginTogether(): void {
    const main = this.tracks.streamOf(StreamType.MAIN)?.level;
    const audio = this.tracks.streamOf(StreamType.AUDIO);
    if (!main?.hasFrag || audio?.level?.hasFrag === false) return;
    this.hasBegun = true;
    if (!main.live || this.isAskedByTime) return;
    const [picture] = main.fragments;
    const sound = audio?.level?.fragments[0];
    if (picture && sound && audio?.level) {
      const { isLiveShift, stat } = this.context;
      const { programDateTime: pictureDate } = picture;
      const { programDateTime: soundDate } = sound;
      const isDated = pictureDate && soundDate;
      const distance = isDated ? (soundDate - pictureDate) / 1000 : 0;
      const lead = distance - (sound.start - picture.start);
      placeLater(lead > 0 ? audio.level : main, Math.abs(lead));
      if (!isLiveShift) stat.startFromSec = Math.max(picture.start, sound.start);
      if (!isDated) this.compareMedia();
    }
    if (picture?.programDateTime) this.zeroDate = picture.programDateTime - 1000 * picture.start;
  }

  private compareMedia(): void {
    this.clock?.destroy();
    this.clock = new MediaClock(this.context.evt, (sec) => this.beginAgain(sec));
  }

  /** The media have told that the sound belongs so many seconds later than it is. */
  private beginAgain(lead: number): void {
    const { currentTime, logger, mse } = this.context;
    const main = this.tracks.streamOf(StreamType.MAIN)?.level;
    const audio = this.tracks.streamOf(StreamType.AUDIO)?.level;
    const distance = Math.abs(lead);
    logger.i(TAG, "sound is early by", lead);
    // Tracks that are further apart have clocks of their own.
    if (!main || !audio || distance < MAX_SOUND_ERROR_SEC || distance > main.totalduration) return;
    placeLater(lead > 0 ? audio : main, distance);
    mse?.clean();
    this.tracks.startFrom(currentTime + distance);
  }
}

/** Seconds. */
function endOf({ fragments }: PlaylistLevel): number {
  const { start = 0, duration = 0 } = fragments.at(-1) ?? {};
  return start + duration;
}
