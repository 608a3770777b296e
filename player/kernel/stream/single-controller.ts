import type { Logger } from "#logging";
import {
  AbstractDestroyable,
  Decoder,
  EngineConstants,
  ErrorDetails,
  ErrorTypes,
  KEvents,
  MediaBox,
  raiseError,
  StreamType,
} from "#player/base";
import { KeyframeIndex } from "#player/pipeline";
import { SingleAbr } from "../abr/single-abr.ts";
import type { LevelSwitchData } from "../bus/kernel-events.ts";
import type { KernelContext } from "../context/kernel-context.ts";
import { isLiveFlv } from "../context/live-flv.ts";
import { buildDownloadReport, DownloadStatus } from "../net/download-report.ts";
import { buildFlvLiveUrl } from "../net/flv-live-url.ts";
import { reportRetry } from "../net/report-request.ts";
import type { LoaderContext, LoaderStats } from "../net/request.ts";
import { parseMime } from "../source/box.ts";
import { Fragment } from "../source/fragment.ts";
import { DemuxFeeder } from "./demux-feeder.ts";
import type { EntrySearch, SearchStep } from "./entry-search.ts";
import type { Feeder } from "./feeder.ts";
import { FileEntries } from "./file-entries.ts";
import { FileFacts } from "./file-facts.ts";
import { FlvEntryCheck, type Place } from "./flv-mark-reader.ts";
import { FlvSplice } from "./flv-splice.ts";
import { FlvSwitchPoints } from "./flv-switch-points.ts";
import { MediaLoader } from "./media-loader.ts";
import type { SourceController } from "./source-controller.ts";
import { YuvSource } from "./yuv-source.ts";

const TAG = "single";

/** How the next bytes follow those before; after a break the clock of the stream begins anew. */
type Join = "apart" | "seamless" | "broken";

/** Loads a source that is one stream of bytes: a file, or a live FLV stream. */
export class SingleController extends AbstractDestroyable implements SourceController {
  readonly loader: MediaLoader;
  /** Another file may need another one. */
  feeder: Feeder;
  private readonly logger: Logger;
  /** Of the stream that comes now. */
  private switchPoints: FlvSwitchPoints;
  private abr: SingleAbr | undefined;
  /** Media time in seconds at which the data of the current request begin. */
  private syncTime = 0;
  private join: Join = "apart";
  private phase: "idle" | "loading" | "destroyed" = "idle";
  /** A live stream was connected again, and has not come to where it broke off. */
  private splice: { sequel: FlvSplice; onBack(): void } | undefined;
  private readonly facts: FileFacts;
  readonly entries: FileEntries;
  /** A seek whose place in the file is being looked for. */
  private search: { steps: EntrySearch; sec: number } | undefined;
  /** A seek that has led to where an FLV file lists a key picture, which nobody has seen yet. */
  private entering: { check: FlvEntryCheck; sec: number; keyframeOnly: boolean } | undefined;

  constructor(private readonly context: KernelContext) {
    super();
    this.logger = context.logger;
    this.logger.i(TAG, "constructor");
    this.switchPoints = new FlvSwitchPoints(context);
    this.loader = new MediaLoader(
      {
        onLoad: (_, stats) => reportRetry(context, stats),
        onConnect: (request, stats) => this.onConnect(request, stats),
        onProgress: (request, chunk, stats) => this.onChunk(request, chunk, stats),
        onRangeEnd: (request, stats) => this.report(DownloadStatus.SUCCESS, request, stats),
        onEnd: (request, _data, stats) => this.onEnd(request, stats),
        onAbort: (request, stats) => this.report(DownloadStatus.ABORT, request, stats),
        onError: (request, stats) => this.onError(request, stats),
      },
      context,
    );
    this.feeder = this.createFeeder();
    this.entries = new FileEntries(context, this.loader);
    this.facts = new FileFacts(context, this);
    this.owned.push(this.loader, this.entries, this.facts);
  }

  /** Responses may be far ahead of what the pipeline has made of them. */
  get loadedUntil(): number | undefined {
    const position = this.loader.nextPosition;
    return this.context.stat.keyframes.findLast((entry) => entry.position <= position)?.time;
  }

  init(): void {
    if (this.abr) return;
    const { context } = this;
    this.abr = new SingleAbr(context);
    this.owned.push(this.abr);
    context.lctx.currentIdx = this.abr.init();
    if (context.lctx.levels.length > 0)
      context.evt.emit(KEvents.MANIFEST_PARSED, { levels: [], currentLevel: 0, auto: false });
  }

