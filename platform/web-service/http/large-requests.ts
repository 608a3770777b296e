import { randomUUID } from "node:crypto";
import { readFile, rm } from "node:fs/promises";
import type { IncomingMessage } from "node:http";
import { join } from "node:path";
import { writeStream } from "../records/write-stream.ts";
import { parseJson, receive } from "./body.ts";
import { Turns } from "./turns.ts";

/**
 * Requests that take hundreds of megabytes each while they are answered, so two are at a time. Each waits for its
 * turn in a file, once all of it has come: who sends slowly holds up nobody, and many don't fill the memory.
 */
export class LargeRequests {
  private readonly turns = new Turns(2);

  /** @param folder for the files */
  constructor(private readonly folder: string) {}

  /** @param limit in bytes */
  async answer(
    request: IncomingMessage,
    limit: number,
    answer: (sent: unknown) => Promise<void>,
  ): Promise<void> {
    const path = join(this.folder, randomUUID());
    try {
      await writeStream(path, () => receive(request, limit), false);
      await this.turns.take(async () => answer(await readSent(path)));
    } finally {
      await rm(path, { force: true });
    }
  }
}

async function readSent(path: string): Promise<unknown> {
  // Asked for as a text, it would come in many pieces and take twice the memory.
  const bytes = await readFile(path);
  return parseJson(bytes.toString("utf8"));
}
