import type { Logger } from "#logging";
import {
  type Destroyable,
  EngineConstants,
  failureMessage,
  MediaBox,
  SLICE_UNPACK_ERROR_NAME,
} from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import { HttpLoader } from "../net/http-loader.ts";
import type {
  LoaderCallbacks,
  LoaderConfig,
  LoaderContext,
  LoaderStats,
  ResponseBody,
} from "../net/request.ts";
import { keepNativeLoader, mediaSettingsFor } from "../net/surroundings.ts";
import { SliceUnpacker } from "./slice-unpacker.ts";

const TAG = "media-loader";
const SLICED = /\.slice(?:$|\?)/i;

/** Where a jump leads. */
interface LoadPosition {
  /** Seconds. */
  time: number;
  /** Bytes. */
  position: number;
}

interface MediaLoaderCallbacks extends Omit<LoaderCallbacks, "onEnd"> {
  /** The source has no more bytes. */
  onEnd(context: LoaderContext, data: undefined, stats: LoaderStats): void;
  /** One of several requests for the source is done. */
  onRangeEnd?(context: LoaderContext, stats: LoaderStats): void;
}

/** Reads one source: a file part by part, a live stream in one request. */
export class MediaLoader implements Destroyable {
  private readonly logger: Logger;
  /** Bytes of one request. */
  private readonly rangeSize: number;
  /** Of the source, in bytes; 0 until it is known. */
  private total = 0;
  private sendsAll = false;
  private request: LoaderContext | undefined;
  private loader: HttpLoader | undefined;
  private endLoader: HttpLoader | undefined;
  /** The running request goes by them too. */
  private readonly settings: LoaderConfig;
  /** The next byte to ask for. */
  private position = 0;
  private target: LoadPosition | undefined;
  private isEnabled = true;
  private hasEnded = false;
  /** The owner knows that the source answers. */
  private isConnected = false;
  /** Bytes of the current request. */
  private received = 0;
  private unpacker: SliceUnpacker | undefined;

  constructor(
    private readonly callbacks: MediaLoaderCallbacks,
    private readonly context: KernelContext,
  ) {
    const { logger, src, stat, yuvParams } = context;
    this.logger = logger;
    const usual =
      src instanceof Blob ? EngineConstants.RANGE_SIZE_BLOB : EngineConstants.RANGE_SIZE_DEFAULT;
    const picture = stat.box === MediaBox.yuv ? yuvParams?.dataSize : undefined;
    this.rangeSize = picture ?? usual;
    this.settings = this.chooseSettings();
    this.learnTotal(this.localSize);
    logger.i(TAG, "range size:", this.rangeSize, " total:", this.total);
  }

  load(request: LoaderContext): void {
    const { context, logger } = this;
    const { config, stat } = context;
    logger.i(TAG, "load");
    this.drop();
    this.isConnected = false;
    this.hasEnded = false;
    this.request = request;
    stat.isVeskSlice = SLICED.test(request.url) || SLICED.test(request.fileName ?? "");
    if (stat.isVeskSlice) {
      logger.i(TAG, "vesk slice");
      this.unpacker ??= new SliceUnpacker(logger);
      this.unpacker.reset();
    }
    request.responseType = "arraybuffer";
    request.credentials = config.credentials;
    request.headers = config.headers;
    this.requestNext();
  }

  seek(target: LoadPosition): void {
    this.logger.i(TAG, "seek time:", target.time, ", pos:", target.position);
    this.loader?.abort();
    this.drop();
    this.isEnabled = true;
    this.target = target;
    this.hasEnded = false;
    this.requestNext();
  }

  /** What is known of the source has changed. */
  updateConfig(): void {
    this.logger.i(TAG, "update loader config");
    Object.assign(this.settings, this.chooseSettings());
  }

  setDownloadEnabled(enabled = true): void {
    if (enabled === this.isEnabled) return;
    this.isEnabled = enabled;
    if (enabled && !this.loader) this.requestNext();
  }

  ended(): boolean {
    return this.hasEnded;
  }

