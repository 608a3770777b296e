import type { Logger } from "#logging";
import {
  AbstractDestroyable,
  ErrorDetails,
  ErrorTypes,
  KEvents,
  LiveShiftType,
  raiseError,
  StreamType,
} from "#player/base";
import type { Arrival } from "../abr/arrival.ts";
import type { KernelEvents, TrackTimeRange } from "../bus/kernel-events.ts";
import type { KernelContext } from "../context/kernel-context.ts";
import type { LoaderContext, LoaderStats } from "../net/request.ts";
import { detourAfter, HTTP_NOT_FOUND, hasBackup } from "../net/surroundings.ts";
import { findFragmentIndex } from "../source/find-fragment.ts";
import { type Fragment, INIT_SEGMENT } from "../source/fragment.ts";
import { type Level, PlaylistLevel } from "../source/level.ts";
import { FragmentCursor } from "./fragment-cursor.ts";
import { FragmentLoader, type FragmentPart } from "./fragment-loader.ts";
import { chainFragmentTimes, timesOf, updateFragmentTiming } from "./level-helper.ts";
import { MultipartFeeder } from "./multipart-feeder.ts";
import type { TrackStream } from "./track-stream.ts";

const TAG = "stream-media";

/** Seconds of a playlist that says nothing about the length of its fragments. */
const DEFAULT_TARGET_SEC = 5;

/** Where another level takes over from the fragments of the one before. */
interface SwitchPoint {
  position: number;
  /** What the old level has there: the new one takes its times. */
  frag: Fragment;
  sec: number;
}

type Phase =
  /** The next fragment can be asked for. */
  | "ready"
  /** One is on its way, from its request until it is parsed. */
  | "loading"
  /** So it is, and its owner wants no more after it. */
  | "finishing"
  /** The owner wants no more. */
  | "held"
  | "destroyed";

/** What the next fragment is to the one before. */
type Joint =
  /** Another one of the same stream. */
  | "successor"
  /** The first of a stream. */
  | "opening"
  /** The first of a stream, which goes on where the level before has ended. */
  | "takeover";

/**
 * Loads one track of a playlist, fragment after fragment: the main one, or sound that comes apart
 * from it. The next fragment is asked for when the one before is parsed.
 */
export class StreamMedia extends AbstractDestroyable implements TrackStream {
  /** Of the last request that has ended well. */
  loadedUrl = "";
  private readonly logger: Logger;
  private cursor = new FragmentCursor();
  private readonly loader: FragmentLoader;
  private readonly feeder: MultipartFeeder;
  /** Where the first of several failures in a row happened. */
  private failedAt: number | undefined;
  /** Missing fragments since the last one that came. */
  private failedSec = 0;
  private phase: Phase = "ready";
  private joint: Joint = "opening";
  /** The last fragment that took over from another level. */
  private takingOver: Fragment | undefined;
  private switchPoint: SwitchPoint | undefined;
  /** The time, in seconds, whose picture the next fragment has to show. */
  private entry: number | undefined;
  /**
   * The time in seconds up to which the level stays: another one that took over on the way there would
   * have to go back as well, again and again.
   */
  private keptUntil = 0;
  /** What was left for the present level, between two fragments. */
  private levelBefore: PlaylistLevel | undefined;

  constructor(
    private readonly context: KernelContext,
    readonly type: typeof StreamType.MAIN | typeof StreamType.AUDIO,
    index: number,
    /** For sound that comes apart. */
    private readonly pictures: () => StreamMedia | undefined = () => undefined,
  ) {
    super();
    const { evt, lctx, logger } = context;
    this.logger = logger;
    logger.i(TAG, `[${type}] constructor`);
    lctx.setLevelIdx(index, type);
    lctx.setNextIdx(index, type);
    this.loader = new FragmentLoader(context, type, (frag) => this.levelOf(frag), {
      onPart: (part) => this.push(part),
      onLoaded: (frag, { url }) => {
        const level = this.levelOf(frag);
        if (level) level.hasBroughtMedia = true;
        // All levels change their host together.
        if (frag.sn !== INIT_SEGMENT) for (const each of this.levels) each.noteMedia();
        this.loadedUrl = url;
        this.failedAt = undefined;
        this.failedSec = 0;
      },
      onFailed: (frag, request, stats) => this.onFailed(frag, request, stats),
    });
    this.feeder = new MultipartFeeder(context, type, (sec) => this.enterEarlier(sec));
    this.feeder.init();
    this.owned.push(
      this.loader,
      this.feeder,
      evt.as("stream").on(KEvents.PARSED_DATA, (data) => this.onParsed(data)),
      evt.as("follow-up").on(KEvents.LOAD_END, () => this.onPictures()),
      evt.as("follow-up").on(KEvents.HLS_KEY_LOADED, ({ frag }) => this.loader.onKey(frag)),
    );
  }

