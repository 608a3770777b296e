import type { Logger } from "#logging";
import {
  type Destroyable,
  ErrorDetails,
  ErrorTypes,
  KEvents,
  LiveShiftType,
  raiseError,
  StreamType,
} from "#player/base";
import type { LevelLoadedData } from "../bus/kernel-events.ts";
import type { KernelContext } from "../context/kernel-context.ts";
import { buildPlaybackRateRules } from "../context/playback-rate.ts";
import type { ManifestLoader } from "../net/manifest-loaders.ts";
import { isHlsBox } from "../source/box.ts";
import { PlaylistLevel } from "../source/level.ts";
import { liveReloadDelay, mergePlaylistUpdate } from "./level-helper.ts";
import { TrackAlignment } from "./track-alignment.ts";
import type { FollowedTracks } from "./track-stream.ts";

const TAG = "multipart";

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
  private readonly alignment: TrackAlignment;
  /** Sound and pictures have playlists of their own, each with its own pace. */
  private readonly reloads: { [Type in StreamType]: Reload } = {
    main: { unchanged: 0 },
    audio: { unchanged: 0 },
    subtitle: { unchanged: 0 },
  };

  constructor(
    private readonly context: KernelContext,
    private readonly manifest: ManifestLoader | undefined,
    private readonly tracks: FollowedTracks,
  ) {
    this.logger = context.logger;
    this.alignment = new TrackAlignment(context, tracks);
  }

  destroy(): void {
    this.isDestroyed = true;
    this.alignment.destroy();
    for (const type of Object.values(StreamType)) this.cancel(type);
  }

  request(type: StreamType, index: number): void {
    const { evt, lctx, stat } = this.context;
    if (this.isDestroyed) return;
    this.logger.i(TAG, "load level:", index, type);
    // It would only cut off this one, and may be for another level.
    this.cancel(type);
    const level = lctx.levelAt(type, index);
    if (level instanceof PlaylistLevel && level.hasSource && isHlsBox(stat.box)) {
      this.manifest?.loadLevel(level, type, index);
      return;
    }
    const reason = `unsupported. ${stat.box} has no level manifest.`;
    const fatal = type !== StreamType.SUBTITLE;
    raiseError(evt, ErrorTypes.OTHER_ERROR, ErrorDetails.UNSUPPORTED, reason, { fatal });
  }

  /** A playlist that the manifest brought along, or that is the manifest itself. */
  begin(level: PlaylistLevel, index: number): void {
    this.context.stat.isLive = level.live;
    this.alignment.place(level, StreamType.MAIN);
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
    if (isFirst) this.alignment.place(details, type);
    // It may not go on with the next fragment.
    const hasGap = this.keepsGaps && details.startSN > level.endSN + 1;
    if (isFirst || hasGap) this.alignment.renew();
    if (!details.live || (isMain && !stat.isLive)) {
      this.takeLast(type, level, details);
      return;
    }
    const delay = liveReloadDelay(level, details, stats?.trequest);
    const isNew = isFirst || details.endSN !== level.endSN;
    if (isNew) {
      this.reloads[type].unchanged = 0;
      this.merge(level, details);
      if (isMain) this.alignment.followDates(level);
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

  /** A playlist that is complete, and isn't asked for again. */
  private takeLast(type: StreamType, level: PlaylistLevel, details: PlaylistLevel): void {
    const { stat } = this.context;
    // Not every playlist marks its end: the caller, or the manifest, may know better.
    details.live = false;
    this.cancel(type);
    this.merge(level, details);
    if (type === StreamType.MAIN && this.alignment.isAskedByTime)
      stat.liveEndTime = stat.liveStartTime + 1000 * endOf(level);
    this.apply(type, details.startSN);
    this.endWithPictures(StreamType.AUDIO);
    this.endWithPictures(StreamType.SUBTITLE);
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
    if (!this.alignment.hasBegun && !isSubtitle) this.alignment.begin();
    const info = level.getTimeInfoAfter(firstSN);
    if (type === StreamType.MAIN) {
      stat.liveShiftVesk2Params.paramName = "seqId";
      evt.emit(KEvents.LEVEL_UPDATED, info);
    } else if (type === StreamType.AUDIO) evt.emit(KEvents.AUDIO_TRACK_UPDATED, info);

    const isSeekable = !level.live || isLiveShift;
    const isPending = stat.startFromSec >= 0 && !isSubtitle;
    // A plain live stream begins where both its pictures and its sound do.
    const canLoad = isSeekable || this.alignment.hasBegun || isSubtitle;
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
    // A live stream goes on without its subtitles.
    const fatal = type !== StreamType.SUBTITLE;
    raiseError(evt, ErrorTypes.MUX_ERROR, ErrorDetails.LEVEL_NO_UPDATE_ERROR, reason, { fatal });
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

  /** The playlist isn't asked for again by itself. */
  cancel(type: StreamType): void {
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
      if (!this.alignment.hasBegun) stat.forgetStart();
      return;
    }
    if (stat.startFromSec < 0 && level.totalduration > 0) {
      const start = context.liveLocalTime + level.targetduration + 1;
      if (start <= 0) return;
      stat.startFrom(start);
      this.logger.i(TAG, "live delay startFromSec:", start);
    }
    if (stat.startFromSec >= 0) context.updateLiveShiftStatuByTime(stat.startFromSec);
  }
}

/** Seconds. */
function endOf({ fragments }: PlaylistLevel): number {
  return fragments.at(-1)?.end ?? 0;
}