  /** Whether the host sends the whole file, whatever part is asked for. */
  get ignoresRanges(): boolean {
    return this.sendsAll;
  }

  /** Of the source, in bytes; 0 while it is unknown. */
  get size(): number {
    return this.total;
  }

  /** Whether the source goes on there, as far as its size is known. */
  reaches(position: number): boolean {
    return this.total === 0 || position < this.total;
  }

  /** Nothing behind the position is needed: the source ends with the part that reaches it. */
  endAt(position: number): void {
    const end = Math.max(position, this.position + 1);
    if (this.total === 0 || end < this.total) this.total = end;
  }

  /** Reads the last bytes of the source, beside what is loaded. */
  readEnd(count: number, take: (bytes: Uint8Array) => void): void {
    const { context, request, total } = this;
    if (!request) return;
    const { url, credentials, headers, preferNative, rangeType } = request;
    this.endLoader?.destroy();
    this.endLoader = new HttpLoader(this.logger, context.timer);
    this.endLoader.load(
      {
        url,
        responseType: "arraybuffer",
        credentials,
        headers,
        preferNative,
        rangeType,
        rangeStart: Math.max(0, total - count),
        rangeEnd: total,
      },
      { onEnd: (_, data) => data instanceof ArrayBuffer && take(new Uint8Array(data)) },
      this.settings,
    );
  }

  /** Bytes before it have come. */
  get nextPosition(): number {
    return this.position;
  }

  /** The same source begins anew. */
  reset(): void {
    this.logger.i(TAG, "reset");
    this.drop();
    this.endLoader?.destroy();
    this.total = this.localSize;
    this.unpacker?.reset();
    this.hasEnded = false;
    this.target = undefined;
    this.position = 0;
    this.received = 0;
    this.isConnected = false;
    this.isEnabled = true;
  }

  destroy(): void {
    this.logger.i(TAG, "destroy");
    this.drop();
    this.endLoader?.destroy();
    this.request = undefined;
  }

  private get localSize(): number {
    const { src } = this.context;
    return src instanceof Blob ? src.size : 0;
  }

  private get isLive(): boolean {
    return this.context.stat.isLive === true;
  }

  private drop(): void {
    this.loader?.destroy();
    this.loader = undefined;
  }

  /** A live stream can't go on where it broke: its owner connects again. */
  private chooseSettings(): LoaderConfig {
    const { stat } = this.context;
    // Where nobody knows yet, only a file has told its length.
    const isLive = stat.isLive ?? (stat.box === MediaBox.flv && this.total === 0);
    const settings = { ...mediaSettingsFor(this.context), isLive, isWholeFilm: !isLive };
    return isLive ? { ...settings, breakpointContinuation: false } : settings;
  }

  private requestNext(): void {
    const { context, request, total } = this;
    const { config, stat, logger, timer } = context;
    stat.isNetworkInUse = false;
    if (!this.isEnabled || this.hasEnded || !request) return;
    this.drop();
    if (this.target) {
      this.position = this.target.position;
      if (request.frag) request.frag.start = this.target.time;
      this.target = undefined;
    }
    if (!this.reaches(this.position)) return;
    request.progress = context.streamingMux;
    request.rangeType = config.httpRangeType;
    request.rangeStart = this.isLive ? undefined : this.position;
    // Parts end at multiples of their size, so that caches see the same ones again.
    const end = (Math.floor(this.position / this.rangeSize) + 1) * this.rangeSize;
    request.rangeEnd = this.isLive ? undefined : end;
    if (!this.isLive && total > 0 && end > total) this.hasEnded = true;
    stat.isNetworkInUse = true;
    this.received = 0;
    if (config.preprocessUrl?.stream) {
      logger.d(TAG, "preprocessUrl stream");
      request.urlBeforePreprocess ??= request.url;
      request.url = config.preprocessUrl.stream(request.urlBeforePreprocess);
    }
    this.loader = new HttpLoader(logger, timer);
    this.loader.load(request, this.loaderCallbacks, this.settings);
  }

