import { appendFile, mkdir, rename, stat } from "node:fs/promises";
import { dirname } from "node:path";

/** The file tells what users did, so it isn't kept for ever. */
const LARGEST_FILE = 10 * 1024 * 1024;

/** A file of JSON lines. A full one is set aside, in place of the one before it. */
export class PackageLog {
  private writing: Promise<void> = Promise.resolve();

  constructor(
    private readonly path: string,
    private readonly limit = LARGEST_FILE,
  ) {}

  /** Settles when the line is written. */
  add(entry: object): Promise<void> {
    const line = `${JSON.stringify(entry)}\n`;
    this.writing = this.writing.then(() => this.write(line)).catch(console.error);
    return this.writing;
  }

  private async write(line: string): Promise<void> {
    const path = this.path;
    // Whoever reads the file may also delete it, or its folder.
    await mkdir(dirname(path), { recursive: true });
    const isFull = await stat(path).then(
      ({ size }) => size > this.limit,
      () => false,
    );
    if (isFull) await rename(path, path.replace(/(\.\w+)$/, ".old$1"));
    await appendFile(path, line);
  }
}
