import { randomBytes, randomUUID } from "node:crypto";
import { createReadStream } from "node:fs";
import { extname } from "node:path";
import { Readable } from "node:stream";
import { STORAGE_PATH } from "#app/contract";
import { Refusal } from "../http/refusal.ts";
import type { Collection } from "../records/collection.ts";
import type { FileStore, StoredFile } from "./file-store.ts";

export const BUCKET = "lumora";
/** Whose samples all accounts may use. */
export const EVERYBODY = "everybody";
/** Query value of an address that may be read without a token. */
export const READ_CODE_NAME = "read";

/** One key, with its file once that has arrived. */
export interface StoredObject {
  key: string;
  account: string;
  /** Shared by all keys of one request; the follow-up calls name it. */
  businessId: string;
  fileName: string;
  /** Lets an address be read without a token: media elements can't send one. */
  readCode: string;
  /** Since when nothing uses it, in milliseconds since 1970; absent while something does. */
  unusedSince?: number;
  file?: StoredFile & { etag: string };
}

/** The keys of one request, whose files are still to come. */
interface HandOut {
  /** Milliseconds since 1970. */
  time: number;
  objects: StoredObject[];
}

/** The objects of all accounts, by key. */
export class Objects {
  /** @param handOuts by their business ids: one record, however many keys were asked for */
  constructor(
    private readonly records: Collection<StoredObject>,
    private readonly handOuts: Collection<HandOut>,
    readonly files: FileStore,
  ) {
    const names = [...records.values()].flatMap(({ file }) => file?.name ?? []);
    if (records.isComplete) files.removeAllBut(new Set(names));
  }

  /** Makes keys of one business id, in the order of the names. */
  handOut(account: string, fileNames: string[]): { businessId: string; keys: StoredObject[] } {
    const businessId = randomUUID();
    const keys = fileNames.map((fileName, index) => {
      const extension = /^\.\w{1,8}$/.exec(extname(fileName))?.[0].toLowerCase() ?? "";
      const key = `${businessId}/${index + 1}${extension}`;
      return withReadCode({ key, account, businessId, fileName });
    });
    this.handOuts.put(businessId, { time: Date.now(), objects: keys });
    return { businessId, keys };
  }

  /** Nobody can store anything under keys that were handed out before that time and are still unused. */
  forgetHandOuts(before: number): void {
    this.handOuts.deleteAll(({ time }) => time < before);
  }

  /**
   * Stores a file that the service made itself, in place of an earlier one of that name, whose address it
   * keeps: a page may be about to fetch it.
   * @param content its bytes, or the path where it lies
   */
  async add(account: string, businessId: string, fileName: string, content: Buffer | string) {
    const bytes = Buffer.isBuffer(content) ? Readable.from([content]) : createReadStream(content);
    const file = await this.files.receive(bytes);
    const key = `${businessId}/${fileName}`;
    const object = this.records.get(key) ?? withReadCode({ key, account, businessId, fileName });
    await this.store(object, file);
    return object;
  }

  get(key: string): StoredObject | undefined {
    const [businessId = ""] = key.split("/");
    const awaited = () => this.handOuts.get(businessId)?.objects.find((one) => one.key === key);
    return this.records.get(key) ?? awaited();
  }

  /** The path and size of a file of the account or of everybody; refuses any other key. */
  fileOf(account: string, key: string): { path: string; size: number } {
    const object = this.records.get(key);
    const isOpen = object?.account === account || object?.account === EVERYBODY;
    if (!isOpen || !object.file) {
      throw new Refusal("NOT_FOUND", "The file was not uploaded", 404);
    }
    return { path: this.files.pathOf(object.file.name), size: object.file.size };
  }

  /** Without those that still wait for their files. */
  all(): StoredObject[] {
    return [...this.records.values()];
  }

  note(key: string, unusedSince: number | undefined): void {
    const object = this.records.get(key);
    if (object) this.records.put(key, { ...object, unusedSince });
  }

  /** Where the page can fetch or play the object. */
  addressOf(key: string, origin: string): string {
    const query = `${READ_CODE_NAME}=${this.records.get(key)?.readCode}`;
    return `${origin}/${STORAGE_PATH}/${BUCKET}/${key}?${query}`;
  }

  /** Puts a file in the place of the one the key had. */
  async store(object: StoredObject, file: StoredFile, etag = `"${file.md5}"`): Promise<string> {
    const before = this.records.get(object.key)?.file;
    try {
      this.records.put(object.key, { ...object, file: { ...file, etag } });
    } catch (error) {
      await this.files.remove([file.name]);
      throw error;
    }
    if (before) await this.files.remove([before.name]);
    return etag;
  }

  async delete(key: string): Promise<void> {
    const file = this.records.get(key)?.file;
    this.records.delete(key);
    if (file) await this.files.remove([file.name]);
  }
}

function withReadCode(object: Omit<StoredObject, "readCode">): StoredObject {
  return { ...object, readCode: randomBytes(16).toString("base64url") };
}
