/*
 * Adapts the shared frame-library wrapper to the qrx codecs: it names the functions, picks the
 * layout of the output record by codec and turns a filled record into a YUV frame. The base class
 * drives it, calling onStarted before a decoder exists and readPicture after each successful
 * fetch. For qrx6 the planes may first go through a post-processing step on copies, whose memory
 * is reused between pictures of the same size and given back in release.
 */
import type { Logger } from "#logging";
import { CodecType, type EngineEmitter, PixelFormat, planeSizes } from "#player/base";
import type { YuvFrame } from "#player/pipeline";
import type { DecoderEvents } from "../../contracts.ts";
import type { DecoderLibrary } from "../../library/decoder-library.ts";
import { FrameLibraryWrapper } from "./frame-library.ts";
import { PlaneBuffers } from "./plane-buffers.ts";

/** Where the output record has its fields. The later codecs put a picture order count in between. */
interface OutputLayout {
  size: number;
  planes: number;
  strides: number;
  /** Width, height, coded width and coded height. */
  sizes: number;
  pts: number;
}

/**
 * Positions are in bytes. Here three addresses start at 4, three 16-bit strides at 16, four sizes
 * at 24, and the 8 bytes of pts at 56 end the 64-byte record.
 */
const basicLayout: OutputLayout = { size: 64, planes: 4, strides: 16, sizes: 24, pts: 56 };
const extendedLayout: OutputLayout = { size: 65536, planes: 8, strides: 20, sizes: 32, pts: 64 };

/** Threads, queueDecode, picOutPos, planar 4:2:0 as format 0, and whether there are threads. */
const configure = (threads: number) => [threads, 0, 0, 0, threads > 1 ? 1 : 0];

/** Drives the maker's qrx libraries. */
export class QrxWrapper extends FrameLibraryWrapper {
  private readonly layout: OutputLayout;
  private canPostProcess = false;
  private readonly buffers = new PlaneBuffers();

  constructor(
    logger: Logger,
    emitter: EngineEmitter<DecoderEvents>,
    private readonly codec: CodecType = CodecType.qrx4,
  ) {
    const isExtended = codec === CodecType.qrx5 || codec === CodecType.qrx6;
    const layout = isExtended ? extendedLayout : basicLayout;
    super(logger, emitter, {
      tag: "qrx-wrapper",
      factory: "QRXDecoder",
      prefix: "QRX",
      emptyMessage: "qrx wasm is null",
      configure,
      outputSize: layout.size,
    });
    this.layout = layout;
  }

  protected override onStarted(library: DecoderLibrary): void {
    const isDetected = library.has("QRXDecoderPostProcess");
    if (isDetected) this.logger.i(this.traits.tag, "post process func detected.");
    // Finding the function isn't enough: it is used for qrx6 alone.
    this.canPostProcess = isDetected && this.codec === CodecType.qrx6;
    if (this.canPostProcess) this.logger.i(this.traits.tag, "qrx6 post process on.");
  }

  protected override release(library: DecoderLibrary): void {
    // The decoder goes before the copies that it was handed.
    super.release(library);
    this.buffers.release(library);
  }

  protected readPicture(library: DecoderLibrary, output: number): YuvFrame | undefined {
    const { size, planes, strides, sizes, pts } = this.layout;
    const record = library.record(output, size);
    const word = (position: number) => record.getInt32(position, true);
    // pushNalus clears this word before decoding, so a zero means that no picture was written.
    if (word(0) === 0) return undefined;
    const height = word(sizes + 4);
    const chroma = PixelFormat.AV_PIX_FMT_YUV420P;
    const codedWidth = word(sizes + 8) || word(sizes);
    const codedHeight = word(sizes + 12) || height;
    const [luma, half = luma] = planeSizes(codedWidth, codedHeight, chroma);
    const strideOf = (index: number) => record.getInt16(strides + index * 2, true);
    // With strides of 1920 and 960 and 1080 rows, Y takes 2073600 bytes, and U and V take 518400
    // each.
    const lengths = [
      strideOf(0) * height,
      ...[1, 2].map((i) => Math.ceil((strideOf(i) * height) / 2)),
    ];
    let addresses = [0, 1, 2].map((index) => record.getUint32(planes + index * 4, true));
    const time = Number(record.getBigInt64(pts, true));
    const rows = [strideOf(0), strideOf(1), strideOf(2)];
    // Everything needed from the record has been read by now: postProcess may allocate, and memory
    // that grows detaches views made before.
    if (this.canPostProcess) addresses = this.postProcess(library, output, addresses, lengths);
    const [y, u, v] = addresses.map((address, index) => ({
      bytes: library.bytes(address, lengths[index]),
      stride: rows[index],
      bits: 8,
    }));
    return {
      format: {
        width: luma.width,
        height: luma.height,
        chroma,
        chromaWidth: Math.ceil(half.width),
        chromaHeight: Math.ceil(half.height),
        cropLeft: 0,
        cropTop: 0,
        cropWidth: luma.width,
        cropHeight: luma.height,
        displayWidth: 0,
        displayHeight: 0,
        pts: time,
      },
      y,
      u,
      v,
    };
  }

  /** The library changes copies of the planes: its own still serve as references. */
  private postProcess(
    library: DecoderLibrary,
    output: number,
    planes: number[],
    lengths: number[],
  ): number[] {
    if (this.buffers.resize(library, lengths))
      this.logger.i(this.traits.tag, "malloc post process yuv.");
    const copies = this.buffers.addresses;
    // Taken after resize, whose allocation can replace the memory's buffer.
    const { memory } = library;
    planes.forEach((plane, index) => {
      memory.copyWithin(copies[index], plane, plane + lengths[index]);
    });
    // Points the record at the copies, so that the library works on them and not on its reference
    // planes.
    library.writeInts(output + this.layout.planes, copies);
    this.call(library, "DecoderPostProcess", this.decoder, output);
    return copies;
  }
}
