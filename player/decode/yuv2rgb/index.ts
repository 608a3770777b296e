import type { Logger } from "#logging";
import { type Destroyable, failureMessage, type PixelFormat } from "#player/base";
import type { ColorMatrix } from "../contracts.ts";
import { Converter } from "./converter.ts";
import { buildMap8bit } from "./map-8bit.ts";
import { loadMap10bit } from "./map-10bit.ts";

const TAG = "yuv2rgb";

type ReadyState = "notSet" | "loading" | "complete" | "error";

/** Turns pictures into pixels, for canvases without a graphics processor. Several sinks may share one. */
export class VeskPlayerYUV2RGB implements Destroyable {
  static readonly version = "1.0.0-alpha.8";
  readyState: ReadyState = "notSet";
  private readonly logger: Logger;
  private readonly converter: Converter;

  constructor({ logger }: { logger: Logger }) {
    this.logger = logger;
    this.converter = new Converter(logger);
  }

  /** For pictures of that matrix and depth. Answers whether all colours are there. */
  async initMap(matrix: ColorMatrix, _transfer: number, bits: number): Promise<boolean> {
    const { logger, converter } = this;
    const isFull = matrix[0] === 0;
    logger.i(TAG, "init yuv2rgb map. matrix: ", matrix, " full: ", isFull, " bit: ", bits);
    this.readyState = "loading";
    try {
      if (!converter.inited) {
        await converter.init();
        logger.i(TAG, "wasm inited.");
      }
      const readMap = () => converter.map;
      if (!readMap()) throw new Error("map null.");
      const isComplete =
        bits === 10
          ? await loadMap10bit(logger, isFull, readMap)
          : await buildMap8bit(matrix, readMap);
      this.readyState = isComplete ? "complete" : "error";
      return isComplete;
    } catch (failure) {
      logger.e(TAG, failureMessage(failure));
      this.readyState = "error";
      throw failure;
    }
  }

  /** The planes have no gaps between their rows. Nothing happens before the first `initMap`. */
  yuv2rgb(
    planes: [y: Uint8Array, u: Uint8Array, v: Uint8Array],
    output: Uint8ClampedArray,
    width: number,
    height: number,
    chroma: PixelFormat,
    bits: number,
  ): void {
    this.converter.yuv2rgb(planes, output, [width, height, chroma, bits]);
  }

  destroy(): void {
    this.logger.i(TAG, "destroy");
    this.converter.destroy();
    this.readyState = "notSet";
  }
}
