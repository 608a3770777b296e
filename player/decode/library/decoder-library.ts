import type { DecLib } from "../contracts.ts";
import { checkIntegrity } from "./integrity.ts";

/** What a library's script makes, as far as it is used here. */
interface LibraryModule {
  /** Replaced when the memory grows. */
  HEAPU8: Uint8Array;
  getValue(address: number, type: "i8"): number;
  /** Only builds for threads have it. */
  PThread?: { terminateAllThreads(): void };
  /** Exported functions, with "_" in front of their names. */
  [name: string]: unknown;
}

/** A running decoder library, with its memory. Addresses and numbers are little-endian, of 32 bits. */
export class DecoderLibrary {
  private lent = { address: 0, size: 0 };

  private constructor(private readonly module: LibraryModule) {}

  /** `factory` is the name under which the glue script leaves the function that starts the library. */
  static async start(lib: DecLib, factory: string): Promise<DecoderLibrary> {
    await checkIntegrity(lib);
    const glue = lib.js.data ?? "";
    const start = new Function(`${glue}\nreturn ${factory};`)();
    const workerUrl = lib.jsw && URL.createObjectURL(new Blob([lib.jsw.data ?? ""]));
    try {
      const module: LibraryModule = await start({
        wasmBinary: lib.wasm.data,
        ...(workerUrl && {
          mainScriptUrlOrBlob: new Blob([glue]),
          locateFile: (name: string) => (name.endsWith(".worker.js") ? workerUrl : undefined),
        }),
      });
      return new DecoderLibrary(module);
    } finally {
      // All threads have started by now.
      if (workerUrl) URL.revokeObjectURL(workerUrl);
    }
  }

  has(name: string): boolean {
    return typeof this.module[`_${name}`] === "function";
  }

  /** Calls an exported function. One without an answer answers 0. */
  call(name: string, ...args: number[]): number {
    const exported = this.module[`_${name}`];
    if (typeof exported !== "function") throw new Error(`The decoder library has no ${name}`);
    return Number(exported(...args) ?? 0);
  }

  /** Valid until the library is called again: its memory may grow. */
  get memory(): Uint8Array {
    // Another thread may have made it grow; reading a value makes the script look.
    this.module.getValue(0, "i8");
    return this.module.HEAPU8;
  }

  bytes(address: number, length: number): Uint8Array {
    return this.memory.subarray(address, address + length);
  }

  /** A record in the library's memory, valid as long as `memory`. */
  record(address: number, size: number): DataView {
    const { buffer, byteOffset } = this.memory;
    return new DataView(buffer, byteOffset + address, size);
  }

  readInt(address: number): number {
    return this.record(address, 4).getInt32(0, true);
  }

  writeInts(address: number, values: readonly number[]): void {
    const record = this.record(address, values.length * 4);
    values.forEach((value, index) => {
      record.setInt32(index * 4, value, true);
    });
  }

  /** A new block, all zero. */
  allocate(size: number): number {
    const address = this.call("malloc", size);
    if (address === 0) throw new Error(`The decoder library has no ${size} bytes left`);
    this.bytes(address, size).fill(0);
    return address;
  }

  release(address: number): void {
    if (address !== 0) this.call("free", address);
  }

  /** Copies the bytes in for the next call alone, and answers where they lie. */
  lend(data: Uint8Array): number {
    if (data.length > this.lent.size) {
      this.release(this.lent.address);
      this.lent = { address: 0, size: 0 };
      this.lent = { address: this.allocate(data.length), size: data.length };
    }
    this.memory.set(data, this.lent.address);
    return this.lent.address;
  }

  /** Ends the library's threads, as the end of a worker does by itself. */
  destroy(): void {
    this.module.PThread?.terminateAllThreads();
  }
}
