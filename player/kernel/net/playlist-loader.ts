import {
  type Destroyable,
  ErrorDetails,
  ErrorTypes,
  KEvents,
  PlaylistType,
  raiseError,
  StreamType,
} from "#player/base";
import type { LevelLoadedData } from "../bus/kernel-events.ts";
import type { KernelContext } from "../context/kernel-context.ts";
import { readHlsManifest } from "../source/hls-manifest.ts";
import { PlaylistLevel } from "../source/level.ts";
import { M3u8Parser } from "../source/m3u8-parser.ts";
import { DownloadStatus } from "./download-report.ts";
import { HttpLoader } from "./http-loader.ts";
import { reportDownload, reportRetry } from "./report-request.ts";
import type { LoaderContext, LoaderStats, ResponseBody } from "./request.ts";
import { settingsFor } from "./surroundings.ts";

const TAG = "playlist-loader";

/** Characters of an answer that is no playlist, for the error to show. */
const SHOWN_TEXT = 100;
/** Bytes in which the index of an MP4 would be looked for. */
const INDEX_SIZE = 2048;
const DEFAULT_TARGET_SEC = 2;

/** A request for a playlist, or for what a playlist lacks. */
export interface PlaylistRequest extends LoaderContext {
  type: PlaylistType;
}

/** What each kind of playlist is for, and what its loss means: only subtitles can be done without. */
const kinds = {
  [PlaylistType.MANIFEST]: {
    stream: StreamType.MAIN,
    failure: ErrorDetails.MANIFEST_LOAD_ERROR,
    isFatal: true,
  },
  [PlaylistType.LEVEL]: {
    stream: StreamType.MAIN,
    failure: ErrorDetails.LEVEL_LOAD_ERROR,
    isFatal: true,
  },
  [PlaylistType.AUDIO_TRACK]: {
    stream: StreamType.AUDIO,
    failure: ErrorDetails.AUDIO_TRACK_LOAD_ERROR,
    isFatal: true,
  },
  [PlaylistType.SUBTITLE_TRACK]: {
    stream: StreamType.SUBTITLE,
    failure: ErrorDetails.SUBTITLE_TRACK_LOAD_ERROR,
    isFatal: false,
  },
};

/** Fetches playlists, one of each kind at a time, and announces what they say. */
export class PlaylistLoader implements Destroyable {
  private readonly running = new Map<PlaylistType, HttpLoader>();
  private isDestroyed = false;

  constructor(private readonly context: KernelContext) {}

  /** Answers false when the same playlist is on its way already. */
  load(request: PlaylistRequest): boolean {
    const { config, logger, timer } = this.context;
    const { type } = request;
    logger.i(TAG, "Loading playlist of type", type, "level:", request.level, "id:", request.id);
    const before = this.running.get(type);
    const { url, urlBeforePreprocess = url, level } = before?.context ?? {};
    // Two levels may share one playlist, with different sounds.
    if (urlBeforePreprocess === request.url && level === request.level) {
      logger.i(TAG, "playlist request ongoing");
      return false;
    }
    if (before) {
      logger.w(TAG, "aborting previous loader for type:", type);
      before.abort();
    }
    const loader = new HttpLoader(logger, timer);
    this.running.set(type, loader);
    if (config.preprocessUrl?.manifest) {
      logger.i(TAG, "preprocessUrl manifest");
      request.urlBeforePreprocess = request.url;
      request.url = config.preprocessUrl.manifest(request.url);
    }
    logger.v(TAG, "Calling internal loader delegate for URL:", request.url);
    loader.load(
      request,
      {
        onLoad: (_, stats) => reportRetry(this.context, stats, "manifest: "),
        onEnd: (_, data, stats) => this.onEnd(request, data, stats),
        onError: (_, stats) => this.onError(request, stats),
        onAbort: (_, stats) => reportDownload(this.context, DownloadStatus.ABORT, request, stats),
      },
      settingsFor(
        this.context,
        type === PlaylistType.MANIFEST ? "manifest" : "level",
        kinds[type].stream,
      ),
    );
    return true;
  }

