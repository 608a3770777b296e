import { afterEach, expect, it, vi } from "vitest";
import { loadRenderEngine } from "./index.ts";

afterEach(() => vi.unstubAllGlobals());

async function start(location: string, digest?: string) {
  const printed: string[] = [];
  const module = await loadRenderEngine({
    locateFile: () => location,
    print: (text) => printed.push(text),
    printErr: (text) => printed.push(text),
    digests: digest === undefined ? {} : { "blockmere.wasm": digest },
  });
  return { module, printed };
}

it("starts the built-in engine, and one from the web only when its digest matches", async () => {
  const { module, printed } = await start("/blockmere.wasm");
  expect(module.FS.cwd()).toBe("/");
  expect(printed).toEqual([expect.stringMatching(/^\[I\] /)]);

  const script = "export default async ({ locateFile }) => ({ startedFrom: locateFile('') });";
  vi.stubGlobal("fetch", async () => new Response(script));
  const address = "https://host.example/engine";
  const hash = await crypto.subtle.digest("SHA-256", new TextEncoder().encode(script));
  const digest = Array.from(new Uint8Array(hash), (byte) =>
    byte.toString(16).padStart(2, "0"),
  ).join("");
  expect((await start(address, digest)).module).toEqual({ startedFrom: address });
  await expect(start(address, digest.replace(/^./, "x"))).rejects.toThrow("isn't the one");
  await expect(start(address)).rejects.toThrow("No digest");
});
