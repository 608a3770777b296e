/*
 * Feeds compressed video to a decoder, passes its pictures to the renderer and decides whether
 * canvas or element has the picture at the current time. init() picks a library and asks for it;
 * the bus then reports it loaded, which starts the decoder, and later reports the decoder ready,
 * which releases the data held back until then. From then on pictures come over the bus, while
 * pushState() tells both workers the time and the room for pictures. decId is raised at each
 * reset, so that late messages from before it can be told apart. Seeks go to the renderer first
 * and to the decoder if it lacks the picture.
 */
import {
  CodecType,
  Decoder,
  KEvents,
  UserAgentInfo,
  VideoRendererType,
  WasmDecoder,
} from "#player/base";
import type { RawDataPayload } from "#player/pipeline";
import type { DecLib, DecMediaInfo, DecodedPictureEvent, DecoderSeek } from "../contracts.ts";
import type { DecodeContext } from "../decode-context.ts";
import { DecoderWrapper } from "../decoder/decoder-wrapper.ts";
import { DecLibLoader } from "../library/dec-lib-loader.ts";
import { CanvasProvider } from "./canvas-provider.ts";
import { DecodedSpans } from "./decoded-spans.ts";

const TAG = "v-dec-proxy";

/** Elements round the time that they are sent to. */
const ROUNDING_SEC = 0.001;

/**
 * One seek under way. The field "by" turns from "renderer" to "decoder" when the renderer has
 * missed, and decides in seek() whether a newer one has to wait.
 */
interface Seek {
  id: number;
  /** Seconds. */
  time: number;
  /** Who is asked for the picture. */
  by: "renderer" | "decoder";
}

/**
 * A codec that is not listed leaves decoderKind as it was, at first tz265. Deep hevc doesn't come
 * here: init() picks h265 for it.
 */
const kinds: { [Codec in CodecType]?: WasmDecoder } = {
  [CodecType.qrx3]: WasmDecoder.qrx3,
  [CodecType.qrx4]: WasmDecoder.qrx4,
  [CodecType.qrx5]: WasmDecoder.qrx5,
  [CodecType.qrx6]: WasmDecoder.qrx6,
  [CodecType.hevc]: WasmDecoder.tz265,
  [CodecType.bvc2]: WasmDecoder.qrx30,
  [CodecType.qrx30]: WasmDecoder.qrx30,
  [CodecType.vvc]: WasmDecoder.qrx30,
};

/** Decodes the compressed video of a stream and shows it on the canvas. */
export class VideoDecProxy extends CanvasProvider {
  /**
   * Set by DECODER_BUF_LOW and cleared when appendData() next reaches the decoder.
   */
  decBufLow = false;
  private readonly decoder: DecoderWrapper;
  private readonly libLoader: DecLibLoader;
  private codec: CodecType = CodecType.hevc;
  private decoderKind: WasmDecoder = WasmDecoder.tz265;
  private decoderReady = false;
  /** What came before the decoder was ready; the end of the data where there is none. */
  private pendingData: (RawDataPayload | undefined)[] = [];
  /** The latest, until the decoder is ready for it. */
  private pendingMediaInfo: DecMediaInfo | undefined;
  private readonly spans = new DecodedSpans();
  private seeking: Seek | undefined;
  /** Waits for the one that is being carried out. */
  private pendingSeek: Omit<Seek, "by"> | undefined;

  constructor(context: DecodeContext) {
    super(context);
    // Comes before the loader and the decoder are made, so that none of their events finds nobody
    // listening.
    this.listenToBus();
    this.libLoader = new DecLibLoader(context);
    this.decoder = new DecoderWrapper(context);
    // Threads need both the platform's support and a limit above 1. startDecoder() may still fall
    // back to one, depending on the library that arrives.
    context.stat.wasmThreadsEnabled =
      context.isThreadsSupported && context.config.maxVideoDecThreads > 1;
    this.owned.push(
      this.libLoader,
      this.decoder,
      context.registerLibraryReload(() => this.loadLibrary(true)),
    );
  }