  get levels(): readonly Level[] {
    const { lctx } = this.context;
    return this.type === StreamType.AUDIO ? lctx.audioTracks : lctx.levels;
  }

  get level(): PlaylistLevel | undefined {
    return asPlaylist(this.levels[this.index]);
  }

  get index(): number {
    return this.context.lctx.getLevelIdx(this.type);
  }

  /** Whether its list tells where to load that time. One that was kept may have ended before it. */
  knows(sec: number): boolean {
    const { cursor, level } = this;
    if (!level?.hasFrag) return false;
    return !cursor.isTakingOver || findFragmentIndex(level.fragments, sec) >= 0;
  }

  /** How far the download has come. */
  get lastLoadedFrag(): Fragment | undefined {
    return this.level && this.cursor.frontier(this.level, this.loader.isLoading);
  }

  /** Where the next fragment takes over, in seconds. */
  get nextSec(): number {
    const { cursor, level } = this;
    if (!level) return 0;
    const next = level.fragments[cursor.position];
    return next ? startOf(next) : cursor.startIn(level);
  }

  get arrival(): Arrival | undefined {
    return this.loader.arrival;
  }

  /** The level has no fragments, or one of them can't be had. */
  get isStuck(): boolean {
    return this.level?.hasFrag !== true || this.failedAt !== undefined;
  }

  /** The fragments of the level have changed. */
  levelUpdated(load = true): void {
    const { level } = this;
    if (level?.hasFrag) {
      this.cursor.follow(level);
      this.feeder.totalDuration = level.totalduration;
    }
    if (load) this.loadNext();
  }

  /** Goes on from another time. With `keyframeOnly` the element moves to the start of a fragment. */
  seek(sec: number, keyframeOnly = false, moveElement = true): number {
    const { context, cursor, level, logger, type } = this;
    this.drop();
    this.setDownloadEnabled(true, false);
    this.keptUntil = 0;
    this.switchPoint = undefined;
    this.levelBefore = undefined;
    if (level?.hasFrag) cursor.seek(level, sec);
    const frag = level?.fragments[cursor.position];
    const { start = 0, url } = frag ?? {};
    logger.i(TAG, `[${type}]seek:`, sec, keyframeOnly, "idx:", cursor.position, { start, url });
    this.entry = keyframeOnly && start ? start : sec;
    if (moveElement) context.evt.emit(KEvents.VIDEO_SEEK, { sec: this.entry });
    this.loadNext();
    return sec;
  }

  /** The fragment under way comes again, in the level that is set next. */
  dropFragment(): void {
    const { cursor, level } = this;
    const position = cursor.position - 1;
    const frag = level?.fragments[position];
    this.goBackTo(position);
    if (frag && !level?.live) this.switchPoint = { position, frag, sec: frag.start };
  }

  /** What is on its way won't come: the next fragment has nothing to go on from. */
  drop(): void {
    this.loader.stop();
    this.feeder.reset(true);
    this.settle();
    this.breakOff();
  }

  /** Begins anew, from the first fragment. */
  reset(): void {
    this.logger.i(TAG, "reset type:", this.type, "frag num:", this.level?.fragments.length);
    this.cursor = new FragmentCursor();
    this.switchPoint = undefined;
    this.drop();
  }

  /** Drops what is under way. That, or what has failed, has to come again. */
  goBack(): void {
    if (this.isBusy) this.cursor.position--;
    this.cursor.position = this.failedAt ?? this.cursor.position;
    this.drop();
  }

  /**
   * Moves every level that can to its next address; answers false when the present one can't.
   * @param status what the host of the present one has answered
   */
  nextBackup(status?: number): boolean {
    this.logger.i(TAG, `[${this.type}]next backup.`);
    if (!hasBackup(this.level)) return false;
    this.goBack();
    this.leaveLive();
    const { knownHosts } = this.context.stat;
    for (const level of this.levels.filter(hasBackup)) level.leaveAddress(status, knownHosts);
    this.joint = "opening";
    return true;
  }

