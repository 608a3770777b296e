import { randomUUID } from "node:crypto";
import { renameSync, rmSync, writeFileSync } from "node:fs";
import { rm, writeFile } from "node:fs/promises";

/** What a write that was cut off leaves beside the file it was meant for. */
export const UNFINISHED_SUFFIX = ".unfinished";

const unfinishedName = (path: string) => `${path}.${randomUUID()}${UNFINISHED_SUFFIX}`;
const options = { flush: true, mode: 0o600 };

/** Readers and a restart after a kill find either the old text or the new one, never a part. */
export function writeWhole(path: string, text: string): void {
  const unfinished = unfinishedName(path);
  try {
    writeFileSync(unfinished, text, options);
    renameSync(unfinished, path);
  } catch (error) {
    // Each try would leave another part on a disk that is full.
    rmSync(unfinished, { force: true });
    throw error;
  }
}

/** Writes a long text in the background, and answers the name under which it waits to be renamed. */
export async function writeUnfinished(path: string, text: string): Promise<string> {
  const unfinished = unfinishedName(path);
  try {
    await writeFile(unfinished, partsOf(text), options);
    return unfinished;
  } catch (error) {
    await rm(unfinished, { force: true });
    throw error;
  }
}

/** Characters that are encoded at once. */
const PART = 1_000_000;

function* partsOf(text: string): Generator<string> {
  for (let start = 0; start < text.length; ) {
    const end = start + PART;
    // Half a character can't be encoded.
    const isHalf = /[\uD800-\uDBFF]/.test(text.charAt(end - 1));
    const part = text.slice(start, isHalf ? end + 1 : end);
    yield part;
    start += part.length;
  }
}
