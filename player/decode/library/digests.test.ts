/*
 * Compares the SHA-256 of each .js and .wasm file below the decoders folder with the generated
 * list. A changed file, a file without an entry and an entry without a file all fail.
 */
import { createHash } from "node:crypto";
import { readdirSync, readFileSync } from "node:fs";
import { expect, test } from "vitest";
import digests from "./digests.generated.json";

const folder = "platform/web-service/static-content/files/decoders/";

test("the application knows every library that it is delivered with, and no other", () => {
  const files = readdirSync(folder, { recursive: true, encoding: "utf8" })
    .filter((file) => /\.(js|wasm)$/.test(file))
    .sort();
  const found = files.map((file) => [
    file,
    createHash("sha256")
      .update(readFileSync(folder + file))
      .digest("hex"),
  ]);
  expect(Object.fromEntries(found)).toEqual(digests);
});