  setDownloadEnabled(enabled: boolean, load = true): void {
    const { phase } = this;
    if (!enabled) {
      if (phase === "ready") this.phase = "held";
      if (phase === "loading") this.phase = "finishing";
    } else if (phase === "held" || phase === "finishing") {
      this.phase = phase === "held" ? "ready" : "loading";
      if (load) this.loadNext();
    }
  }

  /** Changes the level at once. */
  setIndex(index: number): void {
    const { lctx } = this.context;
    this.logger.i(TAG, `[${this.type}]set index`, index);
    if (this.loader.isWaiting) {
      // Where nothing seeks, the new level goes on with the fragment that is dropped here.
      this.cursor.position--;
      this.settle();
    }
    this.loader.stop();
    // What is still made of the level before would come into the new one, and its end would cut that off.
    this.feeder.reset(false);
    this.leaveLive();
    this.joint = "opening";
    lctx.setLevelIdx(index, this.type);
    lctx.setNextIdx(index, this.type);
    this.switchPoint = undefined;
  }

  /** Changes the level between two fragments, as the automatic choice does. */
  setNext(index: number): void {
    this.logger.i(TAG, `[${this.type}]set next`, index);
    this.joint = "takeover";
    this.context.lctx.setNextIdx(index, this.type);
    // A playlist that came with the manifest is read before the next fragment is looked for.
    this.takeNextLevel();
  }

  /** Changes the level at a fragment soon after the playhead; what lies behind it is loaded anew. */
  set manualNext(index: number) {
    const { context, cursor, level, logger } = this;
    const { evt, lctx, currentTime } = context;
    const refuse = (reason: string) => {
      logger.i(TAG, `set nextLevel failed. ${reason}`);
      evt.emit(KEvents.LEVEL_SWITCH_FAILED, { reason: `set nextLevel failed. ${reason}` });
    };
    const fragments = level?.fragments ?? [];
    const ahead = (level?.targetduration || DEFAULT_TARGET_SEC) / 2;
    const position = 1 + findFragmentIndex(fragments, currentTime + ahead);
    if (position <= 0 || position >= fragments.length) {
      refuse("no frag");
      return;
    }
    if (position < cursor.position) {
      this.loader.stop();
      this.feeder.reset(false);
      this.settle();
      cursor.position = position;
    }
    this.joint = "opening";
    const prevLevel = lctx.currentIdx;
    lctx.nextIdx = index;
    const frag = fragments[cursor.position];
    if (!frag) {
      refuse(`no frag @${cursor.position}`);
      return;
    }
    const sec = startOf(frag);
    evt.emit(KEvents.LEVEL_SWITCHING, {
      id: 0,
      time: sec,
      level: index,
      smooth: true,
      auto: false,
      prevLevel,
    });
    if (this.switchPoint?.frag.sn !== frag.sn)
      this.switchPoint = { position: cursor.position, frag, sec };
    evt.emit(KEvents.BUFFER_CLEANING, { startSec: this.switchPoint?.sec ?? sec });
    this.loadNext();
  }

  override destroy(): void {
    this.logger.i(TAG, `[${this.type}]destroy`);
    this.phase = "destroyed";
    super.destroy();
  }

  private get isBusy(): boolean {
    return this.phase === "loading" || this.phase === "finishing";
  }

  /** Nothing is on its way any more. */
  private settle(): void {
    if (this.isBusy) this.phase = this.phase === "loading" ? "ready" : "held";
  }

  private breakOff(): void {
    if (this.joint === "takeover") this.joint = "opening";
  }

  private levelOf(frag: Fragment): PlaylistLevel | undefined {
    return asPlaylist(this.levels[frag.level]);
  }

  private takeNextLevel(): void {
    const { lctx } = this.context;
    const next = lctx.getNextIdx(this.type);
    if (next < 0 || next === this.index) return;
    this.levelBefore = this.level;
    this.leaveLive();
    lctx.setLevelIdx(next, this.type);
  }

  /** The playlist of another level or address will go on where this one has come to. */
  private leaveLive(): void {
    const { context, cursor, level } = this;
    const { liveShiftType, recordingType } = context.stat;
    if (!level?.live || !level.hasFrag || recordingType === LiveShiftType.VESK2) return;
    cursor.leave(level);
    // Nobody follows it any more. What time shift has gathered stays.
    if (liveShiftType === LiveShiftType.NONE) level.fragments = [];
  }

