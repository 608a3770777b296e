import type { FileStoreLog } from "#editor-kernel/contract";

/** Letters of the levels, each of which writes the lines of those before it too. */
const LEVELS = ["none", "e", "w", "i", "d", "v"];

/** Writes the worker's lines to the console, as far as the page's level asks for them. */
export class WorkerLog implements FileStoreLog {
  level = "none";

  d(tag: string, text: string): void {
    if (this.writes("d")) console.debug(tag, text);
  }

  e(tag: string, text: string): void {
    if (this.writes("e")) console.error(tag, text);
  }

  private writes(level: string): boolean {
    return LEVELS.indexOf(level) <= LEVELS.indexOf(this.level);
  }
}