  destroy(): void {
    this.isDestroyed = true;
    for (const loader of this.running.values()) loader.destroy();
    this.running.clear();
  }

  private onEnd(request: PlaylistRequest, data: ResponseBody, stats: LoaderStats): void {
    reportDownload(this.context, DownloadStatus.SUCCESS, request, stats);
    this.running.delete(request.type);
    if (request.isSidxRequest) {
      this.fail(request, stats, ErrorTypes.OTHER_ERROR, ErrorDetails.UNSUPPORTED, "unsupport sidx");
    } else if (typeof data === "string") this.read(request, data, stats);
    else this.refuse(request, stats, 'expected responseType of "text" for PlaylistLoader');
  }

  private read(request: PlaylistRequest, text: string, stats: LoaderStats): void {
    const { evt, logger } = this.context;
    const isPart = request.rangeStart !== undefined;
    if (!text.startsWith("#EXTM3U")) {
      if (isPart && request.levelDetails && text.includes("#EXTINF:"))
        this.readLevel(request, text, stats, true);
      else if (isPart && text.trim() === "") {
        logger.i(TAG, "emit empty. rangestart:", request.rangeStart, "response is empty.");
        this.announceNothingNew(request, stats);
      } else this.refuse(request, stats, `no EXTM3U delimiter.${text.slice(0, SHOWN_TEXT)}`);
      return;
    }
    if (/#EXTINF:|#EXT-X-TARGETDURATION:/.test(text)) {
      this.readLevel(request, text, stats, false);
      return;
    }
    if (kinds[request.type].stream !== StreamType.MAIN) {
      // Taken for the source's own, it would load all anew, this list included.
      this.refuse(request, stats, "a track's playlist is a manifest");
      return;
    }
    logger.i(TAG, "handle master play list");
    const manifest = readHlsManifest(text, baseOf(request));
    logger.i(TAG, "hls mainfest", manifest);
    if (manifest) evt.emit(KEvents.HLS_MANIFEST_PARSED, manifest);
    else this.refuse(request, stats, "no level found in manifest");
  }

  /** With `isPart` the text goes on where the playlist ended before. */
  private readLevel(
    request: PlaylistRequest,
    text: string,
    stats: LoaderStats,
    isPart: boolean,
  ): void {
    const { evt, logger } = this.context;
    const { type, levelDetails: known } = request;
    const id = request.id ?? 0;
    const index = request.level ?? id;
    logger.i(TAG, "handle track or level play list. id:", id, "type:", type, "level:", index);
    const firstSN = isPart && known ? known.endSN + 1 : 0;
    const { stream } = kinds[type];
    const details = M3u8Parser.parseLevelPlaylist(
      logger,
      text,
      baseOf(request),
      index,
      stream,
      id,
      firstSN,
    );
    if (known) known.http416 = 0;
    if (isPart) details.startSN = firstSN;
    details.size = text.length;
    details.partOfData = isPart;
    this.logTimeShift(request, details);
    if (type === PlaylistType.MANIFEST) {
      logger.i(TAG, "hls mainfest. track/level");
      evt.emit(KEvents.HLS_MANIFEST_PARSED, { levels: [details], def: 0 });
      // Whoever heard of it may have given the source up.
      if (this.isDestroyed) return;
    }
    if (details.needSidxRanges && details.initSegment) {
      this.loadIndex(request, details);
      return;
    }
    request.levelDetails = details;
    if (!details.targetduration && !isPart) this.refuse(request, stats, "invalid target duration.");
    else if (type !== PlaylistType.MANIFEST)
      announceLevel(this.context, stream, { details, level: index, stats });
  }

