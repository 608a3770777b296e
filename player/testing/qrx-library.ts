import type { DecLibUrls } from "#player/decode";
import glue from "./decoders/qrx.js?raw";
import moduleUrl from "./decoders/qrx.wasm?url";

/** The addresses of the decoder that stands for the qrx ones, for tests in a browser. */
export async function serveQrxLibrary(): Promise<DecLibUrls> {
  const module = await (await fetch(moduleUrl)).arrayBuffer();
  return {
    key: "test-decqrx-lib",
    lib: new URL(moduleUrl, location.href).href,
    js: URL.createObjectURL(new Blob([glue])),
    digests: [await digestOf(module), await digestOf(new TextEncoder().encode(glue))],
  };
}

async function digestOf(data: BufferSource): Promise<string> {
  const digest = new Uint8Array(await crypto.subtle.digest("SHA-256", data));
  return Array.from(digest, (byte) => byte.toString(16).padStart(2, "0")).join("");
}
