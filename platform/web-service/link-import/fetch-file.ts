import { Readable } from "node:stream";
import type { FileStore, StoredFile } from "../object-storage/file-store.ts";
import { askPublicWeb } from "./public-web.ts";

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
  trusted?: ReadonlySet<string>,
): Promise<StoredFile> {
  const answer = await askPublicWeb(link, AbortSignal.timeout(time), trusted);
  if (answer.statusCode !== 200) {
    answer.destroy();
    throw new Error(`${link.host} answered with ${answer.statusCode}`);
  }
  async function* withinLimit(bytes: AsyncIterable<Uint8Array>) {
    let size = 0;
    for await (const chunk of bytes) {
      size += chunk.byteLength;
      if (size > mostBytes) throw new Error(`The file has more than ${mostBytes} bytes`);
      yield chunk;
    }
  }
  return files.receive(Readable.from(withinLimit(answer)));
}
