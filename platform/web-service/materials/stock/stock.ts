import { randomUUID } from "node:crypto";
import { existsSync, mkdirSync, readdirSync, rmSync } from "node:fs";
import { rename, rm } from "node:fs/promises";
import type { IncomingMessage, ServerResponse } from "node:http";
import { extname, join } from "node:path";
import { setImmediate as nextTurn } from "node:timers/promises";
import { contentTypeOf } from "../../http/content-type.ts";
import { Refusal } from "../../http/refusal.ts";
import { describeFile, sendFile } from "../../http/send-file.ts";
import { UNFINISHED_SUFFIX } from "../../records/write-whole.ts";

/** Where pages find the stock on the service. */
export const STOCK_PATH = "stock";

/**
 * Writes a file of the stock to a path that has its extension, perhaps out of other files of it. What it needs
 * meanwhile lies beside that under names that begin the same, and goes at the latest with the next start.
 */
export type MakeFile = (path: string, signal: AbortSignal, stock: Stock) => Promise<void>;

/**
 * Counts up whenever some files come out otherwise than before: those that an earlier version made are
 * made anew.
 */
const VERSION = "2";

/** Files that belong to everybody: each is made when it is first asked for, or shortly before, and kept. */
export class Stock {
  private readonly folder: string;
  private readonly making = new Map<string, Promise<string>>();
  /** Names of files to be made before they are asked for, the next one first. */
  private ahead: string[] = [];
  private isMakingAhead = false;
  private readonly closing = new AbortController();

  /** @param makers by the names of the files */
  constructor(
    folder: string,
    private readonly makers: ReadonlyMap<string, MakeFile>,
  ) {
    this.folder = join(folder, VERSION);
    mkdirSync(this.folder, { recursive: true });
    for (const name of readdirSync(folder)) {
      if (name !== VERSION) rmSync(join(folder, name), { recursive: true });
    }
    for (const name of readdirSync(this.folder)) {
      if (name.includes(UNFINISHED_SUFFIX)) rmSync(join(this.folder, name), { recursive: true });
    }
  }

  addressOf(name: string, origin: string): string {
    return `${origin}/${STOCK_PATH}/${name}`;
  }

  /** The path of a file, once it is there; nothing for a name that the stock doesn't know. */
  async fileOf(name: string): Promise<string | undefined> {
    const make = this.makers.get(name);
    if (!make) return undefined;
    // Without its ending, as uploads lie there too: by "*.jpg" ffmpeg would look for more than one file.
    const path = join(this.folder, name.replaceAll(/[/.]/g, "-"));
    if (existsSync(path)) return path;
    const making = this.making.get(name) ?? this.make(path, extname(name), make);
    this.making.set(name, making);
    return making.finally(() => this.making.delete(name));
  }

  /**
   * Makes files before they are asked for, one after the other. Those of an earlier call that are still to be made
   * are left: the user looks at something else by now.
   */
  makeAhead(names: readonly string[]): void {
    this.ahead = [...names];
    if (!this.isMakingAhead) void this.makeNextAhead();
  }

  /** Answers a page that shows or plays a file of the stock. */
  async serve(request: IncomingMessage, response: ServerResponse, name: string): Promise<void> {
    const reads = request.method === "GET" || request.method === "HEAD";
    const path = reads ? await this.fileOf(name) : undefined;
    const file = path && (await describeFile(path));
    if (!file) throw new Refusal("NOT_FOUND", "The stock doesn't hold this file", 404);
    await sendFile(request, response, { ...file, type: contentTypeOf(name) });
  }

  async close(): Promise<void> {
    this.ahead = [];
    this.closing.abort();
    await Promise.allSettled(this.making.values());
  }

  private async makeNextAhead(): Promise<void> {
    this.isMakingAhead = true;
    try {
      // The answer that offers the files goes first.
      await nextTurn();
      for (let name = this.ahead.shift(); name; name = this.ahead.shift()) await this.fileOf(name);
    } catch (error) {
      // It is tried again when the file is asked for.
      if (!this.closing.signal.aborted) console.error(error);
    } finally {
      this.isMakingAhead = false;
    }
  }

  private async make(path: string, ending: string, make: MakeFile): Promise<string> {
    const unfinished = `${path}.${randomUUID()}${UNFINISHED_SUFFIX}${ending}`;
    try {
      await make(unfinished, this.closing.signal, this);
      await rename(unfinished, path);
      return path;
    } finally {
      await rm(unfinished, { force: true });
    }
  }
}
