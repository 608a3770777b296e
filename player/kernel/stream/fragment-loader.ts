import { concatBytes, type Destroyable, StreamType } from "#player/base";
import { decryptInitSegment } from "#player/pipeline";
import type { Arrival } from "../abr/arrival.ts";
import type { KernelContext } from "../context/kernel-context.ts";
import { DownloadStatus } from "../net/download-report.ts";
import { HttpLoader } from "../net/http-loader.ts";
import { KeyLoader } from "../net/key-loader.ts";
import { reportDownload, reportRetry } from "../net/report-request.ts";
import type {
  LoaderCallbacks,
  LoaderConfig,
  LoaderContext,
  LoaderStats,
  ResponseBody,
} from "../net/request.ts";
import { keepNativeLoader, mediaSettingsFor, settingsFor } from "../net/surroundings.ts";
import { type Fragment, INIT_SEGMENT } from "../source/fragment.ts";
import type { PlaylistLevel } from "../source/level.ts";

const TAG = "stream-media";

/** Some bytes of a fragment, or its end when there are none. */
export interface FragmentPart {
  request: LoaderContext;
  frag: Fragment;
  data?: Uint8Array<ArrayBuffer>;
  stats: LoaderStats;
  /** More of it follows. */
  progress: boolean;
}

/** What came before the fragment could be read, with the last part that did. */
interface PendingFragment {
  part: FragmentPart;
  chunks: Uint8Array<ArrayBuffer>[];
}

interface FragmentLoaderCallbacks {
  /** The part can be read: all that it needs is there. */
  onPart(part: FragmentPart): void;
  /** A fragment or an initialisation segment has arrived whole. */
  onLoaded(frag: Fragment, request: LoaderContext): void;
  /** There will be no further attempt. */
  onFailed(frag: Fragment, request: LoaderContext, stats: LoaderStats): void;
}

/** Fetches a fragment together with its initialisation segment and the keys of both. */
export class FragmentLoader implements Destroyable {
  private fragmentRequest: HttpLoader | undefined;
  /** Of its present attempt. */
  private stats: LoaderStats | undefined;
  /** Parts are handed on as they come, or gathered to the end. */
  private isStreamed = false;
  private initRequest: HttpLoader | undefined;
  private keys: KeyLoader | undefined;
  /** The fragment that is fetched, until another one is. */
  private wanted: Fragment | undefined;
  /** The initialisation segment as it came, until there is a key for it. */
  private locked: { init: Fragment; bytes: Uint8Array } | undefined;
  private pending: PendingFragment | undefined;
  private readonly settings: LoaderConfig;

  constructor(
    private readonly context: KernelContext,
    private readonly type: StreamType,
    private readonly levelOf: (frag: Fragment) => PlaylistLevel | undefined,
    private readonly callbacks: FragmentLoaderCallbacks,
  ) {
    this.settings = mediaSettingsFor(context, type);
  }

  get isLoading(): boolean {
    return this.fragmentRequest !== undefined;
  }

  /** Not all of the fragment has been handed on. */
  get isWaiting(): boolean {
    return this.isLoading || this.pending !== undefined;
  }

  /** How far the fragment has come, where that can be told. */
  get arrival(): Arrival | undefined {
    const { stats, wanted, isStreamed } = this;
    if (!this.isLoading || !stats?.tfirst || !wanted) return undefined;
    const { tstart: since, output: loaded, contentLength: total } = stats;
    return { since, loaded, total, duration: wanted.duration ?? 0, isStreamed };
  }

  load(frag: Fragment): void {
    const { logger } = this.context;
    const { initSegment } = frag;
    this.wanted = frag;
    this.loadKey(frag);
    if (initSegment && !initSegment.data) {
      logger.i(TAG, `[${this.type}]load init segment.`);
      this.initRequest?.destroy();
      this.initRequest = this.request(initSegment, false);
    }
    logger.i(TAG, `[${this.type}]load frag:`, frag.sn, "level:", frag.level);
    this.fragmentRequest?.destroy();
    this.stats = undefined;
    this.isStreamed = this.type === StreamType.MAIN && this.context.streamingMux;
    this.fragmentRequest = this.request(frag, true);
  }

  /** A key has come, perhaps for another stream. */
  onKey(owner: Fragment): void {
    const { wanted } = this;
    if (wanted && owner === wanted.initSegment) this.loadKey(wanted);
    this.release();
  }

  /** Drops what is under way. */
  stop(): void {
    this.fragmentRequest?.destroy();
    this.fragmentRequest = undefined;
    this.initRequest?.destroy();
    this.initRequest = undefined;
    this.keys?.stop();
    this.wanted = undefined;
    this.locked = undefined;
    this.pending = undefined;
  }

  destroy(): void {
    this.stop();
    this.keys?.destroy();
  }