  /**
   * An element sent to 8 may stand at 7.9999996; with the millisecond added it is inside a span
   * from 8. Ends come as much earlier: at 7.9995 a span up to 8 is already left.
   */
  get isCanvasRenderer(): boolean {
    return this.spans.has(this.context.currentTime + ROUNDING_SEC);
  }

  /**
   * Without a codec type the one from before stays. The library is asked for last, since its
   * arrival starts the decoder that is set up here.
   */
  init(codecType: CodecType | undefined, bitDepth: number): void {
    const { context, renderer, decoder, decId } = this;
    if (codecType) this.codec = codecType;
    const isDeepHevc = this.codec === CodecType.hevc && bitDepth > 8;
    this.decoderKind = isDeepHevc ? WasmDecoder.h265 : (kinds[this.codec] ?? this.decoderKind);
    context.logger.i(TAG, "init", this.codec, bitDepth, this.decoderKind);
    renderer.id = decId;
    renderer.init(UserAgentInfo.chrome === true && !context.stat.mainThreadRendering);
    decoder.init(!context.config.mainThreadDecoding);
    this.loadLibrary(false);
  }

  /**
   * Until the decoder is ready a later description replaces the earlier one as a whole: after a
   * rotation and then a frame rate, just the frame rate is left.
   */
  setMediaInfo(info: DecMediaInfo): void {
    if (this.decoderReady) this.forwardMediaInfo(info);
    else this.pendingMediaInfo = info;
  }

  appendData(payload: RawDataPayload): void {
    if (!this.decoderReady) {
      this.pendingData.push(payload);
      return;
    }
    this.decBufLow = false;
    this.decoder.append(payload);
  }

  endOfData(): void {
    // The end waits in the same queue as the data, so that it keeps its place behind what came
    // before it.
    if (this.decoderReady) this.decoder.endOfData();
    else this.pendingData.push(undefined);
  }

  decoderChange(decoder: Decoder, timeOffsetSec: number): void {
    this.context.logger.i(TAG, "decoder change", decoder, timeOffsetSec);
    const isWasm = decoder === Decoder.wasm;
    // Wasm from 0 and another from 10 give a span of 0 to 10; wasm again from 10 reopens that span
    // instead of adding one.
    this.spans.change(isWasm, timeOffsetSec);
    // Nobody must wait for more pictures than these.
    if (!isWasm) this.endOfData();
  }

  heartbeat(): void {
    const { decAppendActive, isWaiting, seeking } = this;
    this.context.logger.i(TAG, "heartbeat", { decAppendActive, isWaiting, seek: seeking?.id });
  }

  /**
   * There are three cases. While the renderer is being asked, the new seek waits, and a still
   * newer one takes its place. While the decoder is at work, it gets the new seek at once, and a
   * late hit for the old id is ignored. Otherwise the renderer is asked first.
   */
  seek(sec: number, id: number): void {
    if (this.seeking?.by === "renderer") {
      this.pendingSeek = { id, time: sec };
      return;
    }
    // While the decoder is at it, the renderer has nothing to offer.
    const by = this.seeking ? "decoder" : "renderer";
    this.seeking = { id, time: sec, by };
    // The values of "by" are the names of the two fields, which both take milliseconds.
    this[by].seek(sec * 1000, id);
    // Does nothing while the loop runs, but revives one that stopped for want of a canvas.
    this.start();
  }

  /**
   * A decoder that isn't ready has been given no data, so emptying the queue is enough. A ready
   * one is reset, and the new state is pushed at once instead of on the next frame.
   */
  seekWithLoad(): void {
    if (!this.decoderReady) {
      this.pendingData = [];
      return;
    }
    this.reset(true);
    this.pushState();
  }

  clean(): void {
    this.reset(false);
  }

  override destroy(): void {
    this.pendingData = [];
    super.destroy();
  }

