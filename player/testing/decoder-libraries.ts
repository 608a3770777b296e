import { createHash } from "node:crypto";
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { WasmDecoder } from "#player/base";
import type { DecLib } from "../decode/contracts.ts";

const SHIPPED = "platform/web-service/static-content/files/decoders/";
const FOR_TESTS = "player/testing/decoders/";

/** The files of each decoder. The closed ones have stand-ins, which decode HEVC. */
const files: { [Kind in WasmDecoder]?: [script: string, module: string] } = {
  [WasmDecoder.h265]: [`${SHIPPED}265/vesk-dec265-10.js`, `${SHIPPED}265/vesk-dec265-10.wasm`],
  [WasmDecoder.tz265]: [`${SHIPPED}vq265/libvq265dec-4.js`, `${SHIPPED}vq265/libvq265dec-4.wasm`],
  [WasmDecoder.qrx4]: [`${FOR_TESTS}qrx.js`, `${FOR_TESTS}qrx.wasm`],
  [WasmDecoder.qrx6]: [`${FOR_TESTS}qrx.js`, `${FOR_TESTS}qrx.wasm`],
  [WasmDecoder.qrx30]: [`${FOR_TESTS}qrx30.js`, `${FOR_TESTS}qrx.wasm`],
};

/** A library as the page would have loaded it, for Node. Another build has another module. */
export function readLibrary(kind: WasmDecoder, isSimd = false): DecLib {
  // Where it runs in Node, its script expects to be a module of the old kind.
  Object.assign(globalThis, {
    __dirname: import.meta.dirname,
    require: createRequire(import.meta.url),
  });
  const [script, plain] = files[kind] ?? [];
  if (!script || !plain) throw new Error(`There is no library for ${kind}`);
  const module = isSimd ? plain.replace(/(-\d+\.wasm)$/, "-simd$1") : plain;
  const digest = (file: string) => createHash("sha256").update(readFileSync(file)).digest("hex");
  return {
    js: { url: script, data: readFileSync(script, "utf8") },
    wasm: { url: module, data: new Uint8Array(readFileSync(module)) },
    ...(script.startsWith(FOR_TESTS) && { digests: [digest(script), digest(module)] }),
  };
}