  /** MP4 fragments without an initialisation segment have an index in front, which we can't read. */
  private loadIndex({ type, level, id }: PlaylistRequest, levelDetails: PlaylistLevel): void {
    const { config, logger } = this.context;
    let url = levelDetails.initSegment?.url ?? "";
    if (config.preprocessUrl?.stream) {
      logger.i(TAG, "preprocessUrl stream sidx");
      url = config.preprocessUrl.stream(url);
    }
    this.load({
      url,
      type,
      level,
      id,
      levelDetails,
      headers: config.headers,
      rangeStart: 0,
      rangeEnd: INDEX_SIZE,
      responseType: "arraybuffer",
      isSidxRequest: true,
    });
  }

  private announceNothingNew(request: PlaylistRequest, stats: LoaderStats): void {
    const details = new PlaylistLevel("");
    details.targetduration = request.levelDetails?.targetduration ?? DEFAULT_TARGET_SEC;
    details.endSN = request.levelDetails?.endSN ?? 0;
    announceLevel(this.context, StreamType.MAIN, { details, level: request.level ?? 0, stats });
  }

  private logTimeShift(
    { liveShiftVesk2Params: params }: PlaylistRequest,
    { fragments }: PlaylistLevel,
  ): void {
    const { logger } = this.context;
    const [first] = fragments;
    if (!params || !first?.programDateTime) return;
    const { paramName, time, seqId } = params;
    const answer = { res: first.programDateTime, sn: first.sn, cnt: fragments.length };
    if (paramName === "seqId") logger.i(TAG, "liveshift vesk2 m3u8 response. req:", seqId, answer);
    else {
      const diff = time - first.programDateTime;
      logger.w(TAG, "liveshift vesk2 m3u8 response. req:", time, { ...answer, diff });
    }
  }

  private onError(request: PlaylistRequest, stats: LoaderStats): void {
    const { context } = this;
    const { type, levelDetails, rangeStart } = request;
    context.logger.i(TAG, `A network error occured while loading a ${type}-type playlist`);
    reportDownload(context, DownloadStatus.FAIL, request, stats);
    if (!stats.fatal) return;
    this.running.get(type)?.destroy();
    this.running.delete(type);
    if (rangeStart !== undefined && stats.code === 416) {
      context.logger.i(TAG, "emit empty. level 416");
      if (levelDetails) levelDetails.http416++;
      this.announceNothingNew(request, stats);
      return;
    }
    this.fail(request, stats, ErrorTypes.NETWORK_ERROR, kinds[type].failure, stats.errMessage);
  }

  /** The answer is no playlist that can be played. */
  private refuse(request: PlaylistRequest, stats: LoaderStats, reason: string): void {
    const { MANIFEST_PARSING_ERROR } = ErrorDetails;
    this.fail(request, stats, ErrorTypes.NETWORK_ERROR, MANIFEST_PARSING_ERROR, reason);
  }

  private fail(
    { type: playlist, url }: PlaylistRequest,
    { code: statusCode }: LoaderStats,
    type: ErrorTypes,
    details: ErrorDetails,
    reason: string,
  ): void {
    const { isFatal: fatal, stream } = kinds[playlist];
    raiseError(this.context.evt, type, details, reason, { fatal, url, statusCode, stream });
  }
}

export function announceLevel(
  { evt }: KernelContext,
  stream: StreamType,
  loaded: LevelLoadedData,
): void {
  if (stream === StreamType.AUDIO) evt.emit(KEvents.AUDIO_TRACK_LOADED, loaded);
  else if (stream === StreamType.SUBTITLE) evt.emit(KEvents.SUBTITLE_TRACK_LOADED, loaded);
  else evt.emit(KEvents.LEVEL_LOADED, loaded);
}

/** Addresses inside a playlist are relative to where it really came from. */
function baseOf({ url, urlBeforePreprocess, responseUrl }: PlaylistRequest): string {
  if (urlBeforePreprocess) return urlBeforePreprocess;
  return !responseUrl || responseUrl.startsWith("data:") ? url : responseUrl;
}
