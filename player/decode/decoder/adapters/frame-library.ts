import type { Logger } from "#logging";
import { type EngineEmitter, KEvents } from "#player/base";
import type { VideoUnit, YuvFrame } from "#player/pipeline";
import type { DecLib, DecoderAdapter, DecoderEvents } from "../../contracts.ts";
import { DecoderLibrary } from "../../library/decoder-library.ts";
import { toByteStream } from "./byte-stream.ts";

/** How one of the libraries is called, and what it is given. */
interface FrameLibraryTraits {
  tag: string;
  /** The name that its script gives to the factory. */
  factory: string;
  /** The beginning of its functions' names. */
  prefix: string;
  /** For a library without a module. */
  emptyMessage: string;
  /** The configuration record, for that many threads. */
  configure(threads: number): number[];
  /** Bytes of the record in which a picture is described. */
  outputSize: number;
}

/** Where the output record has the picture's description before it is decoded. */
const DESCRIPTION_START = 24;
/** Width and height, twice, chroma format, profile, level, B-frames, and a time of two words. */
const defaultDescription = [720, 1280, 720, 1280, 0, 1, 150, 1, 0, 0];

/** What the tz265 and qrx libraries of the maker have in common: one call in, one call out. */
export abstract class FrameLibraryWrapper implements DecoderAdapter {
  protected library: DecoderLibrary | undefined;
  private threads = 1;
  protected decoder = 0;
  private config = 0;
  private output = 0;
  /** Access units that have not come out as a picture. */
  private pending = 0;
  private isWaiting = false;
  private isFlushing = false;

  constructor(
    protected readonly logger: Logger,
    private readonly emitter: EngineEmitter<DecoderEvents>,
    protected readonly traits: FrameLibraryTraits,
  ) {}

  async init(lib: DecLib, simd: boolean, threads: number): Promise<void> {
    const { tag, factory, emptyMessage } = this.traits;
    this.logger.i(tag, "init simd: ", simd, "threads: ", threads);
    if (!lib.wasm.data) throw new Error(emptyMessage);
    const library = await DecoderLibrary.start(lib, factory);
    this.library = library;
    this.threads = threads;
    this.onStarted(library);
    this.create(library);
  }

  pushNalus(units: VideoUnit[], pts: number, endOfStream = false): void {
    const { library, decoder, output } = this;
    if (!library) return;
    library.writeInts(output + DESCRIPTION_START, defaultDescription);
    library.writeInts(output, [0]);
    this.pending++;
    const stream = toByteStream(units);
    const startTime = performance.now();
    this.call(
      library,
      "DecodeFrame",
      decoder,
      library.lend(stream),
      stream.length,
      Math.round(pts) || 0,
    );
    this.fetch(library, startTime);
    this.isFlushing = endOfStream;
  }

  nextFrame(): void {
    if (this.library && this.pending > 0) this.fetch(this.library, performance.now());
    this.isWaiting = true;
  }

  isWaitingData(): boolean {
    return this.isWaiting;
  }

  getPendingNALNumber(): number {
    return this.pending;
  }

  endOfFrame(): void {}

  flush(): void {
    this.isFlushing = true;
    this.isWaiting = false;
  }

  reset(): void {}

  rebuild(): void {
    const { library } = this;
    if (!library) return;
    this.logger.i(this.traits.tag, "rebuild");
    this.release(library);
    this.create(library);
  }

  free(): void {
    const { library } = this;
    if (!library) return;
    this.library = undefined;
    this.release(library);
    library.destroy();
  }

  /** What the library can do is known now; there is no decoder yet. */
  protected onStarted(_library: DecoderLibrary): void {}

  /** Reads the picture that the output record describes; nothing when there is none. */
  protected abstract readPicture(library: DecoderLibrary, output: number): YuvFrame | undefined;

  protected call(library: DecoderLibrary, name: string, ...args: number[]): number {
    return library.call(`${this.traits.prefix}${name}`, ...args);
  }

  protected release(library: DecoderLibrary): void {
    this.call(library, "DecoderDestroy", this.decoder);
    library.release(this.config);
    library.release(this.output);
    this.decoder = 0;
    this.pending = 0;
    this.isWaiting = false;
    this.isFlushing = false;
  }

  private create(library: DecoderLibrary): void {
    const { configure, outputSize } = this.traits;
    const config = configure(this.threads);
    this.config = library.allocate(config.length * 4);
    library.writeInts(this.config, config);
    this.output = library.allocate(outputSize);
    this.decoder = this.call(library, "DecoderCreate", this.config);
    if (this.decoder === 0) throw new Error(`${this.traits.factory} has made no decoder`);
    this.call(library, "DecodeFlush", this.decoder, 1);
  }

  private fetch(library: DecoderLibrary, startTime: number): void {
    const { decoder, output, isFlushing } = this;
    if (isFlushing) this.call(library, "DecodeFlush", decoder, 0);
    if (this.call(library, "DecoderGetDecodedFrame", decoder, output) < 0) return;
    const frame = this.readPicture(library, output);
    if (!frame) return;
    this.emitter.emit(KEvents.DECODER_FRAME, { frame, startTime });
    if (!isFlushing) this.call(library, "DecoderReturnDecodedFrame", decoder, output);
    this.isWaiting = false;
    this.pending--;
  }
}
