/*
 * Feeds HEVC units to libde265 and emits each decoded picture as a DECODER_FRAME event. Pushing
 * only queues units inside the library; decoding runs in steps that emit at most one picture each.
 * A step starts from a push when the previous one ran out of input, and otherwise from nextFrame,
 * so the waiting flag decides which of them moves the decoder on. The decoder handle and two
 * four-byte cells live in the library's memory from init until free, after which the calls do
 * nothing.
 */
import type { Logger } from "#logging";
import { type EngineEmitter, KEvents } from "#player/base";
import type { VideoUnit, YuvFormat, YuvFrame, YuvPlane } from "#player/pipeline";
import type { DecLib, DecoderAdapter, DecoderEvents } from "../../contracts.ts";
import { DecoderLibrary } from "../../library/decoder-library.ts";

const TAG = "dec-wrapper";

// Of the library's header de265.h
const DISABLE_DEBLOCKING = 7;
const DISABLE_SAO = 8;
const IMAGE_BUFFER_FULL = 9;
const WAITING_FOR_INPUT_DATA = 13;

/** Drives libde265, which decodes HEVC of any depth and chroma format. */
export class De265Wrapper implements DecoderAdapter {
  private library: DecoderLibrary | undefined;
  private decoder = 0;
  private threads = 1;
  /**
   * True after a step that ended for want of input; pushNalus decodes only then, nextFrame only
   * otherwise.
   */
  private isWaiting = false;
  /** Where the library writes whether a further call has something to do, and the strides of planes. */
  private more = 0;
  private stride = 0;
  private lastError = 0;

  constructor(
    private readonly logger: Logger,
    private readonly emitter: EngineEmitter<DecoderEvents>,
  ) {}

  async init(lib: DecLib, simd: boolean, threads: number): Promise<void> {
    this.logger.i(TAG, "init simd: ", simd, "threads: ", threads);
    if (!lib.wasm.data) throw new Error("h265 wasm is null");
    const library = await DecoderLibrary.start(lib, "VeskDec265");
    this.library = library;
    this.threads = threads;
    this.more = library.allocate(4);
    this.stride = library.allocate(4);
    this.create(library);
    // With nothing pushed yet the library reports that it waits for input. That sets isWaiting,
    // without which the first push would only queue its units.
    this.decode();
  }

  pushNalus(units: VideoUnit[], pts: number): void {
    const { library, decoder } = this;
    if (!library) return;
    // A pts that is NaN becomes 0. A time of -40 travels as -40 and -1, the sign carried into the
    // upper word; 40 travels as 40 and 0.
    const time = Math.round(pts) || 0;
    for (const { data } of units) {
      // A time has 64 bits, which travel as two numbers.
      const high = time < 0 ? -1 : 0;
      library.call("de265_push_NAL", decoder, library.lend(data), data.length, time, high, 0);
      library.call("de265_push_end_of_NAL", decoder);
    }
    if (this.isWaiting) this.decode();
  }

  nextFrame(): void {
    if (!this.isWaiting) this.decode();
  }

  isWaitingData(): boolean {
    return this.isWaiting;
  }

  getPendingNALNumber(): number {
    return this.library?.call("de265_get_number_of_NAL_units_pending", this.decoder) ?? 0;
  }

  endOfFrame(): void {
    this.library?.call("de265_push_end_of_frame", this.decoder);
  }

  flush(): void {
    this.library?.call("de265_flush_data", this.decoder);
    // Lets nextFrame fetch the pictures still held back; while the flag is set it would do
    // nothing.
    this.isWaiting = false;
  }

  reset(): void {
    this.library?.call("de265_reset", this.decoder);
    // The next push after this only queues; nextFrame has to start the decoding again.
    this.isWaiting = false;
  }

  /**
   * Swaps the decoder but keeps the library, its cells and the thread count. Units still queued in
   * the old decoder are lost.
   */
  rebuild(): void {
    const { library, decoder } = this;
    if (!library) return;
    this.isWaiting = false;
    library.call("de265_free_decoder", decoder);
    this.create(library);
  }

