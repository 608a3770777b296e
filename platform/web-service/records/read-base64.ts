import { setImmediate as breathe } from "node:timers/promises";

/** Characters that are read at once. Four make three bytes. */
const PART = 1_000_000;

/** The bytes of a text, which may hold a long draft: requests want to be answered in between. */
export async function readBase64(text: string): Promise<Buffer> {
  const bytes = Buffer.alloc(Buffer.byteLength(text, "base64"));
  let size = 0;
  for (let from = 0; from < text.length; from += PART) {
    const part = text.slice(from, from + PART);
    const end = size + bytes.write(part, size, "base64");
    // Buffer passes over characters that don't belong there.
    if (bytes.toString("base64", size, end) !== part) throw new Error("It is no Base64");
    size = end;
    await breathe();
  }
  return bytes;
}