  loadSource(): void {
    const { evt, lctx } = this.context;
    const { current } = lctx;
    if (current) {
      this.load(this.addressFor(current.currentUrl), this.abr?.currentLevel);
      return;
    }
    const reason = "manifest parse error. core: mse.";
    raiseError(evt, ErrorTypes.OTHER_ERROR, ErrorDetails.MANIFEST_PARSING_ERROR, reason);
  }

  seek(sec: number, keyframeOnly = false, inBuffer = false): void {
    const { context, logger } = this;
    logger.i(TAG, "seek: ", sec, keyframeOnly, inBuffer);
    // Where pictures are decoded here, they come anew from the start if there is no other entry.
    const isStart =
      sec < EngineConstants.SEEK_TOLERANCE_SEC || context.stat.decoder === Decoder.wasm;
    const wanted = this.facts.seeksToStartOnly ? 0 : sec;
    let target = KeyframeIndex.getPosByTime(context.stat.keyframes, wanted);
    if (!target && isStart) target = { time: 0, position: 0 };
    if (!target || inBuffer) {
      logger.w(TAG, "no keyframe index");
      raiseError(context.evt, ErrorTypes.MEDIA_ERROR, ErrorDetails.CANNOT_SEEK, "can not seek", {
        fatal: false,
      });
      return;
    }
    const steps = this.entries.searchFrom(target, wanted, this.switchPoints.passed);
    this.search = steps && { steps, sec };
    if (steps) this.searchOn(steps.next());
    else this.enter(target, sec, keyframeOnly);
  }

  private enter(target: Place, sec: number, keyframeOnly: boolean): void {
    const { context } = this;
    const { box, keyframes } = context.stat;
    const isListed = box === MediaBox.flv && target.position > 0 && keyframes.includes(target);
    this.entering = isListed
      ? { check: new FlvEntryCheck(this.logger), sec, keyframeOnly }
      : undefined;
    this.loader.seek(target);
    this.syncTime = target.time;
    this.feeder.reset(true);
    this.switchPoints.jump(target.position);
    const shown = keyframeOnly ? target.time : Math.max(0, sec);
    // Without media the element may yet forget where it was set to.
    if (shown !== context.currentTime || context.video.readyState === 0)
      context.evt.emit(KEvents.VIDEO_SEEK, { sec: shown });
  }

  private searchOn(step: SearchStep | undefined): void {
    const { search } = this;
    if (!search || !step) return;
    if ("entry" in step) {
      this.search = undefined;
      // There may be a later key picture, so nobody is led to this one.
      if (step.entry) this.enter(step.entry, search.sec, false);
      else this.goBack();
      return;
    }
    this.logger.i(TAG, "look for an entry at", step.position);
    this.loader.seek({ position: step.position, time: search.sec });
    this.feeder.reset(true);
  }

  /** A seek has led nowhere: the film plays on where it was. */
  private goBack(): void {
    const { context, entries, logger, switchPoints } = this;
    logger.w(TAG, "no entry found");
    context.evt.emit(KEvents.VIDEO_SEEK, {});
    const { currentTime } = context;
    this.enter(entries.findPassed(switchPoints.passed, currentTime), currentTime, false);
  }

  setCurrentLevel(index: number): void {
    const { abr, context, logger } = this;
    const isNew = abr !== undefined && (index !== abr.currentLevel || context.lctx.abr);
    logger.i(TAG, "set currentLevel ", index, ". verify: ", isNew, " ready: ", abr !== undefined);
    if (index < 0) return;
    if (isNew) this.switchByReload(index);
    // Another one was to follow.
    else if (index !== abr?.nextLevel) this.setNextLevel(index);
  }

  setManualNextLevel(index: number): void {
    this.logger.i(TAG, "set manual nextLevel ", index);
    this.setNextLevel(index);
  }

  /** Another level is announced when it begins, at a key frame. */
  setNextLevel(index: number): void {
    const { abr, context } = this;
    if (!abr) return;
    const { currentIdx: prevLevel } = context.lctx;
    abr.nextLevel = index;
    if (index !== -1 && index !== prevLevel) return;
    const change = { level: index, prevLevel, time: context.currentTime };
    this.announceSwitch({ ...change, smooth: true, auto: index === -1 });
  }

  setAudioTrack(): void {}

  setSubtitleTrack(): void {}

  setDownloadEnabled(enabled = true): void {
    if (!isLiveFlv(this.context.stat)) this.loader.setDownloadEnabled(enabled);
  }

  reconnect(onBack: () => void): void {
    const { abr, context, switchPoints } = this;
    const { resumption } = switchPoints;
    if (!abr || !resumption) return;
    const { end, lastKey } = resumption;
    this.splice = { sequel: new FlvSplice(this.logger, end, lastKey), onBack };
    this.request(abr.getRequestUrl(context.lctx.currentIdx, lastKey));
  }

