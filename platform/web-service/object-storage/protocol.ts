/*
 * Answers the storage client's requests in two steps: first find the object that the address names
 * and the caller may use, then act on it by method and query. Bytes that come in go to `Objects`
 * or `MultipartUploads`, which keep the files, and bytes that go out are left to `sendFile`.
 * Refusals are thrown from any depth, and `refusingInXml` writes those of the work it is given as
 * XML.
 */
import type { IncomingMessage, ServerResponse } from "node:http";
import { readText } from "../http/body.ts";
import { contentTypeOf, isHarmless } from "../http/content-type.ts";
import { escapeMarkup } from "../http/escape-markup.ts";
import { Refusal, refusalFor } from "../http/refusal.ts";
import { send } from "../http/send.ts";
import { sendFile } from "../http/send-file.ts";
import { isDiskFull } from "../records/disk-full.ts";
import type { MultipartUploads, NamedPart } from "./multipart.ts";
import { BUCKET, type Objects, READ_CODE_NAME, type StoredObject } from "./objects.ts";
import { StorageRefusal } from "./storage-refusal.ts";

/**
 * The part of the S3 protocol that uploads and playback need, with path-style addresses. In place of a
 * storage key the client sends the account's bearer token, and only keys handed out to it exist for it.
 */
export class StorageProtocol {
  constructor(
    private readonly objects: Objects,
    private readonly uploads: MultipartUploads,
  ) {}

  /** @param path what follows the storage's own address: "/bucket/key" */
  async handle(
    request: IncomingMessage,
    response: ServerResponse,
    path: string,
    query: URLSearchParams,
    account: string | undefined,
  ): Promise<void> {
    // Refuses before any of the body is read, so a caller without rights stores nothing.
    const object = this.find(path, account, query.get(READ_CODE_NAME), request.method ?? "");
    await this.answer(request, response, object, query);
  }

  /**
   * The object's read code opens it for GET and HEAD without an account; for other methods the
   * code counts for nothing and the account must own the key.
   */
  private find(path: string, account: string | undefined, readCode: string | null, method: string) {
    // The bucket ends at the first slash and the key keeps the others: "/lumora/abc/1.mp4" gives
    // "lumora" and "abc/1.mp4". A path of another form leaves both empty and finds no object.
    const [, bucketName = "", key = ""] = /^\/([^/]*)\/(.*)$/.exec(decodePath(path)) ?? [];
    const object = bucketName === BUCKET ? this.objects.get(key) : undefined;
    const reads = method === "GET" || method === "HEAD";
    if (object && reads && readCode === object.readCode) return object;
    // Has to come before the comparison of accounts: with no object and no account both sides
    // would be undefined, and the check would let the request through.
    if (account === undefined) {
      throw new StorageRefusal("AccessDenied", "The request carries no valid token", 403);
    }
    // True for a key that doesn't exist as well, so both cases get the same answer.
    if (object?.account !== account) {
      // Reading tells nobody whether another account holds the key.
      if (reads) throw new StorageRefusal("NoSuchKey", "The key does not exist", 404);
      throw new StorageRefusal("AccessDenied", "The key was not handed out to this account", 403);
    }
    return object;
  }