  private readonly loaderCallbacks: LoaderCallbacks = {
    onLoad: (request, stats) => this.callbacks.onLoad?.(request, stats),
    onConnect: (request, stats) => {
      this.sendsAll = request.rangeEnd !== undefined && stats.code === 200;
      this.learnTotal(stats.contentTotalLength);
      // A file without further parts is known as such before its last byte is here.
      if (this.total > 0 && (request.rangeEnd ?? 0) > this.total) this.hasEnded = true;
      if (this.isConnected) return;
      this.isConnected = true;
      this.callbacks.onConnect?.(request, stats);
    },
    onProgress: (request, chunk, stats) => {
      this.received += chunk.byteLength;
      const isMore = this.total === 0 || this.received < this.total;
      if (!request.rangeEnd && !this.isLive && isMore && this.received >= this.rangeSize) {
        // It was taken for a live stream. The rest comes part by part.
        this.loader?.abort();
        this.position = this.received;
        this.requestNext();
      }
      this.deliver(request, chunk, stats);
    },
    onEnd: (request, data, stats) => this.onLoaderEnd(request, data, stats),
    onError: (request, stats) => this.onLoaderError(request, stats),
    onAbort: (request, stats) => {
      this.callbacks.onAbort?.(request, stats);
      this.drop();
    },
  };

  private onLoaderEnd(request: LoaderContext, data: ResponseBody, stats: LoaderStats): void {
    if (typeof data === "string") return;
    const { rangeStart = 0, rangeEnd } = request;
    this.drop();
    this.learnTotal(stats.contentTotalLength);
    if (rangeEnd) {
      this.position = rangeEnd;
      this.callbacks.onRangeEnd?.(request, stats);
    }
    const size = this.received + (data?.byteLength ?? 0);
    const isShort = rangeEnd !== undefined && rangeEnd - rangeStart > size;
    // A host that knows no ranges has sent the whole file.
    const isWhole = rangeStart === 0 && stats.code === 200;
    const isLast = rangeEnd !== undefined && this.total > 0 && rangeEnd >= this.total;
    const hasEnded = !rangeEnd || isShort || isWhole || isLast || this.isLive;
    if (data && !this.isLive) this.deliver(request, new Uint8Array(data), stats);
    // The owner may have gone elsewhere.
    if (this.loader || this.request !== request) return;
    if (hasEnded) {
      this.logger.i(TAG, "end true");
      this.finish(request, stats);
      return;
    }
    this.requestNext();
  }

  private onLoaderError(request: LoaderContext, stats: LoaderStats): void {
    const { logger, total, context } = this;
    const { stat } = context;
    if (stats.fatal) {
      this.drop();
      stat.isNetworkInUse = false;
    }
    keepNativeLoader(context, request, TAG);
    if (stats.code === 416 && (total === 0 || (request.rangeEnd ?? 0) >= total)) {
      logger.i(TAG, "416 end");
      this.drop();
      this.finish(request, stats);
    } else this.callbacks.onError?.(request, stats);
  }

  private finish(request: LoaderContext, stats: LoaderStats): void {
    this.hasEnded = true;
    this.context.stat.isNetworkInUse = false;
    this.callbacks.onEnd(request, undefined, stats);
  }

  private learnTotal(total: number): void {
    if (this.total > 0 || total <= 0) return;
    this.total = total;
    this.context.loadRec.contentLen = total;
    this.updateConfig();
  }

  private deliver(
    request: LoaderContext,
    bytes: Uint8Array<ArrayBuffer>,
    stats: LoaderStats,
  ): void {
    if (!this.context.stat.isVeskSlice) {
      this.callbacks.onProgress?.(request, bytes, stats);
      return;
    }
    let unpacked: Uint8Array<ArrayBuffer> | undefined;
    try {
      unpacked = this.unpacker?.append(bytes);
    } catch (failure) {
      stats.fatal = true;
      stats.errName = SLICE_UNPACK_ERROR_NAME;
      stats.errMessage = failureMessage(failure);
      this.callbacks.onError?.(request, stats);
      return;
    }
    if (unpacked) this.callbacks.onProgress?.(request, unpacked, stats);
  }
}
