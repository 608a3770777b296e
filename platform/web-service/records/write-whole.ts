import { randomUUID } from "node:crypto";
import { renameSync, rmSync, writeFileSync } from "node:fs";

/** What a write that was cut off leaves beside the file it was meant for. */
export const unfinishedSuffix = ".unfinished";

/** Readers and a restart after a kill find either the old text or the new one, never a part. */
export function writeWhole(path: string, text: string): void {
  const unfinished = `${path}.${randomUUID()}${unfinishedSuffix}`;
  try {
    writeFileSync(unfinished, text, { flush: true, mode: 0o600 });
    renameSync(unfinished, path);
  } catch (error) {
    // Each try would leave another part on a disk that is full.
    rmSync(unfinished, { force: true });
    throw error;
  }
}
