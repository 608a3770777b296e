/** Written by hand for speed: a long project has megabytes of it, and is saved while the user works. */

import { inTurns } from "./in-turns.ts";

const digits = new TextEncoder().encode(
  "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/",
);
const PADDING = 61;

/** Bytes. To make a blob takes a while, whatever its size; to fill a large one does too. */
const BLOB_SIZE = 2 ** 19;

/**
 * The Base64 text of bytes that come in pieces. The page has its turn between them, and a blob is sent
 * without another look at what it holds.
 */
export async function toBase64(pieces: Iterable<Uint8Array>): Promise<Blob> {
  const giveWay = inTurns();
  const blobs: Blob[] = [];
  let texts: Uint8Array<ArrayBuffer>[] = [];
  let size = 0;
  let rest = new Uint8Array();
  for (const piece of pieces) {
    const bytes = new Uint8Array(rest.length + piece.length);
    bytes.set(rest);
    bytes.set(piece, rest.length);
    // Three bytes make four characters.
    const end = bytes.length - (bytes.length % 3);
    texts.push(encode(bytes.subarray(0, end)));
    rest = bytes.slice(end);
    size += end;
    if (size > BLOB_SIZE) {
      blobs.push(new Blob(texts));
      texts = [];
      size = 0;
    }
    await giveWay();
  }
  return new Blob([...blobs, ...texts, encode(rest)]);
}

function encode(bytes: Uint8Array) {
  const text = new Uint8Array(4 * Math.ceil(bytes.length / 3));
  let end = 0;
  for (let index = 0; index < bytes.length; index += 3) {
    const three = (bytes[index] << 16) | (bytes[index + 1] << 8) | bytes[index + 2];
    text[end++] = digits[three >> 18];
    text[end++] = digits[(three >> 12) & 63];
    text[end++] = digits[(three >> 6) & 63];
    text[end++] = digits[three & 63];
  }
  const missing = (3 - (bytes.length % 3)) % 3;
  text.fill(PADDING, text.length - missing);
  return text;
}

/** Throws on a text that is no Base64. */
export function fromBase64(text: string): Uint8Array {
  const characters = atob(text);
  const bytes = new Uint8Array(characters.length);
  for (let index = 0; index < bytes.length; index++) bytes[index] = characters.charCodeAt(index);
  return bytes;
}