  free(): void {
    const { library, decoder, more, stride } = this;
    if (!library) return;
    this.library = undefined;
    library.call("de265_free_decoder", decoder);
    library.release(more);
    library.release(stride);
    library.destroy();
  }

  private create(library: DecoderLibrary): void {
    this.decoder = library.call("de265_new_decoder");
    if (this.decoder === 0) throw new Error("libde265 has made no decoder");
    if (this.threads > 1) library.call("de265_start_worker_threads", this.decoder, this.threads);
    // Both filters cost more time than they are worth in picture.
    library.call("de265_set_parameter_bool", this.decoder, DISABLE_DEBLOCKING, 1);
    library.call("de265_set_parameter_bool", this.decoder, DISABLE_SAO, 1);
  }

  /** Goes on until there is a picture, or nothing left to do. */
  private decode(): void {
    const { library, decoder, more } = this;
    if (!library) return;
    let result: number;
    do {
      library.writeInts(more, [1]);
      const startTime = performance.now();
      result = library.call("de265_decode", decoder, more);
      const isOutputFull = result === IMAGE_BUFFER_FULL;
      // Waiting for input counts as not OK and leaves here, as real errors do. A full buffer goes
      // on, because taking a picture out makes room.
      if (!isOutputFull && library.call("de265_isOK", result) === 0) break;
      this.isWaiting = false;
      const picture = library.call("de265_get_next_picture", decoder);
      if (picture !== 0) {
        const frame = this.readPicture(library, picture);
        // isWaiting stays false on this way out, so nextFrame goes on with whatever is left.
        this.emitter.emit(KEvents.DECODER_FRAME, { frame, startTime });
        return;
      }
      // Streams with damaged parameters can make it wait for pictures that it has no room for.
      if (isOutputFull) throw new Error("libde265 is full of pictures that it keeps back");
    } while (library.readInt(more) !== 0);
    this.isWaiting = result === WAITING_FOR_INPUT_DATA;
    this.noteFailure(result);
  }

  /** Damaged pictures cost one each; the decoder goes on after them. */
  private noteFailure(result: number): void {
    const isFailure = result !== 0 && result !== WAITING_FOR_INPUT_DATA;
    // Only a change is logged: results 5, 13, 5 give one warning, since 13 leaves lastError alone,
    // while 5, 0, 5 give two.
    if (isFailure && result !== this.lastError) this.logger.w(TAG, "decode error: ", result);
    if (result !== WAITING_FOR_INPUT_DATA) this.lastError = result;
  }

  private readPicture(library: DecoderLibrary, picture: number): YuvFrame {
    const ask = (name: string, ...args: number[]) => library.call(name, picture, ...args);
    const width = ask("de265_get_image_width", 0);
    const height = ask("de265_get_image_height", 0);
    const chroma = ask("de265_get_chroma_format");
    // The library has no sensible answer for planes that aren't there.
    const chromaWidth = chroma === 0 ? 0 : ask("de265_get_image_width", 1);
    const chromaHeight = chroma === 0 ? 0 : ask("de265_get_image_height", 1);
    const format: YuvFormat = {
      width,
      height,
      chroma,
      chromaWidth,
      chromaHeight,
      cropLeft: 0,
      cropTop: 0,
      cropWidth: width,
      cropHeight: height,
      displayWidth: 0,
      displayHeight: 0,
      pts: ask("de265_get_image_PTS"),
    };
    const plane = (channel: number, rows: number): YuvPlane => {
      // For 4:0:0 both chroma heights are 0, so U and V come out empty and take their depth from
      // channel 0.
      const bits = ask("de265_get_bits_per_pixel", rows > 0 ? channel : 0);
      if (rows === 0) return { bytes: new Uint8Array(), stride: 0, bits };
      const address = ask("de265_get_image_plane", channel, this.stride);
      // The three planes share this cell, so the stride must be read before the next plane is
      // asked for.
      const stride = library.readInt(this.stride);
      return { bytes: library.bytes(address, stride * rows), stride, bits };
    };
    return { format, y: plane(0, height), u: plane(1, chromaHeight), v: plane(2, chromaHeight) };
  }
}
