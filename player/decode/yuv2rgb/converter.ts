import type { Logger } from "#logging";
import embedded from "./converter.generated.json";

const TAG = "lib-yuv2rgb-wrapper";

const MAP_BYTES = 4096 * 4096 * 4;

/** What the converter's script makes. Its memory may grow, and is then another array. */
interface ConverterModule {
  HEAPU8: Uint8Array<ArrayBuffer>;
  _malloc(size: number): number;
  _free(address: number): void;
  _get_map_ptr(): number;
  _yuv2rgb(...addressesAndFormat: number[]): void;
}

interface Block {
  address: number;
  size: number;
}

/** The WebAssembly module that looks up the colour of every pixel in a map. */
export class Converter {
  private module: ConverterModule | undefined;
  /** For Y, U, V and the result. */
  private blocks: Block[] = [];

  constructor(private readonly logger: Logger) {}

  get inited(): boolean {
    return this.module !== undefined;
  }

  /** 4096 rows of 4096 RGBA pixels; nothing before the start. To be read again after every wait. */
  get map(): Uint8Array<ArrayBuffer> | undefined {
    const { module } = this;
    if (!module) return undefined;
    const start = module._get_map_ptr();
    return module.HEAPU8.subarray(start, start + MAP_BYTES);
  }

  async init(): Promise<void> {
    this.logger.i(TAG, "init libyuv2rgb.");
    const script = atob(embedded.script);
    const start = new Function(`${script}\nreturn VeskYUV2RGB;`)();
    this.module = await start({
      wasmBinary: Uint8Array.from(atob(embedded.module), (character) => character.charCodeAt(0)),
      mainScriptUrlOrBlob: new Blob([script], { type: "text/javascript" }),
    });
    this.logger.i(TAG, "inited.");
  }

  /** The planes have no gaps between their rows. `format`: width, height, chroma format, bits. */
  yuv2rgb(planes: Uint8Array[], output: Uint8ClampedArray, format: number[]): void {
    const { module } = this;
    if (!module) return;
    const sizes = [...planes, output].map(({ length }) => length);
    if (sizes.some((size, index) => size !== this.blocks[index]?.size)) {
      this.releaseBlocks(module);
      this.blocks = sizes.map((size) => ({ size, address: module._malloc(size) }));
    }
    const addresses = this.blocks.map(({ address }) => address);
    planes.forEach((plane, index) => {
      module.HEAPU8.set(plane, addresses[index]);
    });
    module._yuv2rgb(...addresses, ...format);
    const result = addresses[planes.length];
    output.set(module.HEAPU8.subarray(result, result + output.length));
  }

  destroy(): void {
    if (this.module) this.releaseBlocks(this.module);
    this.module = undefined;
  }

  private releaseBlocks(module: ConverterModule): void {
    for (const { address } of this.blocks) module._free(address);
    this.blocks = [];
  }
}
