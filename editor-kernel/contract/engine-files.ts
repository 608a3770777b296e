// Names under which a location map gives the engine's two files.
export const BLOCKMERE_WASM_NAME = "blockmere.wasm";
export const WORKER_BUNDLE_NAME = "blockmere-worker";

/**
 * The bytes of a file of the engine that lies at a web address. They are code, so they must match the
 * SHA-256 digest (in hexadecimal) that is configured for them; without a digest nothing is fetched.
 */
export async function downloadVerified(
  address: string,
  digest: string | undefined,
): Promise<ArrayBuffer> {
  if (!digest) throw new Error(`No digest is configured for the engine file at ${address}`);
  const answer = await fetch(address);
  if (!answer.ok) throw new Error(`The engine file at ${address} answers ${answer.status}`);
  const bytes = await answer.arrayBuffer();
  if ((await digestOf(bytes)) !== digest.toLowerCase())
    throw new Error(`The engine file at ${address} isn't the one that is expected`);
  return bytes;
}

/** Whether a location leads out of the application's own package. */
export function isWebLocation(location: string): boolean {
  return /^(https?:)?\/\//i.test(location);
}

async function digestOf(bytes: ArrayBuffer): Promise<string> {
  const digest = new Uint8Array(await crypto.subtle.digest("SHA-256", bytes));
  return Array.from(digest, (byte) => byte.toString(16).padStart(2, "0")).join("");
}
