/*
 * Feeds whole access units to the qrx30 library and emits the pictures that it hands back. A push
 * copies the unit into the library's memory, fills the input record and decodes at once; flush
 * repeats the decoding with an empty input until nothing more comes out. Input, output,
 * configuration and info go through fixed records that belong to one decoder. The first picture
 * also makes the wrapper read the stream's parameters and emit them as DECODER_MEDIA_INFO. A
 * rebuild replaces the decoder and its memory within the same library, while free also ends the
 * library.
 */
import type { Logger } from "#logging";
import {
  type ColorInfo,
  ColorRange,
  type EngineEmitter,
  KEvents,
  PixelFormat,
  unspecifiedColorInfo,
} from "#player/base";
import {
  type VideoUnit,
  vvcChromaFormatName,
  vvcLevelName,
  vvcProfileName,
  type YuvFrame,
} from "#player/pipeline";
import type {
  DecLib,
  DecodedPictureFormat,
  DecoderAdapter,
  DecoderEvents,
} from "../../contracts.ts";
import { DecoderLibrary } from "../../library/decoder-library.ts";
import { toByteStream } from "./byte-stream.ts";
import { PlaneBuffers } from "./plane-buffers.ts";

const TAG = "qrx30-wrapper";

/** What the library is asked to allocate for itself, by the numbers that it knows. */
const extensions = [
  "qrx30dec_extra_param",
  "qrx30dec_extra_input",
  "qrx30dec_extra_output",
  "qrx30dec_extra_video_info",
] as const;
/**
 * The number picks the label in extensions and is also what the library is told, so the order of
 * that list matters.
 */
type Extension = 0 | 1 | 2 | 3;
const PARAM = 0;
const INPUT = 1;
const OUTPUT = 2;
const VIDEO_INFO = 3;

/** The sizes of its records, and where the output record has its strides. */
const INPUT_SIZE = 28;
const OUTPUT_SIZE = 124;
const INFO_SIZE = 76;
const STRIDES = 72;

/** Pushed data that the decoder may still read. */
const KEPT_INPUTS = 16;

/** The records and blocks of one decoder in the library's memory. */
interface Decoder {
  /**
   * 0 until the library has made the decoder; release then skips the destroy call.
   */
  handle: number;
  config: number;
  input: number;
  output: number;
  info: number;
  /** The library's own blocks, by kind; the one that goes with every input has a name. */
  extra: { kind: Extension; address: number }[];
  /**
   * Written into the input record again with each push, because flush clears that record.
   */
  inputExtra: number;
}

/** Drives the maker's qrx30 library, which also decodes VVC and bvc2. */
export class Qrx30Wrapper implements DecoderAdapter {
  private library: DecoderLibrary | undefined;
  private decoder: Decoder | undefined;
  private threads = 1;
  private pending = 0;
  private isWaiting = false;
  private readonly inputs: number[] = [];
  private readonly buffers = new PlaneBuffers();
  /**
   * Holds the three plane addresses for post-processing; 0 until that is first needed.
   */
  private table = 0;
  /** What the stream says about its colours; absent until the first picture. */
  private colorInfo: ColorInfo | undefined;

  constructor(
    private readonly logger: Logger,
    private readonly emitter: EngineEmitter<DecoderEvents>,
  ) {}

  async init(lib: DecLib, simd: boolean, threads: number): Promise<void> {
    this.logger.i(TAG, "init simd: ", simd, "threads: ", threads);
    if (!lib.wasm.data) throw new Error("qrx wasm is null");
    const library = await DecoderLibrary.start(lib, "QRX30");
    // Stored before create, so that free can still clean up if create throws.
    this.library = library;
    this.threads = threads;
    this.create(library);
  }

  pushNalus(units: VideoUnit[], pts: number): void {
    const { library, decoder, inputs } = this;
    if (!library || !decoder) return;
    // Counts access units without a picture so far; one that yields none stays counted until flush
    // or release.
    this.pending++;
    const stream = toByteStream(units);
    // Allocated and not lent, since the decoder may read it after this call. It comes before the
    // views below, because growing memory detaches older ones.
    const block = library.allocate(stream.length);
    library.memory.set(stream, block);
    const record = library.record(decoder.input, INPUT_SIZE);
    record.setUint32(0, decoder.inputExtra, true);
    // BigInt throws on NaN, so such a pts becomes 0 first.
    record.setBigInt64(8, BigInt(Math.round(pts) || 0), true);
    record.setUint32(16, block, true);
    record.setInt32(20, stream.length, true);
    record.setInt32(24, 0, true);
    inputs.push(block);
    // The 17th push gives back the block of the first.
    while (inputs.length > KEPT_INPUTS) library.release(inputs.shift() ?? 0);
    this.decode(library, decoder);
  }