  private loadNext(): void {
    const { cursor } = this;
    // Whoever heard of the last step may have ended it all.
    if (this.phase === "destroyed") return;
    this.takeNextLevel();
    const { level } = this;
    if (!level) return;
    const missing = level.fragments[cursor.position];
    if (missing && this.phase === "ready" && cursor.passGap(level))
      this.leadOver(missing, level.fragments[cursor.position]);
    const frag = level.fragments[cursor.position];
    if (frag) this.alignSwitch(level, frag);
    if (this.phase !== "ready" || this.loader.isLoading) return;
    if (this.isAtEnd(level)) {
      this.finish();
      return;
    }
    if (!frag) return;
    if (typeof frag.sn === "number") cursor.position++;
    if (this.isOff) {
      this.skipTrack(level, frag);
      return;
    }
    this.phase = "loading";
    this.takingOver = this.joint === "takeover" ? frag : undefined;
    this.enter(level, frag);
    this.announceSource(frag);
    this.loader.load(frag);
  }

  /** The playhead gets over missing fragments by itself when it comes to them, but not from among them. */
  private leadOver(missing: Fragment, next: Fragment | undefined): void {
    const { evt, currentTime } = this.context;
    const { entry = currentTime } = this;
    this.breakOff();
    this.entry = undefined;
    if (next && entry >= missing.start && entry < next.start)
      evt.emit(KEvents.VIDEO_SEEK, { sec: next.start });
  }

  /** The first fragment after a jump, or of another level, may need those before it. */
  private enter(level: PlaylistLevel, frag: Fragment): void {
    const { context, entry = this.joint === "successor" ? undefined : frag.start } = this;
    this.entry = undefined;
    const hasPictures = this.type === StreamType.MAIN && context.lctx.hasVideo !== false;
    const isInside = followsOn(level.fragments, this.cursor.position - 1);
    if (entry !== undefined && hasPictures && isInside) this.feeder.enter(entry, frag);
  }

  /** Only the fragment before the one under way can show the picture; false when there is none. */
  private enterEarlier(sec: number): boolean {
    const { cursor, level, logger, type } = this;
    const position = cursor.position - 2;
    if (!level || !followsOn(level.fragments, position + 1)) return false;
    const { start = 0, duration = 0 } = level.fragments[position + 1] ?? {};
    this.keptUntil = Math.max(this.keptUntil, start + duration / 2);
    logger.i(TAG, `[${type}]no key frame for`, sec, "idx:", position);
    this.goBackTo(position);
    const old = this.levelBefore?.fragments[position];
    if (old) this.switchPoint = { position, frag: old, sec: old.start };
    this.entry = sec;
    this.loadNext();
    return true;
  }

  private goBackTo(position: number): void {
    this.drop();
    this.cursor.position = position;
  }

  /** The new level's fragment belongs where that of the old one lay. */
  private alignSwitch(level: PlaylistLevel, frag: Fragment): void {
    const { context, cursor, switchPoint } = this;
    if (!switchPoint || !context.config.adjustFragTime) return;
    const { position, frag: old } = switchPoint;
    if (position !== cursor.position) return;
    const times = timesOf(old);
    if (times) updateFragmentTiming(this.logger, level, frag, times);
    else frag.start = old.start;
  }

  private isAtEnd({ hasFrag, live, fragments }: PlaylistLevel): boolean {
    return hasFrag && !live && this.cursor.position >= fragments.length;
  }

  /** All has been read. */
  private finish(): void {
    const pictures = this.pictures();
    if (pictures) this.feeder.followPictures(pictures.feeder);
    else this.feeder.end();
  }

  /** There are more of them, or all. */
  private onPictures(): void {
    const { level } = this;
    if (this.pictures() && level && !this.isBusy && this.isAtEnd(level)) this.finish();
  }

  /** The caller wants no pictures, or no sound, and they come apart. */
  private get isOff(): boolean {
    const { config, stat } = this.context;
    if (this.type === StreamType.AUDIO) return config.audioEnabled === false;
    return stat.avSeparated && config.videoEnabled === false;
  }

  /** The other track plays alone, and its end is the end of both. */
  private skipTrack({ live }: PlaylistLevel, frag: Fragment): void {
    if (this.type === StreamType.MAIN && this.joint !== "successor")
      this.logger.i(TAG, "[main]mock load frag. video enabled false");
    this.announceSource(frag);
    if (!live) this.feeder.end();
  }

