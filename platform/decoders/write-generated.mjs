// Writes what the application holds of the built files: the digests of the libraries, by which it knows
// them again, and the converter itself.
import { createHash } from "node:crypto";
import { readdirSync, readFileSync, writeFileSync } from "node:fs";

const [libraries = "", built = "", target = ""] = process.argv.slice(2);

/** @param {string} name @param {Record<string, string>} value */
const write = (name, value) =>
  writeFileSync(`${target}/${name}.generated.json`, `${JSON.stringify(value, null, 2)}\n`);
/** @param {string} file */
const digest = (file) =>
  createHash("sha256")
    .update(readFileSync(`${libraries}/${file}`))
    .digest("hex");
/** @param {string} file */
const base64 = (file) => readFileSync(`${built}/${file}`).toString("base64");

const files = readdirSync(libraries, { recursive: true, encoding: "utf8" })
  .filter((file) => /\.(js|wasm)$/.test(file))
  .sort();
write("library/digests", Object.fromEntries(files.map((file) => [file, digest(file)])));
write("yuv2rgb/converter", { script: base64("converter.js"), module: base64("converter.wasm") });
