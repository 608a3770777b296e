/** Below the first block, so that address 0 names none. */
const FIRST_ADDRESS = 1024;
const ALIGNMENT = 16;
const FIRST_SIZE = 2 ** 20;
const LARGEST_SIZE = 2 ** 30;

interface Block {
  address: number;
  size: number;
}

/** The engine's memory, in which callers leave bytes for it. */
export class Heap {
  /** Replaced by a larger array when the memory grows. */
  bytes = new Uint8Array(FIRST_SIZE);
  /** Blocks in use, by address. */
  private readonly blocks: Block[] = [];

  /** Address of a new block, or 0 when there is no room. */
  allocate(byteCount: number): number {
    const size = Math.max(1, Math.ceil(byteCount / ALIGNMENT)) * ALIGNMENT;
    let address = FIRST_ADDRESS;
    let index = 0;
    for (const block of this.blocks) {
      if (block.address - address >= size) break;
      address = block.address + block.size;
      index++;
    }
    if (!this.reach(address + size)) return 0;
    this.blocks.splice(index, 0, { address, size });
    return address;
  }

  free(address: number): void {
    const index = this.blocks.findIndex((block) => block.address === address);
    if (index >= 0) this.blocks.splice(index, 1);
  }

  /** The bytes of a block as they are now; gone with its next use. */
  read(address: number, byteCount: number): Uint8Array {
    return this.bytes.subarray(address, address + byteCount);
  }

  private reach(end: number): boolean {
    if (end <= this.bytes.length) return true;
    if (!(end <= LARGEST_SIZE)) return false;
    try {
      const grown = new Uint8Array(Math.min(LARGEST_SIZE, Math.max(end, this.bytes.length * 2)));
      grown.set(this.bytes);
      this.bytes = grown;
      return true;
    } catch {
      return false; // The browser has no room either.
    }
  }
}
