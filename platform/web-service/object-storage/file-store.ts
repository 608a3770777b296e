import { createHash, randomUUID } from "node:crypto";
import { createReadStream, mkdirSync, readdirSync, rmSync } from "node:fs";
import { rm } from "node:fs/promises";
import { join } from "node:path";
import { Readable } from "node:stream";
import { writeStream } from "../records/write-stream.ts";

export interface StoredFile {
  /** Name in the store's folder, chosen by the store. */
  name: string;
  size: number;
  md5: string;
}

/** Bytes under names of its own. A stream that breaks off leaves no file. */
export class FileStore {
  constructor(private readonly folder: string) {
    mkdirSync(folder, { recursive: true });
  }

  pathOf(name: string): string {
    return join(this.folder, name);
  }

  async receive(bytes: Readable): Promise<StoredFile> {
    const name = randomUUID();
    const hash = createHash("md5");
    let size = 0;
    async function* counted(): AsyncGenerator<Buffer> {
      // A request that can't be stored stays open, so that the client hears why.
      for await (const chunk of bytes.iterator({ destroyOnReturn: false })) {
        hash.update(chunk);
        size += chunk.length;
        yield chunk;
      }
    }
    await writeStream(this.pathOf(name), counted, true);
    return { name, size, md5: hash.digest("hex") };
  }

  /** Writes the files one after another into a new one. */
  join(names: string[]): Promise<StoredFile> {
    const pathOf = (name: string) => this.pathOf(name);
    async function* bytes(): AsyncGenerator<Buffer> {
      for (const name of names) yield* createReadStream(pathOf(name), { highWaterMark: 1 << 20 });
    }
    return this.receive(Readable.from(bytes(), { objectMode: false, highWaterMark: 1 << 20 }));
  }

  async remove(names: Iterable<string>): Promise<void> {
    for (const name of names) await rm(this.pathOf(name), { force: true });
  }

  /** Clears what a kill left behind: parts and half files that nothing names any more. */
  removeAllBut(names: Set<string>): void {
    for (const name of readdirSync(this.folder)) if (!names.has(name)) rmSync(this.pathOf(name));
  }
}