  /** Mostly one key serves both. If not, that of the initialisation segment comes first. */
  private loadKey(frag: Fragment): void {
    const { context } = this;
    const { logger } = context;
    const owner = [frag.initSegment, frag].find((part) => part?.encrypted);
    if (!owner) return;
    logger.i(TAG, `[${this.type}]load key`, owner.sn);
    this.keys ??= new KeyLoader(context, settingsFor(context, "key", this.type));
    this.keys.load(owner);
  }

  private request(frag: Fragment, progress: boolean): HttpLoader {
    const { config, logger, stat, timer } = this.context;
    const { byteRangeStartOffset: rangeStart, byteRangeEndOffset: rangeEnd } = frag;
    const hasRange = Number.isFinite(rangeStart) && Number.isFinite(rangeEnd);
    let { url } = frag;
    if (config.preprocessUrl?.stream) {
      logger.v(TAG, `[${this.type}]preprocessUrl stream.`);
      url = config.preprocessUrl.stream(url);
    }
    const loader = new HttpLoader(logger, timer);
    loader.load(
      {
        url,
        responseType: "arraybuffer",
        progress,
        frag,
        type: "frag",
        credentials: config.credentials,
        headers: config.headers,
        preferNative: stat.preferNativeLoader,
        ...(hasRange && { rangeStart, rangeEnd, rangeType: config.httpRangeType }),
      },
      this.listenTo(frag),
      this.settings,
    );
    return loader;
  }

  private listenTo(frag: Fragment): LoaderCallbacks {
    const { context } = this;
    return {
      onLoad: (_, stats) => {
        if (frag.sn !== INIT_SEGMENT) this.stats = stats;
        reportRetry(context, stats);
      },
      onProgress: (request, data, stats) =>
        this.handOn({ request, frag, data, stats, progress: true }),
      onEnd: (request, data, stats) => this.onEnd(frag, request, data, stats),
      onError: (request, stats) => this.onError(frag, request, stats),
      onAbort: (request, stats) => reportDownload(context, DownloadStatus.ABORT, request, stats),
    };
  }

  private onEnd(
    frag: Fragment,
    request: LoaderContext,
    body: ResponseBody,
    stats: LoaderStats,
  ): void {
    const { context, type } = this;
    const isInit = frag.sn === INIT_SEGMENT;
    if (isInit) this.initRequest = undefined;
    else this.fragmentRequest = undefined;
    const { wanted, fragmentRequest } = this;
    this.callbacks.onLoaded(frag, request);
    reportDownload(context, DownloadStatus.SUCCESS, request, stats, this.levelOf(frag));
    // Whoever heard of it may have gone elsewhere.
    if (this.wanted !== wanted || this.fragmentRequest !== fragmentRequest) return;
    context.logger.i(TAG, `[${type}]frag loaded.`, frag.sn);
    if (typeof body === "string") return;
    const data = body && new Uint8Array(body);
    if (isInit) {
      this.locked = data && { init: frag, bytes: data };
      this.release();
    } else this.handOn({ request, frag, data, stats, progress: false });
  }

  private onError(frag: Fragment, request: LoaderContext, stats: LoaderStats): void {
    const { context } = this;
    if (frag.sn !== INIT_SEGMENT) this.stats = undefined;
    keepNativeLoader(context, request, TAG);
    reportDownload(context, DownloadStatus.FAIL, request, stats, this.levelOf(frag));
    if (!stats.fatal) return;
    this.stop();
    this.callbacks.onFailed(frag, request, stats);
  }

  /** Hands on what has waited, as soon as nothing is missing. */
  private release(): void {
    const { locked, pending } = this;
    if (locked && !locked.init.encrypted) {
      const { key, iv } = locked.init.decryptdata ?? {};
      locked.init.data = key && iv ? decryptInitSegment(locked.bytes, key, iv) : locked.bytes;
      this.locked = undefined;
    }
    if (!pending) return;
    const { frag, progress } = pending.part;
    const isAwaited = progress && !this.isStreamed;
    if (isAwaited || !isReadable(frag)) return;
    this.pending = undefined;
    this.callbacks.onPart({ ...pending.part, data: joinChunks(pending.chunks) });
  }

  private handOn(part: FragmentPart): void {
    const { chunks = [] } = this.pending ?? {};
    if (part.data) chunks.push(part.data);
    this.pending = { part, chunks };
    this.release();
  }
}

function isReadable({ encrypted, initSegment }: Fragment): boolean {
  return !encrypted && (!initSegment || initSegment.data !== undefined);
}

function joinChunks(chunks: Uint8Array<ArrayBuffer>[]): Uint8Array<ArrayBuffer> | undefined {
  return chunks.length > 1 ? concatBytes(chunks) : chunks[0];
}
