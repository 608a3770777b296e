import { createHash } from "node:crypto";
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { vi } from "vitest";
import { WasmDecoder } from "#player/base";
import type { DecLib } from "#player/decode";

const shipped = "platform/web-service/static-content/files/decoders/";
const forTests = "player/testing/decoders/";

/** The files of each decoder. The closed ones have stand-ins, which decode HEVC. */
const files: { [Kind in WasmDecoder]?: [script: string, module: string] } = {
  [WasmDecoder.h265]: [`${shipped}265/vesk-dec265-10.js`, `${shipped}265/vesk-dec265-10.wasm`],
  [WasmDecoder.tz265]: [
    ...([`${shipped}vq265/libvq265dec-4.js`, `${shipped}vq265/libvq265dec-simd-4.wasm`] as const),
  ],
  [WasmDecoder.qrx4]: [`${forTests}qrx.js`, `${forTests}qrx.wasm`],
  [WasmDecoder.qrx6]: [`${forTests}qrx.js`, `${forTests}qrx.wasm`],
  [WasmDecoder.qrx30]: [`${forTests}qrx30.js`, `${forTests}qrx.wasm`],
};

/** A library as the page would have loaded it, for Node. */
export function readLibrary(kind: WasmDecoder): DecLib {
  // Where it runs in Node, its script expects to be a module of the old kind.
  vi.stubGlobal("__dirname", import.meta.dirname);
  vi.stubGlobal("require", createRequire(import.meta.url));
  const [script, module] = files[kind] ?? [];
  if (!script || !module) throw new Error(`There is no library for ${kind}`);
  const digest = (file: string) => createHash("sha256").update(readFileSync(file)).digest("hex");
  return {
    js: { url: script, data: readFileSync(script, "utf8") },
    wasm: { url: module, data: new Uint8Array(readFileSync(module)) },
    ...(script.startsWith(forTests) && { digests: [digest(script), digest(module)] }),
  };
}
