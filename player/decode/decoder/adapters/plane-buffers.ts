import type { DecoderLibrary } from "../../library/decoder-library.ts";

/** Room for three planes in a library's memory, in which it changes pictures after decoding. */
export class PlaneBuffers {
  /** Of Y, U and V. */
  addresses: number[] = [];
  private lengths: number[] = [];

  /** Answers whether there is new room, because the planes have other sizes than before. */
  resize(library: DecoderLibrary, lengths: number[]): boolean {
    if (this.addresses.length > 0 && lengths.every((length, i) => length === this.lengths[i]))
      return false;
    this.release(library);
    const [y = 0, u = 0, v = 0] = lengths;
    const start = library.allocate(y + u + v);
    this.addresses = [start, start + y, start + y + u];
    this.lengths = lengths;
    return true;
  }

  release(library: DecoderLibrary): void {
    library.release(this.addresses[0] ?? 0);
    this.addresses = [];
    this.lengths = [];
  }
}
