/*
 * Keeps uploads in parts until the client completes or aborts them, or stays away too long. Each
 * part becomes a file of its own, and completing joins the named ones into a new file that goes to
 * `Objects` under the upload's key. An upload can be stopped while bytes are still being written,
 * so after such a wait the code looks it up again and removes what it wrote if the upload is gone.
 */
import { createHash, randomUUID } from "node:crypto";
import type { Readable } from "node:stream";
import type { StoredFile } from "./file-store.ts";
import type { Objects, StoredObject } from "./objects.ts";
import { StorageRefusal } from "./storage-refusal.ts";

interface MultipartUpload {
  object: StoredObject;
  parts: Map<number, StoredFile>;
  /**
   * Set at creation and renewed by each stored part, so a slow upload lives on while parts keep
   * coming.
   */
  lastUsed: number;
}

export interface NamedPart {
  number: number;
  etag: string;
}

/** A page that was closed never aborts its upload. */
const LONGEST_PAUSE = 24 * 60 * 60 * 1000;

/** Uploads in parts. They live in memory: after a restart the client begins again, and their files are gone. */
export class MultipartUploads {
  private readonly uploads = new Map<string, MultipartUpload>();

  constructor(private readonly objects: Objects) {}

  async dropAbandoned(): Promise<void> {
    // A Map allows entries to be deleted while it is iterated, so `drop` may run inside the loop.
    for (const [id, { lastUsed }] of this.uploads) {
      if (lastUsed < Date.now() - LONGEST_PAUSE) await this.drop(id);
    }
  }

  create(object: StoredObject): string {
    const id = randomUUID();
    this.uploads.set(id, { object, parts: new Map(), lastUsed: Date.now() });
    return id;
  }

  /** Stores one part, in any order; the same number again replaces the earlier one. */
  async putPart(key: string, id: string, number: number, bytes: Readable): Promise<string> {
    // Looked up before any byte is read: an unknown id is refused without writing a file.
    const upload = this.get(key, id);
    if (!Number.isInteger(number) || number < 1 || number > 10_000) {
      throw new StorageRefusal("InvalidArgument", "A part number lies between 1 and 10000");
    }
    const file = await this.objects.files.receive(bytes);
    if (this.uploads.get(id) !== upload) {
      await this.objects.files.remove([file.name]);
      throw noSuchUpload();
    }
    const before = upload.parts.get(number);
    // The map names the new file before the old one is removed, so it doesn't point to a file that
    // is gone.
    upload.parts.set(number, file);
    upload.lastUsed = Date.now();
    if (before) await this.objects.files.remove([before.name]);
    return `"${file.md5}"`;
  }

  async complete(key: string, id: string, named: NamedPart[]): Promise<string> {
    const upload = this.get(key, id);
    const files = named.map(({ number, etag }, index) => {
      // Numbers must rise but may have gaps: 1, 3, 7 passes, while 1, 3, 3 is refused at its last
      // entry.
      if (index > 0 && number <= (named[index - 1]?.number ?? 0)) {
        throw new StorageRefusal("InvalidPartOrder", "The parts are not in ascending order");
      }
      const file = upload.parts.get(number);
      if (!file || file.md5 !== etag) {
        throw new StorageRefusal("InvalidPart", `Part ${number} was not stored as named`);
      }
      return file;
    });
    if (files.length === 0) throw new StorageRefusal("MalformedXML", "No part is named");

    const whole = await this.objects.files.join(files.map(({ name }) => name));
    // Stopped in the meantime: then nothing may stay.
    if (this.uploads.get(id) !== upload) {
      await this.objects.files.remove([whole.name]);
      throw noSuchUpload();
    }
    // The storage protocol's own form: digest of the parts' digests, and their number.
    const digests = Buffer.from(files.map(({ md5 }) => md5).join(""), "hex");
    // The digests are hashed as bytes, not as hex text; an upload of three parts gets an etag
    // ending in "-3".
    const etag = `"${createHash("md5").update(digests).digest("hex")}-${files.length}"`;
    // The joined file is not among the parts, so it outlives this.
    await this.drop(id);
    return this.objects.store(upload.object, whole, etag);
  }

  async abort(key: string, id: string): Promise<void> {
    this.get(key, id);
    await this.drop(id);
  }

  private get(key: string, id: string): MultipartUpload {
    const upload = this.uploads.get(id);
    // An id used with another key is answered just like an unknown one.
    if (upload?.object.key !== key) throw noSuchUpload();
    return upload;
  }

  private async drop(id: string): Promise<void> {
    const upload = this.uploads.get(id);
    // Taken out before the first wait, so a `putPart` or `complete` still running finds it gone; a
    // second call finds nothing to remove.
    this.uploads.delete(id);
    if (upload)
      await this.objects.files.remove([...upload.parts.values()].map((part) => part.name));
  }
}

function noSuchUpload(): StorageRefusal {
  return new StorageRefusal("NoSuchUpload", "The upload doesn't exist or was stopped", 404);
}