  private async answer(
    request: IncomingMessage,
    response: ServerResponse,
    object: StoredObject,
    query: URLSearchParams,
  ): Promise<void> {
    const { key } = object;
    const uploadId = query.get("uploadId");
    switch (request.method) {
      case "GET":
      case "HEAD": {
        // A key exists from the moment it is handed out, but has no file until an upload is
        // stored.
        const { file } = object;
        if (!file) throw new StorageRefusal("NoSuchKey", "The key holds no object yet", 404);
        const path = this.objects.files.pathOf(file.name);
        const type = contentTypeOf(key);
        // Shown here, it would be a page of the service itself.
        if (!isHarmless(type)) response.setHeader("Content-Disposition", "attachment");
        return sendFile(request, response, { path, size: file.size, etag: file.etag, type });
      }
      case "PUT": {
        refuseFramedBody(request);
        // The bytes are received in full before the record changes, so a broken upload leaves the
        // earlier file in place. A missing part number becomes 0, which `putPart` refuses.
        const etag =
          uploadId === null
            ? await this.objects.store(object, await this.objects.files.receive(request))
            : await this.uploads.putPart(key, uploadId, Number(query.get("partNumber")), request);
        response.writeHead(200, { ETag: etag, "Content-Length": 0 }).end();
        return;
      }
      case "POST": {
        // Beginning an upload is marked by a bare `uploads` in the query, finishing one by its id;
        // a POST with neither ends in the 501 below.
        if (query.has("uploads")) {
          const UploadId = this.uploads.create(object);
          return sendXml(response, 200, "InitiateMultipartUploadResult", {
            Bucket: BUCKET,
            Key: key,
            UploadId,
          });
        }
        if (uploadId === null) break;
        const ETag = await this.uploads.complete(key, uploadId, readParts(await readText(request)));
        return sendXml(response, 200, "CompleteMultipartUploadResult", {
          Bucket: BUCKET,
          Key: key,
          ETag,
        });
      }
      case "DELETE":
        // Only an upload can be deleted here, not a stored object.
        if (uploadId === null) break;
        await this.uploads.abort(key, uploadId);
        response.writeHead(204).end();
        return;
    }
    throw new StorageRefusal("NotImplemented", "The storage doesn't offer this request", 501);
  }
}

/** Answers a refusal as the storage client reads it. */
export async function refusingInXml(response: ServerResponse, answer: () => Promise<void>) {
  try {
    await answer();
  } catch (error) {
    const isRefusal = error instanceof StorageRefusal || error instanceof Refusal;
    // Any other error goes on to the caller; a full disk is first turned into a refusal.
    if (!isRefusal && !isDiskFull(error)) throw error;
    const { code, message, status } = isRefusal ? error : refusalFor(error);
    sendXml(response, status, "Error", { Code: code, Message: message });
  }
}

function decodePath(path: string): string {
  try {
    // Throws on a broken escape such as "%zz".
    return decodeURIComponent(path);
  } catch {
    throw new StorageRefusal("InvalidURI", "The address is unreadable");
  }
}

/** Some clients wrap the bytes into signed chunks, which would be stored as part of the file. */
function refuseFramedBody(request: IncomingMessage): void {
  if (/aws-chunked/i.test(request.headers["content-encoding"] ?? "")) {
    throw new StorageRefusal("NotImplemented", "Send the bytes without chunk signatures", 501);
  }
}

/**
 * Keeps the order of the client's list, which `complete` checks. The etag is cut down to its 32
 * hex digits, with or without quotes around them, because it is compared with a bare MD5. A
 * missing number becomes NaN and a missing etag an empty text; neither matches a stored part, so
 * `complete` refuses them.
 */
function readParts(xml: string): NamedPart[] {
  return [...xml.matchAll(/<Part>(.*?)<\/Part>/gs)].map(([, part = ""]) => ({
    number: Number(/<PartNumber>\s*(\d+)\s*</.exec(part)?.[1]),
    etag: /<ETag>[^<]*?([0-9a-f]{32})[^<]*</.exec(part)?.[1] ?? "",
  }));
}

function sendXml(
  response: ServerResponse,
  status: number,
  root: string,
  fields: Record<string, string>,
): void {
  // The values are escaped but the names are not, so names have to be fixed words from this code.
  const content = Object.entries(fields)
    .map(([name, value]) => `<${name}>${escapeMarkup(value)}</${name}>`)
    .join("");
  send(
    response,
    status,
    "application/xml",
    `<?xml version="1.0" encoding="UTF-8"?>\n<${root}>${content}</${root}>`,
  );
}
