import { type Unzipped, unzip } from "fflate";
import type { EngineFileSystem } from "./abi.ts";
import type { ByteStream } from "./protocol.ts";

type Bytes = Uint8Array<ArrayBuffer>;

const ENTRY_EXISTS = 20;
const ZIP_SIGNATURE = [0x50, 0x4b, 0x03, 0x04];

export interface FileStoreLog {
  d(tag: string, text: string): void;
  e(tag: string, text: string): void;
}

/** Stores files in the engine's file system, ZIP archives unpacked, wherever that engine runs. */
export class FileStore {
  constructor(
    private readonly fs: EngineFileSystem,
    private readonly log: FileStoreLog,
  ) {}

  /** Makes a folder with its parents and goes there. */
  chdir(folder: string): void {
    this.fs.chdir(this.makeFolder(folder));
  }

  readFileContent(path: string): string {
    return this.fs.readFile(path, { encoding: "utf8" });
  }

  async storeFileContent(stream: ByteStream, path: string): Promise<void> {
    this.ensurePapaDirectoryExist(path);
    await readFrom(stream, (chunks) => this.writeChunks(path, chunks));
  }

  async storeUnzipFileContent(stream: ByteStream, folder: string): Promise<void> {
    await this.storeUnzipFileBytes(await readAll(stream), folder);
  }

  /** Unpacks a ZIP archive into a folder. */
  async storeUnzipFileBytes(bytes: Uint8Array, folder: string): Promise<void> {
    const target = this.makeFolder(folder);
    for (const [name, content] of Object.entries(await unpack(bytes))) {
      const inside = pathInside(name);
      if (inside === undefined) {
        this.log.e("[storeUnzipFileContent]", `entry outside of the folder: ${name}`);
        continue;
      }
      const path = target + inside;
      this.ensurePapaDirectoryExist(path);
      this.fs.writeFile(path, content);
      this.log.d("[storeUnzipFileContent]", `store file:${path}`);
    }
  }

  /** Stores a plain file at the path; a ZIP archive is unpacked into the path as a folder. */
  async storeFileContentAutoUnzip(stream: ByteStream, path: string): Promise<void> {
    this.ensurePapaDirectoryExist(path);
    await readFrom(stream, (chunks) => this.storeByKind(chunks, path));
  }

  /** Makes every folder above a path; a leading "/" isn't kept, so they start at the current folder. */
  private ensurePapaDirectoryExist(path: string): void {
    let folder = "";
    for (const part of path.split("/").filter(Boolean).slice(0, -1)) {
      folder += `${part}/`;
      try {
        this.fs.mkdir(folder);
      } catch (error) {
        const text = `path: ${path} fail: ${JSON.stringify(error)}`;
        if (errorNumber(error) === ENTRY_EXISTS) this.log.d("[ensurePapaDirectoryExist]", text);
        else this.log.e("[ensurePapaDirectoryExist]", text);
      }
    }
  }

  private async storeByKind(chunks: AsyncIterableIterator<Bytes>, path: string): Promise<void> {
    const head: Bytes[] = [];
    let size = 0;
    while (size < ZIP_SIGNATURE.length) {
      const { done, value } = await chunks.next();
      if (done) break;
      head.push(value);
      size += value.length;
    }
    if (size < ZIP_SIGNATURE.length) {
      const facts = `${path} file size: ${head[0]?.length ?? 0} chunks: ${head.length}`;
      this.log.e("[storeFileContentAutoUnzip]", facts);
    }

    const start = await join(head);
    const all = startWith(start, chunks);
    if (ZIP_SIGNATURE.every((byte, index) => start[index] === byte)) {
      await this.storeUnzipFileBytes(await readAll(all), path);
    } else {
      await this.writeChunks(path, all);
    }
  }

  private async writeChunks(path: string, chunks: AsyncIterable<Uint8Array>): Promise<void> {
    const file = this.fs.open(path, "w+");
    try {
      for await (const chunk of chunks) this.fs.write(file, chunk, 0, chunk.length);
    } finally {
      this.fs.close(file);
    }
  }

  private makeFolder(folder: string): string {
    const path = folder.endsWith("/") ? folder : `${folder}/`;
    // A name below the folder makes the folder itself one of the parents.
    this.ensurePapaDirectoryExist(`${path}entry`);
    return path;
  }
}

/** Cancels a stream that isn't read to its end, and with it the download that it comes from. */
async function readFrom(
  stream: ByteStream,
  read: (chunks: AsyncIterableIterator<Bytes>) => Promise<void>,
): Promise<void> {
  const chunks = stream.values();
  try {
    await read(chunks);
  } finally {
    await chunks.return?.();
  }
}

async function readAll(chunks: AsyncIterable<Bytes>): Promise<Bytes> {
  const parts: Bytes[] = [];
  for await (const chunk of chunks) parts.push(chunk);
  return join(parts);
}

async function join(parts: Bytes[]): Promise<Bytes> {
  return new Uint8Array(await new Blob(parts).arrayBuffer());
}

async function* startWith(first: Bytes, rest: AsyncIterable<Bytes>): AsyncIterable<Bytes> {
  yield first;
  yield* rest;
}

/** The files of an archive by name, without what macOS adds for itself. */
function unpack(bytes: Uint8Array): Promise<Unzipped> {
  const isWanted = (name: string) =>
    !name.endsWith("/") && !name.endsWith(".DS_Store") && !name.startsWith("__MACOSX");
  return new Promise((resolve, reject) => {
    unzip(bytes, { filter: ({ name }) => isWanted(name) }, (error, files) => {
      if (error) reject(new Error(`The archive can't be read: ${error.message}`));
      else resolve(files);
    });
  });
}

/** The name without "." and ".."; nothing when it leads out of the folder it is unpacked into. */
function pathInside(name: string): string | undefined {
  const parts: string[] = [];
  for (const part of name.split("/")) {
    if (part === "" || part === ".") continue;
    if (part !== "..") parts.push(part);
    else if (parts.pop() === undefined) return undefined;
  }
  return parts.join("/") || undefined;
}

function errorNumber(error: unknown): unknown {
  return typeof error === "object" && error !== null && "errno" in error ? error.errno : undefined;
}
