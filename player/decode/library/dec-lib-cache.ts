import { type Logger, VeskLocalStorage } from "#logging";
import type { WasmDecoder } from "#player/base";
import type { DecLib, DecLibPart, LibraryCache } from "../contracts.ts";
import { getDecLibURL, libraryKeys } from "./addresses.ts";

const TAG = "dec-lib-helper";

/** A library as it lies in local storage, its module as Base64 text. */
interface DecLibCacheRecord {
  /** ms since 1970. */
  ts: number;
  js: Required<DecLibPart<string>>;
  wasm: Required<DecLibPart<string>>;
  jsw?: Required<DecLibPart<string>>;
}

/** Shared by all players of the page. */
const inMemory = new Map<WasmDecoder, DecLib>();

/**
 * Keeps decoder libraries in the page's memory and in its local storage. Whether they may run is decided
 * when they start.
 */
export class DecLibCache {
  private readonly storage = new VeskLocalStorage();

  constructor(private readonly logger: Logger) {}

  /** The keys of the libraries that local storage holds. */
  getLsLibCacheKeys(): string[] {
    if (!VeskLocalStorage.available) return [];
    return libraryKeys.filter((key) => localStorage.getItem(key) !== null);
  }

  /** Fills in what it holds of the files that `lib` names. */
  loadFromCache(kind: WasmDecoder, lib: DecLib): LibraryCache {
    const held = inMemory.get(kind);
    if (held && fill(lib, held)) return "mem";
    inMemory.delete(kind);
    const { key } = getDecLibURL(kind);
    const record = this.storage.read(key, false);
    if (!isRecord(record) || !fill(lib, decodeModule(record, lib))) return "none";
    this.logger.i(TAG, "hit local storage: ", key);
    inMemory.set(kind, lib);
    return "ls";
  }

  saveToCache(kind: WasmDecoder, lib: DecLib, toLocalStorage = true): void {
    const { js, wasm, jsw } = lib;
    if (!wasm.data) return;
    inMemory.set(kind, lib);
    if (!toLocalStorage || js.data === undefined) return;
    const record: DecLibCacheRecord = {
      ts: Date.now(),
      js: { url: js.url, data: js.data },
      wasm: { url: wasm.url, data: toBase64(wasm.data) },
      ...(jsw?.data !== undefined && { jsw: { url: jsw.url, data: jsw.data } }),
    };
    const { key } = getDecLibURL(kind);
    // Storage is small: first one other library may stay, then none.
    for (const others of [1, 0]) {
      this.evict(key, others);
      if (this.storage.write(key, record)) return;
    }
    this.logger.i(TAG, "no room in local storage for ", key);
  }

  /** Removes all but the newest libraries besides `key`, and those that are too old or unreadable. */
  private evict(key: string, count: number): void {
    const keys = this.getLsLibCacheKeys().filter((other) => other !== key);
    if (keys.length <= count) return;
    const valid = keys
      .flatMap((other) => {
        const record = this.storage.read(other);
        return isRecord(record) ? [{ other, ts: record.ts }] : [];
      })
      .sort((a, b) => b.ts - a.ts)
      .slice(0, count)
      .map(({ other }) => other);
    const removed = keys.filter((other) => !valid.includes(other));
    for (const other of removed) localStorage.removeItem(other);
    this.logger.i(TAG, "remove: ", removed);
  }
}

/** Takes over the files with the same address. Answers whether `lib` can be used then. */
function fill({ js, wasm, jsw }: DecLib, held: Pick<DecLib, "js" | "wasm" | "jsw">): boolean {
  if (held.js.url === js.url) js.data ??= held.js.data;
  if (held.wasm.url === wasm.url) wasm.data ??= held.wasm.data;
  if (jsw && held.jsw?.url === jsw.url) jsw.data ??= held.jsw.data;
  return js.data !== undefined && wasm.data !== undefined;
}

function decodeModule({ js, wasm, jsw }: DecLibCacheRecord, lib: DecLib): DecLib {
  const isWanted = wasm.url === lib.wasm.url;
  return { js, jsw, wasm: { url: wasm.url, data: isWanted ? fromBase64(wasm.data) : undefined } };
}

function isRecord(value: unknown): value is DecLibCacheRecord {
  if (typeof value !== "object" || value === null) return false;
  if (!("ts" in value && "js" in value && "wasm" in value)) return false;
  return typeof value.ts === "number" && hasText(value.js) && hasText(value.wasm);
}

function hasText(part: unknown): boolean {
  if (typeof part !== "object" || part === null || !("data" in part)) return false;
  return typeof part.data === "string";
}

/** What one call of `fromCharCode` takes without trouble. */
const CHUNK = 0x8000;

function toBase64(bytes: Uint8Array): string {
  let text = "";
  for (let start = 0; start < bytes.length; start += CHUNK)
    text += String.fromCharCode(...bytes.subarray(start, start + CHUNK));
  return btoa(text);
}

/** Nothing for a text that isn't Base64. */
function fromBase64(text: string): Uint8Array<ArrayBuffer> | undefined {
  try {
    return Uint8Array.from(atob(text), (character) => character.charCodeAt(0));
  } catch {
    return undefined;
  }
}
