import type { DecLibUrls } from "#player/decode";
import { digestOf } from "../decode/library/integrity.ts";
import glue from "./decoders/qrx.js?raw";
import moduleUrl from "./decoders/qrx.wasm?url";

/** The addresses of the decoder that stands for the qrx ones, for tests in a browser. */
export async function serveQrxLibrary(): Promise<DecLibUrls> {
  const module = new Uint8Array(await (await fetch(moduleUrl)).arrayBuffer());
  return {
    key: "test-decqrx-lib",
    lib: new URL(moduleUrl, location.href).href,
    js: URL.createObjectURL(new Blob([glue])),
    digests: [await digestOf(module), await digestOf(glue)],
  };
}
