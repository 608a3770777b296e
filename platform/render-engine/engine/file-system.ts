import type { EngineFileError, EngineFileHandle, EngineFileSystem } from "#editor-kernel/contract";

const EXISTS = 20;
const MISSING = 44;

class FileError extends Error implements EngineFileError {
  override readonly name = "FileError";

  constructor(
    readonly errno: number,
    message: string,
  ) {
    super(message);
  }
}

type Folder = Map<string, Folder | File>;

class File {
  private bytes = new Uint8Array();
  private size = 0;

  get content(): Uint8Array<ArrayBuffer> {
    return this.bytes.subarray(0, this.size);
  }

  write(part: Uint8Array, position: number): void {
    const end = position + part.length;
    if (end > this.bytes.length) {
      // Doubled, so that a long stream of small parts isn't copied each time.
      const grown = new Uint8Array(Math.max(end, this.bytes.length * 2));
      grown.set(this.content);
      this.bytes = grown;
    }
    this.bytes.set(part, position);
    this.size = Math.max(this.size, end);
  }
}

interface OpenFile {
  file: File;
  position: number;
}

/** Fonts and media by path, in memory. */
export class FileSystem implements EngineFileSystem {
  private readonly root: Folder = new Map();
  private readonly openFiles = new Map<number, OpenFile>();
  private folder: string[] = [];
  private lastFd = 2;

  cwd(): string {
    return `/${this.folder.join("/")}`;
  }

  chdir(folder: string): void {
    const parts = this.resolve(folder);
    this.folderAt(parts, folder);
    this.folder = parts;
  }

  mkdir(folder: string): void {
    const { parent, name } = this.place(folder);
    if (!name || parent.has(name)) throw new FileError(EXISTS, `${folder} exists already`);
    parent.set(name, new Map());
  }

  open(path: string, flags: "r" | "w+"): EngineFileHandle {
    const file = flags === "r" ? this.fileAt(path) : this.newFile(path);
    const fd = ++this.lastFd;
    this.openFiles.set(fd, { file, position: 0 });
    return { fd };
  }

  write(
    handle: EngineFileHandle,
    bytes: Uint8Array,
    offset: number,
    length: number,
    position?: number,
  ): number {
    const open = this.openFiles.get(handle.fd);
    if (!open) throw new FileError(MISSING, "The file isn't open");
    const part = bytes.subarray(offset, offset + length);
    const start = position ?? open.position;
    open.file.write(part, start);
    if (position === undefined) open.position = start + part.length;
    return part.length;
  }

  close(handle: EngineFileHandle): void {
    this.openFiles.delete(handle.fd);
  }

  readFile(path: string): Uint8Array<ArrayBuffer>;
  readFile(path: string, options: { encoding: "utf8" }): string;
  readFile(path: string, options?: { encoding: "utf8" }) {
    const { content } = this.fileAt(path);
    return options ? new TextDecoder().decode(content) : content;
  }

  writeFile(path: string, content: Uint8Array | string): void {
    const bytes = typeof content === "string" ? new TextEncoder().encode(content) : content;
    this.newFile(path).write(bytes, 0);
  }

  /** The file at a path; for a folder, such as an unpacked archive, the first one in it with such a name. */
  findFile(path: string, name: RegExp): Uint8Array<ArrayBuffer> {
    const place = this.place(path);
    const found = place.parent.get(place.name);
    const file = found instanceof Map ? firstFile(found, name) : found;
    if (!file) throw new FileError(MISSING, `There is no file ${path}`);
    return file.content;
  }

  /** An empty file in place of what the path named. */
  private newFile(path: string): File {
    const { parent, name } = this.place(path);
    if (!name || parent.get(name) instanceof Map) {
      throw new FileError(EXISTS, `${path} is a folder`);
    }
    const file = new File();
    parent.set(name, file);
    return file;
  }

  private fileAt(path: string): File {
    const { parent, name } = this.place(path);
    const file = parent.get(name);
    if (!(file instanceof File)) throw new FileError(MISSING, `There is no file ${path}`);
    return file;
  }

  private place(path: string): { parent: Folder; name: string } {
    const parts = this.resolve(path);
    const name = parts.pop() ?? "";
    return { parent: this.folderAt(parts, path), name };
  }

  private folderAt(parts: string[], path: string): Folder {
    let folder = this.root;
    for (const part of parts) {
      const next = folder.get(part);
      if (!(next instanceof Map)) throw new FileError(MISSING, `There is no folder for ${path}`);
      folder = next;
    }
    return folder;
  }

  private resolve(path: string): string[] {
    const parts = path.startsWith("/") ? [] : [...this.folder];
    for (const part of path.split("/")) {
      if (part === "..") parts.pop();
      else if (part !== "" && part !== ".") parts.push(part);
    }
    return parts;
  }
}

function firstFile(folder: Folder, wanted: RegExp): File | undefined {
  for (const [name, entry] of folder) {
    const file = entry instanceof Map ? firstFile(entry, wanted) : wanted.test(name) && entry;
    if (file) return file;
  }
  return undefined;
}