  protected pushState(): void {
    const { canvas, context, renderer } = this;
    const { cOutput, evt, stat, video } = context;
    if (!canvas) return;
    const output = this.isCanvasRenderer ? VideoRendererType.canvas : VideoRendererType.video;
    // readState() and measure() each remember what they read, so a second call in the same pass
    // would report no change. Both run before anything is decided.
    const { state, isChanged } = this.readState(canvas);
    const isResized = this.measure(canvas);
    const isSwitched = cOutput?.rendererType !== output;
    if (isSwitched) {
      evt.emit(KEvents.VIDEO_RENDERER_CHANGE, { enabled: true, type: output });
      // The element has pictures of its own, and waits for none from here.
      if (output === VideoRendererType.video && this.isWaiting)
        evt.emit(KEvents.DEC_VIDEO_READY, undefined);
    }
    stat.frameBufLen = state.frameBufLen;
    const { streamTime, decAppendActive, frameBufLen, maxFrameBufLen } = state;
    const isNews = isChanged || isSwitched;
    // While pictures are awaited, the decoder is told on each pass, even if nothing is new. The
    // renderer hears of changes, among them the size, which the decoder doesn't get.
    if (isNews || this.isWaiting)
      this.decoder.update({
        streamTime,
        output,
        active: decAppendActive,
        frameBufLen,
        maxFrameBufLen,
        playbackRate: video.playbackRate || 1,
      });
    const { w: width, h: height } = this.canvasSize;
    if (isNews || isResized) renderer.update({ ...state, width, height, output });
  }

  private listenToBus(): void {
    const { evt, stat } = this.context;
    const bus = evt.as("pipeline");
    this.owned.push(
      bus.on(KEvents.DEC_LIB_LOADED, ({ lib, hitCache }) => {
        stat.wasmLibHitCache = hitCache;
        this.startDecoder(lib);
      }),
      bus.on(KEvents.DEC_INIT_COMPLETE, ({ simd, threads, decoderType }) => {
        Object.assign(stat, { wasmSimd: simd, wasmThreads: threads, wasmDecoder: decoderType });
        this.onDecoderReady();
      }),
      bus.on(KEvents.DECODER_IMG, (event) => this.onPicture(event)),
      bus.on(KEvents.DEC_VIDEO_READY, () => this.onReady()),
      bus.on(KEvents.RENDERER_WAITING_END, () => this.onReady()),
      bus.on(KEvents.DECODER_WAITING, () => this.onStarved()),
      bus.on(KEvents.RENDERER_WAITING, () => this.onRendererWaiting()),
      bus.on(KEvents.DECODER_SEEK, (event) => this.onDecoderSeek(event)),
      bus.on(KEvents.RENDERER_SEEK, (event) => this.onRendererSeek(event)),
      bus.on(KEvents.DECODER_DATA_END, ({ decId, isEnd }) => {
        // Messages sent before a reset can arrive after it. Without the check an old end would
        // close the new run of pictures.
        if (decId === this.decId) this.renderer.endOfData(isEnd);
      }),
      bus.on(KEvents.DECODER_BUF_LOW, () => {
        this.decBufLow = true;
      }),
      bus.on(KEvents.DECODER_DROP_FRAME, (dropped) => {
        if (dropped.decId === this.decId) this.renderer.dropFrame(dropped);
      }),
      bus.on(KEvents.RENDERER_BUF_UPDATE, ({ needMore }) => {
        // Reaches the decoder as "active" with the next pushState().
        this.decAppendActive = needMore;
      }),
      bus.on(KEvents.RENDERER_BUF_EXPIRED, () => this.renderer.reset(true)),
    );
  }

  private loadLibrary(ignoreCache: boolean): void {
    const { isSimdSupported, stat } = this.context;
    const { wasmThreadsEnabled = false } = stat;
    this.libLoader.load(ignoreCache, this.decoderKind, isSimdSupported, wasmThreadsEnabled);
  }

  private startDecoder(lib: DecLib): void {
    const { context, decoder, decoderKind } = this;
    const { config, isSimdSupported, stat } = context;
    this.start();
    // A build without a worker script has no threads to start.
    const canThread = stat.wasmThreadsEnabled && lib.jsw !== undefined;
    // The limit is above 1 here, because wasmThreadsEnabled asks for that.
    const threads = canThread ? chooseThreads(decoderKind, config.maxVideoDecThreads) : 1;
    decoder.id = this.decId;
    decoder.start(lib, threads, isSimdSupported, this.codec, decoderKind);
  }

