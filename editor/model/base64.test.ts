import { expect, test } from "vitest";
import { fromBase64, toBase64 } from "./base64.ts";

test.each([0, 1, 2, 3, 256])("%d bytes are written as others read them", async (length) => {
  const bytes = Uint8Array.from({ length }, (_, index) => 255 - index);
  // Pieces of all lengths.
  const pieces = [bytes.subarray(0, 1), bytes.subarray(1, 5), bytes.subarray(5)];
  const text = await (await toBase64(pieces)).text();
  expect(text).toBe(Buffer.from(bytes).toString("base64"));
  expect(fromBase64(text)).toEqual(bytes);
});
