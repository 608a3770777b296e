import type { DecLib } from "../contracts.ts";
import digests from "./digests.generated.json";

/** The digests of every file that was built with this application. */
const known: readonly string[] = Object.values(digests);

/**
 * Libraries come over the network or out of local storage, and run as code. Throws unless each file is
 * one that the application was built with, or one that its configuration names.
 */
export async function checkIntegrity({ js, wasm, jsw, digests = [] }: DecLib): Promise<void> {
  const trusted = new Set([...known, ...digests.map((digest) => digest.toLowerCase())]);
  for (const { url, data } of [js, wasm, ...(jsw ? [jsw] : [])]) {
    if (data === undefined) throw new Error(`The decoder file ${url} is missing`);
    if (!trusted.has(await digestOf(data)))
      throw new Error(`The decoder file ${url} isn't one that this application knows`);
  }
}

/** SHA-256, in hexadecimal. */
export async function digestOf(data: string | Uint8Array<ArrayBuffer>): Promise<string> {
  const bytes = typeof data === "string" ? new TextEncoder().encode(data) : data;
  const digest = new Uint8Array(await crypto.subtle.digest("SHA-256", bytes));
  return Array.from(digest, (byte) => byte.toString(16).padStart(2, "0")).join("");
}
