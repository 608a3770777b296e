import { mkdirSync, readdirSync, readFileSync, renameSync, rmSync } from "node:fs";
import { join } from "node:path";
import { UNFINISHED_SUFFIX, writeUnfinished, writeWhole } from "./write-whole.ts";

const SUFFIX = ".json";
/** Of a record that can't be read. It is kept for whoever knows how to repair it. */
const DAMAGED_SUFFIX = ".damaged";

/** Records of one kind: read from memory, each written to a file of its own before `put` returns. */
export class Collection<Item> {
  private readonly items = new Map<string, Item>();
  /** False when there is a damaged record: nobody knows what it holds, and which files it names. */
  readonly isComplete: boolean;

  constructor(private readonly folder: string) {
    mkdirSync(folder, { recursive: true });
    for (const name of readdirSync(folder)) {
      const path = join(folder, name);
      if (name.endsWith(UNFINISHED_SUFFIX)) rmSync(path);
      else if (name.endsWith(SUFFIX)) this.read(path, name.slice(0, -SUFFIX.length));
    }
    this.isComplete = !readdirSync(folder).some((name) => name.endsWith(DAMAGED_SUFFIX));
  }

  get(id: string): Item | undefined {
    return this.items.get(id);
  }

  values(): Iterable<Item> {
    return this.items.values();
  }

  find(matches: (item: Item) => boolean): Item | undefined {
    for (const item of this.items.values()) if (matches(item)) return item;
    return undefined;
  }

  deleteAll(matches: (item: Item) => boolean): void {
    for (const [id, item] of this.items) if (matches(item)) this.delete(id);
  }

  put(id: string, item: Item): void {
    writeWhole(this.pathOf(id), JSON.stringify(item));
    this.items.set(id, item);
  }

  /**
   * Puts a record that may be long: it is written while requests are answered.
   * @param change makes it of the current one, again when that has changed in the meantime
   */
  async putLater(id: string, change: (current: Item | undefined) => Item): Promise<void> {
    for (;;) {
      const current = this.items.get(id);
      const item = change(current);
      const unfinished = await writeUnfinished(this.pathOf(id), JSON.stringify(item));
      try {
        if (this.items.get(id) === current) {
          renameSync(unfinished, this.pathOf(id));
          this.items.set(id, item);
          return;
        }
      } finally {
        rmSync(unfinished, { force: true });
      }
    }
  }

  delete(id: string): void {
    rmSync(this.pathOf(id), { force: true });
    this.items.delete(id);
  }

  private read(path: string, name: string): void {
    try {
      const item = JSON.parse(readFileSync(path, "utf8"));
      if (typeof item !== "object" || item === null) throw new Error("It holds no record");
      this.items.set(decodeURIComponent(name), item);
    } catch (cause) {
      const kept = path + DAMAGED_SUFFIX;
      renameSync(path, kept);
      console.error(`A record can't be read. It is left out, and kept as ${kept}:`, cause);
    }
  }

  private pathOf(id: string): string {
    return join(this.folder, encodeURIComponent(id) + SUFFIX);
  }
}
