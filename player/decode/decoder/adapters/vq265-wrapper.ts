/*
 * Describes one WebAssembly library to the shared frame-library base and turns that library's
 * output records into frames. The constructor passes on names, configuration words and the record
 * size, while `readPicture` reads a record at fixed byte offsets, little-endian, and builds a
 * picture of three planes with 8 bits per sample.
 */
import type { Logger } from "#logging";
import { type EngineEmitter, PixelFormat, planeSizes } from "#player/base";
import type { YuvFrame, YuvPlane } from "#player/pipeline";
import type { DecoderEvents } from "../../contracts.ts";
import type { DecoderLibrary } from "../../library/decoder-library.ts";
import { FrameLibraryWrapper } from "./frame-library.ts";

const OUTPUT_SIZE = 80;

/** The library's configuration, word by word. Its pictures are planar 4:2:0, format 0. */
const configure = (threads: number) => [
  threads,
  /* b_use_pthread */ threads > 1 ? 1 : 0,
  /* nal_mode */ 0,
  /* pic_out_pos */ 0,
  /* bEnableOutputRecToFile */ 0,
  /* strRecYuvFileName */ 0,
  /* logLevel */ 0,
  /* outputPixfmt */ 0,
  /* b_alpha_decode */ 0,
  /* p_arg */ 0,
  /* p_log_func */ 0,
  /* b_zerobuffer_contains_ref */ 1,
];

/** Drives the maker's tz265 library, which decodes HEVC of 8 bits. */
export class Vq265Wrapper extends FrameLibraryWrapper {
  constructor(logger: Logger, emitter: EngineEmitter<DecoderEvents>) {
    super(logger, emitter, {
      tag: "vq265-wrapper",
      factory: "TZ265",
      prefix: "VQ265",
      emptyMessage: "vq265 wasm is null",
      configure,
      outputSize: OUTPUT_SIZE,
    });
  }

  protected readPicture(library: DecoderLibrary, output: number): YuvFrame | undefined {
    const record = library.record(output, OUTPUT_SIZE);
    const word = (position: number) => record.getInt32(position, true);
    // A zero in the first word means that there is no picture, and the rest of the record is not
    // looked at.
    if (word(0) === 0) return undefined;
    const width = word(24);
    const height = word(28);
    const chroma = PixelFormat.AV_PIX_FMT_YUV420P;
    // The planes may be larger than the picture: a stored size of 0 falls back to the visible one,
    // and the crop below cuts `width` by `height` from the top left corner.
    const [luma, half = luma] = planeSizes(word(32) || width, word(36) || height, chroma);
    // Addresses are 32-bit words from byte 4 and strides 16-bit words from byte 16, so plane 2 has
    // its address at 12 and its stride at 20.
    const plane = (index: number, rows: number): YuvPlane => {
      const stride = record.getInt16(16 + index * 2, true);
      const address = record.getUint32(4 + index * 4, true);
      return { bytes: library.bytes(address, stride * rows), stride, bits: 8 };
    };
    // Odd sizes round up: half of 181 rows is 90.5, which takes 91 rows of chroma.
    const chromaHeight = Math.ceil(half.height);
    return {
      format: {
        width: luma.width,
        height: luma.height,
        chroma,
        chromaWidth: Math.ceil(half.width),
        chromaHeight,
        cropLeft: 0,
        cropTop: 0,
        cropWidth: width,
        cropHeight: height,
        displayWidth: 0,
        displayHeight: 0,
        pts: word(64),
      },
      y: plane(0, luma.height),
      u: plane(1, chromaHeight),
      v: plane(2, chromaHeight),
    };
  }
}
