import { Readable } from "node:stream";
import type { FileStore, StoredFile } from "../object-storage/file-store.ts";

export interface FetchLimits {
  /** In bytes. */
  mostBytes: number;
  /** In milliseconds, for the whole file. */
  time: number;
}

/** Stores what a link leads to. Rejects when that isn't a file on the web within the limits. */
export async function fetchFile(
  link: URL,
  files: FileStore,
  { mostBytes, time }: FetchLimits,
): Promise<StoredFile> {
  if (!/^https?:$/.test(link.protocol)) throw new Error(`"${link.protocol}" isn't fetched`);
  const { ok, status, body } = await fetch(link, { signal: AbortSignal.timeout(time) });
  if (!ok || !body) throw new Error(`${link.host} answered with ${status}`);
  async function* withinLimit(bytes: AsyncIterable<Uint8Array>) {
    let size = 0;
    for await (const chunk of bytes) {
      size += chunk.byteLength;
      if (size > mostBytes) throw new Error(`The file has more than ${mostBytes} bytes`);
      yield chunk;
    }
  }
  return files.receive(Readable.from(withinLimit(body)));
}