  /** Other addresses of a single source are left to the recovery rules. */
  nextBackup(): boolean {
    return false;
  }

  onAbrLevelsUpdated(): void {
    this.abr?.onAbrLevelsUpdated();
  }

  override destroy(): void {
    this.logger.i(TAG, "destroy");
    this.phase = "destroyed";
    super.destroy();
    this.feeder.destroy();
  }

  private createFeeder(): Feeder {
    this.logger.i(TAG, "init mux");
    const Source = this.context.stat.box === MediaBox.yuv ? YuvSource : DemuxFeeder;
    const feeder = new Source(this.context, StreamType.MAIN);
    feeder.init();
    return feeder;
  }

  private addressFor(url: string): string {
    const { config, stat } = this.context;
    if (!isLiveFlv(stat)) return url;
    return buildFlvLiveUrl(url, config.defaultSpts, config.videoEnabled === false);
  }

  private load(url: string, level = 0): void {
    // Whoever heard of the last step may have ended it all.
    if (this.phase === "destroyed") return;
    const { context, syncTime } = this;
    const { evt, lctx, stat } = context;
    this.phase = "loading";
    this.search = undefined;
    this.entering = undefined;
    // Another stream has taken the place of the one that broke off.
    this.splice?.onBack();
    this.splice = undefined;
    this.abr?.onLevelLoad(level);
    lctx.currentIdx = level;
    lctx.nextIdx = level;
    stat.audioCodec ||= lctx.current?.audioCodec ?? "";
    evt.emit(KEvents.NEW_SOURCE, { sync: syncTime });
    stat.keyframes = [];
    const fileName = lctx.current?.fileName;
    const suffix = /\.[^./\\?#]+(?=$|[?#])/.exec((fileName || url).toLowerCase())?.[0];
    if (suffix) this.feeder.updateSuffix(suffix);
    this.request(url);
  }

  private request(url: string): void {
    const { config, lctx, stat } = this.context;
    const frag = new Fragment();
    frag.start = this.syncTime;
    this.loader.load({
      url,
      type: "frag",
      responseType: "arraybuffer",
      frag,
      fileName: lctx.current?.fileName,
      credentials: config.credentials,
      headers: config.headers,
      preferNative: stat.preferNativeLoader,
    });
  }

  private onChunk(
    request: LoaderContext,
    received: Uint8Array<ArrayBuffer>,
    stats: LoaderStats,
  ): void {
    const { abr, context } = this;
    abr?.onLoaderChunk(received.byteLength);
    if (this.search) {
      this.searchOn(this.search.steps.append(received));
      return;
    }
    const { entering } = this;
    const isEntry = entering?.check.append(received);
    if (isEntry !== undefined) this.entering = undefined;
    if (entering && isEntry === false) {
      this.logger.w(TAG, "the file's list of key pictures is wrong");
      this.entries.forgetList();
      this.seek(entering.sec, entering.keyframeOnly);
      return;
    }
    const chunk = this.splice ? this.goOn(this.splice, request, received, stats) : received;
    if (!chunk) return;
    const next = this.switchPoints.find(request.url, chunk, abr);
    if (next === "misaligned") {
      this.switchByReload(context.lctx.currentIdx, true);
      context.stat.flvAbrNotAligned = true;
      return;
    }
    if (next) {
      const { level, prevLevel, auto, timestamp } = next;
      this.syncTime = context.streamTime.getLocalTime(timestamp / 1000) ?? 0;
      const time = this.syncTime || context.currentTime;
      this.announceSwitch({ level, prevLevel, auto, time, smooth: true });
      // Whoever heard of it may have given the source up.
      if (this.phase === "destroyed") return;
    }
    const data = this.switchPoints.complete(next ? chunk.subarray(0, next.pos) : chunk);
    const follows = {
      remuxContiguous: this.join === "seamless",
      discontinuity: this.join === "broken",
    };
    if (this.join === "broken") this.join = "apart";
    const part = { context: request, data, stats, ...follows, progress: true };
    if (!next) {
      this.feeder.onFragProgress(part);
      return;
    }
    // The stream goes on with another level, from this key picture.
    this.join = "seamless";
    this.feeder.onFragLoaded(part);
    this.switchPoints = new FlvSwitchPoints(context, next.auto);
    this.load(next.url, next.level);
  }

  /** Answers the first bytes that are new after a break. */
  private goOn(
    { sequel, onBack }: NonNullable<SingleController["splice"]>,
    request: LoaderContext,
    received: Uint8Array<ArrayBuffer>,
    stats: LoaderStats,
  ): Uint8Array<ArrayBuffer> | undefined {
    const found = sequel.append(received);
    if (!found) return undefined;
    this.logger.i(TAG, "live stream goes on. seamless:", found.isSeamless);
    this.splice = undefined;
    if (!found.isSeamless) {
      this.feeder.onFragLoaded({ context: request, stats, progress: true });
      this.switchPoints = new FlvSwitchPoints(this.context);
      this.join = "seamless";
    }
    onBack();
    return found.bytes;
  }

  /** As a fallback it loads the level anew that has just been switched to. */
  private switchByReload(index: number, isFallback = false): void {
    const { abr, context, feeder, loader, logger } = this;
    const { lctx } = context;
    logger.i(TAG, "set _currentLevel value: ", index, isFallback, abr !== undefined);
    if (!abr) return;
    const prevLevel = lctx.currentIdx;
    const isSmooth = !isFallback && !lctx.isLevelSwitchWithLoad(index);
    if (!isFallback) abr.currentLevel = index;
    const level = lctx.levels[abr.currentLevel];
    if (!level) return;
    const { startFromSec } = context.stat;
    const time = startFromSec >= 0 ? startFromSec : context.currentTime;
    const change = { level: abr.currentLevel, prevLevel, time, auto: false };
    if (isSmooth) {
      this.announceSwitch({ ...change, smooth: true });
      return;
    }
    this.switchPoints = new FlvSwitchPoints(context);
    this.join = "broken";
    this.syncTime = time;
    this.announceSwitch({ ...change, smooth: false, ...(isFallback && { fallback: true }) });
    if (this.phase === "destroyed") return;
    if (context.isSwitchLevelByReload) {
      this.syncTime = 0;
      feeder.destroy();
      this.feeder = this.createFeeder();
      loader.reset();
      this.facts.reset();
      this.entries.reset();
    } else feeder.reset(true);
    if (this.phase === "loading") this.load(this.addressFor(level.currentUrl), abr.currentLevel);
  }

  private onConnect(request: LoaderContext, stats: LoaderStats): void {
    const { evt, stat } = this.context;
    const { contentLength, contentTotalLength } = stats;
    const headers = request.responseHeader;
    if (stat.box === MediaBox.unknown) stat.box = parseMime(`${headers?.["content-type"]}`).box;
    this.facts.onAnswer(stats);
    this.logger.i(TAG, "on connect.", { contentLength, contentTotalLength });
    evt.emit(KEvents.MEDIA_CONNECTED, { headers });
    this.report(DownloadStatus.CONNECTED, request, stats);
  }

  private onError(request: LoaderContext, stats: LoaderStats): void {
    const { evt, stat } = this.context;
    this.report(DownloadStatus.FAIL, request, stats);
    const { code: statusCode, errMessage, fatal } = stats;
    const where = { statusCode, url: request.url };
    if (!fatal) return;
    if (stat.isOver) {
      this.feeder.onFragLoaded({ context: request, stats, progress: true });
      this.facts.end();
      return;
    }
    raiseError(evt, ErrorTypes.NETWORK_ERROR, ErrorDetails.LOAD_ERROR, errMessage, where);
  }

  private onEnd(request: LoaderContext, stats: LoaderStats): void {
    const { config, evt, stat } = this.context;
    if (config.flvLoadEndError && stat.box === MediaBox.flv && this.facts.isLive) {
      const where = { statusCode: stats.code, url: request.url };
      const { LIVE_DISCONNECTED_ERROR } = ErrorDetails;
      const reason = "flv live load end";
      raiseError(evt, ErrorTypes.NETWORK_ERROR, LIVE_DISCONNECTED_ERROR, reason, where);
      return;
    }
    if (this.search) {
      this.report(DownloadStatus.SUCCESS, request, stats);
      this.searchOn(this.search.steps.end());
      return;
    }
    this.feeder.onFragLoaded({ context: request, stats, remuxContiguous: false, progress: true });
    this.report(DownloadStatus.SUCCESS, request, stats);
    this.facts.end();
  }

  private report(status: DownloadStatus, request: LoaderContext, stats: LoaderStats): void {
    const { evt, lctx } = this.context;
    const report = buildDownloadReport(status, request, stats, lctx.current?.qualityType);
    if (status === DownloadStatus.SUCCESS) this.abr?.onDownload(report);
    evt.emit(KEvents.DOWNLOAD, report);
  }

  private announceSwitch(change: Omit<LevelSwitchData, "id">): void {
    this.context.evt.emit(KEvents.LEVEL_SWITCHING, { id: 0, ...change });
  }
}
