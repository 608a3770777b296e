import { createWriteStream } from "node:fs";
import { rm } from "node:fs/promises";
import type { Readable } from "node:stream";
import { pipeline } from "node:stream/promises";

/**
 * Writes all that comes into a new file. When it breaks off, no file is left.
 * @param flush whether the file has to outlive a loss of power
 */
export async function writeStream(
  path: string,
  bytes: Readable | (() => AsyncIterable<Uint8Array>),
  flush: boolean,
): Promise<void> {
  const file = createWriteStream(path, { flags: "wx", mode: 0o600, flush });
  const closed = new Promise<void>((resolve) => file.once("close", () => resolve()));
  try {
    await pipeline(bytes, file);
  } catch (error) {
    // It may only now be opened, and would be there again after it was removed.
    await closed;
    await rm(path, { force: true });
    throw error;
  }
}