  private announceSource({ start }: Fragment): void {
    if (this.type !== StreamType.MAIN || this.joint === "successor") return;
    this.joint = "successor";
    this.context.evt.emit(KEvents.NEW_SOURCE, { sync: start });
  }

  private push({ request, frag, data, stats, progress }: FragmentPart): void {
    const { context, takingOver } = this;
    // A live stream goes on over what it misses, unless its sound would leave the pictures behind.
    const closesGaps = this.levelOf(frag)?.live === true && !context.stat.avSeparated;
    this.logger.v(TAG, "start demux");
    const part = {
      context: request,
      data,
      stats,
      progress,
      initData: frag.initSegment?.data,
      remuxContiguous: frag === takingOver || closesGaps,
      liveShiftOffset: context.isLiveShiftVesk2 ? this.shiftedStart(frag) : undefined,
    };
    if (progress) this.feeder.onFragProgress(part);
    else this.feeder.onFragLoaded(part);
  }

  /** Seconds since the programme began, when the playlist was asked for by time. */
  private shiftedStart({ start, programDateTime }: Fragment): number {
    const { liveStartTime } = this.context.stat;
    return programDateTime ? (programDateTime - liveStartTime) / 1000 : start;
  }

  private onParsed(data: KernelEvents["parsedData"]): void {
    const { expired, frag, trackType, info = {} } = data;
    if (expired) return;
    this.logger.i(TAG, `[${this.type}]parsed.`, frag?.sn);
    if (trackType !== this.type) this.onPictures();
    if (trackType !== this.type || !frag) return;
    this.settle();
    for (const range of Object.values(info)) this.correctTimes(frag, range);
    this.switchPoint = undefined;
    const { level } = this;
    if (level && this.isAtEnd(level)) this.finish();
    else if (this.type === StreamType.MAIN && level && this.nextSec >= this.keptUntil)
      this.context.evt.emit(KEvents.ABR_NEXT, { startSec: this.nextSec });
    this.loadNext();
  }

  /** Playlists round the length of their fragments. */
  private correctTimes(frag: Fragment, range: TrackTimeRange): void {
    const { context, logger } = this;
    const level = this.levelOf(frag);
    if (!level?.hasFrag || !range.endPTS || !range.endDTS) return;
    const keepsTimes =
      context.stat.liveShiftType !== LiveShiftType.NONE || !context.config.adjustFragTime;
    if (!keepsTimes) updateFragmentTiming(logger, level, frag, range);
    else if (level.live) chainFragmentTimes(logger, level, level.placeOf(frag.sn));
  }

  private onFailed(frag: Fragment, { url }: LoaderContext, stats: LoaderStats): void {
    const { context, cursor } = this;
    const { config, evt } = context;
    const level = this.levelOf(frag);
    this.settle();
    if (!level) return;
    this.breakOff();
    this.failedAt ??= Math.max(0, cursor.position - 1);
    this.failedSec += frag.duration ?? 0;
    const isTooMuch = config.maxFragFailSec > 0 && this.failedSec >= config.maxFragFailSec;
    const isMissing = stats.code === HTTP_NOT_FOUND && frag.sn !== INIT_SEGMENT;
    const isElsewhere = Number.isFinite(detourAfter(stats.code, this.type, context));
    const canSkip = isMissing && !isElsewhere && !isTooMuch && !this.isAtEnd(level);
    if (!canSkip) {
      const { errMessage, code: statusCode } = stats;
      const where = { statusCode, url, stream: this.type };
      raiseError(evt, ErrorTypes.NETWORK_ERROR, ErrorDetails.LOAD_ERROR, errMessage, where);
      return;
    }
    this.feeder.enterAnywhere();
    this.leadOver(frag, level.fragments[cursor.position]);
    this.loadNext();
  }
}

function asPlaylist(level: Level | undefined): PlaylistLevel | undefined {
  return level instanceof PlaylistLevel ? level : undefined;
}

/** Whether a fragment goes on with the pictures of the one before it. */
function followsOn(fragments: readonly Fragment[], position: number): boolean {
  const [before, frag] = [fragments[position - 1], fragments[position]];
  return before !== undefined && !before.isGap && before.cc === frag?.cc;
}

/** Where another stream can take over: after all that was found of the fragment's start. */
function startOf({ maxStartPTS, startPTS, start }: Fragment): number {
  return maxStartPTS || startPTS || start;
}
