/** Received byte arrays, read as one stream. `put` keeps the arrays as they are. */
export class ChunkQueue {
  static readonly MAX_CACHE_SIZE = 500 * 1024 * 1024;

  private chunks: Uint8Array[] = [];
  /** Bytes in `chunks`, those before `offset` included. */
  private total = 0;
  /** Where the unread bytes of the first chunk begin. */
  private offset = 0;

  get unreadLen(): number {
    return this.total - this.offset;
  }

  put(bytes: Uint8Array): void {
    if (this.unreadLen + bytes.length >= ChunkQueue.MAX_CACHE_SIZE) {
      throw new Error("max cache size");
    }
    if (bytes.length === 0) return;
    this.chunks.push(bytes);
    this.total += bytes.length;
  }

  /**
   * Takes the next bytes as an array that shares its buffer with nobody, so that the buffer may be
   * transferred to another thread. Answers nothing while fewer bytes are held.
   */
  get(count: number): Uint8Array | undefined {
    const bytes = this.getView(count);
    if (!bytes || bytes.byteLength === bytes.buffer.byteLength) return bytes;
    return bytes.slice();
  }

  /**
   * Takes the next bytes without copying where they lie in one received array. The view shares
   * that array's buffer: for bytes that are only read, or copied onwards.
   */
  getView(count: number): Uint8Array | undefined {
    const bytes = this.peekView(count);
    if (bytes) this.skip(count);
    return bytes;
  }

  /** A copy of the next bytes, which stay in the queue. */
  read(count: number): Uint8Array | undefined {
    const bytes = this.peekView(count);
    return bytes && this.isOneChunk(count) ? bytes.slice() : bytes;
  }

  /** Like `read`, but a view where the bytes lie in one received array. */
  peekView(count: number): Uint8Array | undefined {
    if (!this.holds(count)) return undefined;
    if (count === 0) return new Uint8Array(0);
    if (this.isOneChunk(count)) {
      const chunk = this.chunks[0];
      return count === chunk.length ? chunk : chunk.subarray(this.offset, this.offset + count);
    }
    const bytes = new Uint8Array(count);
    let filled = 0;
    let offset = this.offset;
    for (const chunk of this.chunks) {
      const taken = Math.min(chunk.length - offset, count - filled);
      bytes.set(chunk.subarray(offset, offset + taken), filled);
      filled += taken;
      if (filled === count) break;
      offset = 0;
    }
    return bytes;
  }

  /** Drops the next bytes; does nothing while fewer are held. */
  skip(count: number): void {
    if (!this.holds(count)) return;
    let offset = this.offset + count;
    let read = 0;
    while (read < this.chunks.length && offset >= this.chunks[read].length) {
      offset -= this.chunks[read].length;
      this.total -= this.chunks[read].length;
      read++;
    }
    if (read > 0) this.chunks.splice(0, read);
    this.offset = offset;
  }

  clear(): void {
    this.chunks = [];
    this.total = 0;
    this.offset = 0;
  }

  /** Counts come from the media as well, so anything may be asked for. */
  private holds(count: number): boolean {
    return count >= 0 && count <= this.unreadLen;
  }

  private isOneChunk(count: number): boolean {
    return this.chunks.length > 0 && this.offset + count <= this.chunks[0].length;
  }
}
