import { strToU8, zipSync } from "fflate";
import { describe, expect, it, vi } from "vitest";
import type { EngineFileSystem } from "./abi.ts";
import { FileStore } from "./file-store.ts";

/** A file system that knows no ".." and holds its folders and files by full path. */
function memoryFileSystem() {
  const folders = new Set([""]);
  const files: Record<string, string> = {};
  const open = new Map<number, string>();
  const missing = (path: string) => Object.assign(new Error(path), { errno: 44 });
  const parentOf = (path: string) => path.split("/").slice(0, -1).join("/");
  const put = (path: string, text: string) => {
    if (!folders.has(parentOf(path)) || folders.has(path)) throw missing(path);
    files[path] = text;
  };
  const text = (content: Uint8Array | string) =>
    typeof content === "string" ? content : new TextDecoder().decode(content);
  const readFile = (path: string) => {
    const content = files[path];
    if (content === undefined) throw missing(path);
    return content;
  };
  const fs: Omit<EngineFileSystem, "readFile"> = {
    cwd: () => "/",
    chdir: (folder) => {
      if (!folders.has(folder.replace(/\/$/, ""))) throw missing(folder);
    },
    mkdir: (folder) => {
      const path = folder.replace(/\/$/, "");
      if (folders.has(path)) throw Object.assign(new Error(path), { errno: 20 });
      folders.add(path);
    },
    open: (path) => {
      put(path, "");
      open.set(open.size + 1, path);
      return { fd: open.size };
    },
    write: (file, bytes, offset, length) => {
      const path = open.get(file.fd) ?? "";
      put(path, readFile(path) + text(bytes.subarray(offset, offset + length)));
      return length;
    },
    close: () => {},
    writeFile: (path, content) => put(path, text(content)),
  };
  const log = { d: vi.fn(), e: vi.fn() };
  return { store: new FileStore(fs as EngineFileSystem, log), files, folders, log };
}

function stream(...chunks: (string | Uint8Array<ArrayBuffer>)[]) {
  return new ReadableStream<Uint8Array<ArrayBuffer>>({
    start(controller) {
      for (const chunk of chunks)
        controller.enqueue(typeof chunk === "string" ? new TextEncoder().encode(chunk) : chunk);
      controller.close();
    },
  });
}

describe("storing files for the engine", () => {
  it("makes the folders above a file", async () => {
    const { store, files, folders } = memoryFileSystem();
    store.chdir("projects/7");
    await store.storeFileContent(stream("one ", "two"), "fonts/a/b.ttf");
    expect(files).toEqual({ "fonts/a/b.ttf": "one two" });
    expect([...folders]).toEqual(["", "projects", "projects/7", "fonts", "fonts/a"]);
  });

  it("recognises an archive however its first bytes are cut, and stores anything else as it is", async () => {
    const { store, files } = memoryFileSystem();
    const archive = zipSync({ "a/b/c.txt": strToU8("c") }) as Uint8Array<ArrayBuffer>;
    await store.storeFileContentAutoUnzip(stream(archive.slice(0, 2), archive.slice(2)), "packed");
    await store.storeFileContentAutoUnzip(stream("P", "K, a text"), "plain.txt");
    await store.storeFileContentAutoUnzip(stream("abc"), "short.txt");
    await store.storeFileContentAutoUnzip(stream(), "empty.txt");
    expect(files).toEqual({
      "packed/a/b/c.txt": "c",
      "plain.txt": "PK, a text",
      "short.txt": "abc",
      "empty.txt": "",
    });
  });

  it("unpacks only what stays inside the folder, and none of macOS's own entries", async () => {
    const { store, files, log } = memoryFileSystem();
    const names = ["../fonts/a.ttf", "x/../../b", "..", "__MACOSX/x.png", "x/.DS_Store", "x/../ok"];
    const archive = zipSync(Object.fromEntries(names.map((name) => [name, strToU8("!")])));
    await store.storeUnzipFileBytes(archive, "target");
    expect(files).toEqual({ "target/ok": "!" });
    expect(log.e).toHaveBeenCalledTimes(3);
  });

  it("cancels a download that can't be stored", async () => {
    const { store } = memoryFileSystem();
    const cancel = vi.fn();
    const download = () =>
      new ReadableStream({ start: (it) => it.enqueue(new Uint8Array(9)), cancel });
    store.chdir("folder");
    await expect(store.storeFileContent(download(), "folder")).rejects.toThrow("folder");
    await expect(store.storeFileContentAutoUnzip(download(), "folder")).rejects.toThrow("folder");
    expect(cancel).toHaveBeenCalledTimes(2);
  });

  it("refuses a damaged archive", async () => {
    const { store } = memoryFileSystem();
    const damaged = stream(Uint8Array.of(0x50, 0x4b, 3, 4, 9, 9));
    await expect(store.storeFileContentAutoUnzip(damaged, "a")).rejects.toThrow("can't be read");
  });
});