  /**
   * The description goes ahead of the held data, so that it is known before the first of them. The
   * queue is then replayed in order, with an undefined entry standing for the end.
   */
  private onDecoderReady(): void {
    this.decoderReady = true;
    if (this.pendingMediaInfo) this.forwardMediaInfo(this.pendingMediaInfo);
    this.pendingMediaInfo = undefined;
    const pending = this.pendingData;
    this.pendingData = [];
    for (const payload of pending) {
      if (payload) this.decoder.append(payload);
      else this.decoder.endOfData();
    }
  }

  private forwardMediaInfo({ rotation, fps, colorInfo, sar }: DecMediaInfo): void {
    const known: DecMediaInfo = {
      ...(rotation && { rotation: ((rotation % 360) + 360) % 360 }),
      ...(fps && { fps }),
      ...(colorInfo && { colorInfo: { ...colorInfo } }),
      sar,
    };
    this.decoder.updateMediaInfo(known);
    this.renderer.updateMediaInfo(known);
  }

  private onPicture({ frame, decId, decoded, droped }: DecodedPictureEvent): void {
    // Counts pictures of an earlier run too; just the drawing is kept to the current decId.
    this.context.updateVideoPlaybackQuality(decoded, droped);
    if (decId === this.decId) this.renderer.append(frame);
  }

  /**
   * A miss first tells the bus that pictures are lacking. If a newer seek waits, it takes over
   * whether this one hit or missed. Otherwise a hit ends the seek, and a miss passes the same time
   * and id on to the decoder.
   */
  private onRendererSeek({ hitCache, time, id }: { hitCache: boolean; time: number; id: number }) {
    if (!hitCache) this.context.evt.emit(KEvents.DECODER_WAITING, undefined);
    if (this.pendingSeek) {
      this.startPendingSeek();
    } else if (hitCache) {
      this.seeking = undefined;
    } else {
      if (this.seeking) this.seeking.by = "decoder";
      this.decoder.seek(time, id);
    }
  }

  private onDecoderSeek(event: DecoderSeek): void {
    // The answer belongs to a seek that has been given up, so the newest one starts at once and
    // this event has no further effect here.
    if (this.pendingSeek && event.id !== this.seeking?.id) {
      this.startPendingSeek();
      event.preventFollowUp = true;
      return;
    }
    // An earlier seek has ended; the later one has an answer of its own.
    if (event.hitCache && this.seeking && event.id !== this.seeking.id) return;
    this.seeking = undefined;
    // The renderer says by itself when it has enough pictures to go on.
    if (event.hitCache) return;
    // The kernel loads data from that place after this.
    this.reset(true);
    this.pushState();
  }

  private startPendingSeek(): void {
    const { pendingSeek } = this;
    if (!pendingSeek) return;
    this.pendingSeek = undefined;
    // Marked as the decoder's before seek() is called: marked as the renderer's, it would go
    // straight back to waiting.
    this.seeking = { ...pendingSeek, by: "decoder" };
    this.seek(pendingSeek.time, pendingSeek.id);
  }

  /**
   * Both sides get the new id before either is reset, so that they agree on the run that follows.
   * With isSeeking the seeks are kept; otherwise they are forgotten too. The spans start anew from
   * 0 if wasm was the last decoder named, and audioSegments at 0 makes time 0 unknown again.
   */
  private reset(isSeeking: boolean): void {
    const { decoder, renderer } = this;
    this.decId++;
    this.decAppendActive = true;
    this.audioSegments = 0;
    this.spans.reset();
    if (!isSeeking) {
      this.seeking = undefined;
      this.pendingSeek = undefined;
    }
    decoder.id = this.decId;
    renderer.id = this.decId;
    decoder.reset(isSeeking);
    renderer.reset(isSeeking);
    this.isWaiting = true;
  }
}

/** As many as the machine has processors for, in steps that the libraries do well with. */
function chooseThreads(kind: WasmDecoder, max: number): number {
  // With 12 processors and a limit of 6, tz265 gets 4 threads and the others 6. If no step fits,
  // as with one processor or an unknown number, the answer is 2.
  const available = Math.min(navigator.hardwareConcurrency || 0, max);
  const steps = kind === WasmDecoder.tz265 ? [4, 2] : [8, 6, 4, 2];
  return steps.find((threads) => threads <= available) ?? 2;
}
