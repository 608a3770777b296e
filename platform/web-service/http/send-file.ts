import { createReadStream } from "node:fs";
import { stat } from "node:fs/promises";
import type { IncomingMessage, ServerResponse } from "node:http";
import { pipeline } from "node:stream/promises";
import { readByteRange } from "./byte-range.ts";
import { contentTypeOf } from "./content-type.ts";

interface FileAnswer {
  path: string;
  size: number;
  type: string;
  /** With its quotes, as the header carries it. */
  etag: string;
}

/** How a file on disk is answered; nothing where there is none. */
export async function describeFile(path: string): Promise<FileAnswer | undefined> {
  const file = await stat(path).catch(() => undefined);
  if (!file?.isFile()) return undefined;
  const etag = `"${file.size.toString(36)}-${file.mtimeMs.toString(36)}"`;
  return { path, size: file.size, type: contentTypeOf(path), etag };
}

/** Answers GET and HEAD for a file: whole, one range of it, or "not changed". */
export async function sendFile(
  request: IncomingMessage,
  response: ServerResponse,
  file: FileAnswer,
): Promise<void> {
  response.setHeader("Accept-Ranges", "bytes");
  response.setHeader("ETag", file.etag);
  response.setHeader("Cache-Control", "no-cache");
  if (request.headers["if-none-match"] === file.etag) {
    response.writeHead(304).end();
    return;
  }

  const unchanged = (request.headers["if-range"] ?? file.etag) === file.etag;
  const range = readByteRange(unchanged ? request.headers.range : undefined, file.size);
  if (range === "unsatisfiable") {
    response.writeHead(416, { "Content-Range": `bytes */${file.size}` }).end();
    return;
  }

  const { first, last } = range === "whole" ? { first: 0, last: file.size - 1 } : range;
  response.setHeader("Content-Type", file.type);
  response.setHeader("Content-Length", last - first + 1);
  if (range === "whole") response.writeHead(200);
  else response.writeHead(206, { "Content-Range": `bytes ${first}-${last}/${file.size}` });
  if (request.method === "HEAD" || file.size === 0) {
    response.end();
    return;
  }
  await pipeline(createReadStream(file.path, { start: first, end: last }), response);
}
