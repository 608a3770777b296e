import protobuf from "./protobuf.ts";

/** In bytes. A piece is read within a few milliseconds. */
const PIECE = 100_000;

/**
 * Cuts an encoded draft between its assets, for those who can't wait until a long one is read. Messages one
 * after the other are one, so each piece is a draft with a part of the assets. Throws on bytes that are none.
 */
export function* cutDraft(bytes: Uint8Array): Generator<Uint8Array> {
  const reader = protobuf.Reader.create(bytes);
  let start = 0;
  while (reader.pos < reader.len) {
    reader.skipType(reader.uint32() & 7);
    if (reader.pos - start < PIECE && reader.pos < reader.len) continue;
    yield bytes.subarray(start, reader.pos);
    start = reader.pos;
  }
}