  /** Pictures come out when something is pushed or flushed. */
  nextFrame(): void {
    // Asks the caller for more input, as there is nothing to fetch here; the next picture clears
    // it.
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
    const { library, decoder } = this;
    if (!library || !decoder) return;
    this.logger.i(TAG, "flush");
    // A record of zeros carries no address and no length, which leaves the decoder only its held
    // pictures to give.
    library.bytes(decoder.input, INPUT_SIZE).fill(0);
    // Each pass emits one picture; an error or an empty output ends the loop.
    while (this.decode(library, decoder));
    this.pending = 0;
    this.isWaiting = false;
  }

  reset(): void {}

  rebuild(): void {
    const { library } = this;
    if (!library) return;
    this.logger.i(TAG, "rebuild");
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

  private create(library: DecoderLibrary): void {
    this.logger.i(TAG, "new decoder.");
    const extra = ([PARAM, INPUT, OUTPUT] as const).map((kind) => ({
      kind,
      address: allocateExtension(library, kind),
    }));
    const [param, inputExtra, output] = extra.map(({ address }) => address);
    // One thread is passed as 0, four as 4.
    const threads = this.threads > 1 ? this.threads : 0;
    const needOutput = 1;
    // These are 21 words, so 84 bytes, with the threads at byte 40 and needOutput at byte 44.
    const config = [param, ...Array(9).fill(0), threads, needOutput, ...Array(9).fill(0)];
    const decoder: Decoder = {
      handle: 0,
      extra,
      inputExtra,
      config: library.allocate(config.length * 4),
      input: library.allocate(INPUT_SIZE),
      output: library.allocate(OUTPUT_SIZE),
      info: library.allocate(INFO_SIZE),
    };
    // Stored before the library is asked, so that release can free the records if no decoder is
    // made.
    this.decoder = decoder;
    library.writeInts(decoder.config, config);
    // The first word of the record points at the library's own output block.
    library.writeInts(decoder.output, [output]);
    decoder.handle = library.call("qrx30dec_create", decoder.config);
    if (decoder.handle === 0) throw new Error("QRX30 has made no decoder");
  }

  private release(library: DecoderLibrary): void {
    const { decoder, inputs, buffers, table } = this;
    this.pending = 0;
    this.isWaiting = false;
    if (!decoder) return;
    this.decoder = undefined;
    // The decoder ends before the blocks that it may still read are released.
    if (decoder.handle !== 0) library.call("qrx30dec_destroy", decoder.handle);
    for (const record of [decoder.config, decoder.input, decoder.output, decoder.info])
      library.release(record);
    for (const { kind, address } of decoder.extra) freeExtension(library, kind, address);
    // The splice empties the list as well, so no block is released twice.
    for (const block of inputs.splice(0)) library.release(block);
    buffers.release(library);
    library.release(table);
    this.table = 0;
  }

  /** Answers whether a picture came out. */
  private decode(library: DecoderLibrary, decoder: Decoder): boolean {
    const { handle, input, output } = decoder;
    if (library.call("qrx30dec_decode", handle, input, output) !== 0) return false;
    // Success alone doesn't mean a picture: this word tells whether one was written.
    const hasOutput = library.readInt(output + 104) !== 0;
    if (!hasOutput) return false;
    // Read once and kept even across a rebuild, so the media info goes out only with the first
    // picture.
    this.colorInfo ??= this.readStreamParameters(library, decoder);
    const frame = this.readPicture(library, decoder, this.colorInfo);
    this.emitter.emit(KEvents.DECODER_FRAME, { frame, startTime: performance.now() });
    // Given back only after emit has returned and the planes are no longer read here.
    library.call("qrx30dec_unref_frame", handle, output);
    this.isWaiting = false;
    this.pending--;
    return true;
  }

  private readPicture(
    library: DecoderLibrary,
    { handle, output }: Decoder,
    colorInfo: ColorInfo,
  ): YuvFrame {
    const record = library.record(output, OUTPUT_SIZE);
    const words = (position: number) =>
      [0, 4, 8].map((offset) => record.getInt32(position + offset, true));
    const widths = words(40);
    const heights = words(56);
    const strides = words(STRIDES);
    // Only the value for Y is taken, here and for bits, and it serves all three planes.
    const [bytesPerPixel] = words(88);
    const [bits] = words(96);
    const [isPostProcess] = words(112);
    const pts = Number(record.getBigInt64(8, true));
    let addresses = [0, 4, 8].map((offset) => record.getUint32(16 + offset, true));
    // A stride of 1920 with 1080 rows and 2 bytes per pixel makes 4147200 bytes.
    const lengths = strides.map((stride, index) => stride * heights[index] * bytesPerPixel);
    // A failed post-processing falls back to the planes as decoded.
    if (isPostProcess !== 0 && library.has("qrx30dec_post_process"))
      addresses = this.postProcess(library, handle, output, lengths) ?? addresses;
    const [y, u, v] = addresses.map((address, index) => ({
      bytes: library.bytes(address, lengths[index]),
      stride: strides[index],
      bits,
    }));
    const [width, chromaWidth] = widths;
    const [height, chromaHeight] = heights;
    return {
      format: {
        width,
        height,
        chroma: PixelFormat.AV_PIX_FMT_YUV420P,
        chromaWidth,
        chromaHeight,
        cropLeft: 0,
        cropTop: 0,
        cropWidth: width,
        cropHeight: height,
        displayWidth: 0,
        displayHeight: 0,
        pts,
        colorInfo,
      },
      y,
      u,
      v,
    };
  }

  /** Answers the planes that the library has written; nothing when it failed. */
  private postProcess(
    library: DecoderLibrary,
    handle: number,
    output: number,
    lengths: number[],
  ): number[] | undefined {
    if (this.buffers.resize(library, lengths)) this.logger.i(TAG, "malloc post process yuv.");
    if (this.table === 0) this.table = library.allocate(16);
    const { addresses } = this.buffers;
    // Rewritten each time, since resize may have moved the planes.
    library.writeInts(this.table, addresses);
    const strides = output + STRIDES;
    const failure = library.call("qrx30dec_post_process", handle, output, this.table, strides);
    if (failure === 0) return addresses;
    this.logger.w(TAG, "post process fail: ", failure);
    return undefined;
  }

  /** Tells the format of the picture, and answers its colours. */
  private readStreamParameters(library: DecoderLibrary, { handle, info }: Decoder): ColorInfo {
    // Needed for this one call, so it is freed below and isn't among the decoder's extra blocks.
    const block = allocateExtension(library, VIDEO_INFO);
    library.writeInts(info, [block]);
    library.call("qrx30dec_export_params", handle, info);
    const record = library.record(info, INFO_SIZE);
    const word = (position: number) => record.getInt32(position, true);
    const hasColours = word(60) !== 0;
    const colorInfo: ColorInfo = hasColours
      ? {
          colorRange: word(48) !== 0 ? ColorRange.AVCOL_RANGE_JPEG : ColorRange.AVCOL_RANGE_MPEG,
          colourPrimaries: word(64),
          transferCharacteristics: word(68),
          matrixCoefficients: word(72),
        }
      : unspecifiedColorInfo();
    // When word 44 is 0 the spread adds nothing and sar is absent.
    const format: DecodedPictureFormat = {
      width: word(16),
      height: word(20),
      codedWidth: word(8),
      codedHeight: word(12),
      ...(word(44) !== 0 && { sar: { width: word(52), height: word(56) } }),
      profile: vvcProfileName(word(28)),
      level: vvcLevelName(word(32)),
      chromaFormat: vvcChromaFormatName(word(4)),
      bitDepth: word(36),
      colorInfo,
    };
    freeExtension(library, VIDEO_INFO, block);
    this.logger.i(TAG, "video info", format);
    if (!hasColours) this.logger.i(TAG, "no colour_description_present_flag");
    this.emitter.emit(KEvents.DECODER_MEDIA_INFO, format);
    return colorInfo;
  }
}

function allocateExtension(library: DecoderLibrary, kind: Extension): number {
  return library.call("qrx30dec_alloc_decode_memory", kind, lendLabel(library, kind));
}

function freeExtension(library: DecoderLibrary, kind: Extension, address: number): void {
  library.call("qrx30dec_free_decode_memory", address, kind, lendLabel(library, kind));
}

/** A text that ends in a zero. */
function lendLabel(library: DecoderLibrary, kind: Extension): number {
  // TextEncoder adds no zero itself, and C code that reads the label needs one to find its end.
  return library.lend(new TextEncoder().encode(`${extensions[kind]}\0`));
}
