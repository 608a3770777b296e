import { zipSync } from "fflate";
import { afterEach, expect, it, vi } from "vitest";
import { loadRenderEngine } from "#platform/render-engine";
import fontAddress from "../../node_modules/jsdoc/templates/default/static/fonts/OpenSans-Bold-webfont.woff?url";
import { setEngineSource } from "./engine-source.ts";
import { BlockmereInitOptionDefault } from "./init-options.ts";
import { BlockmereInit, GetGlobalBlockmereInstance } from "./startup.ts";

afterEach(() => vi.unstubAllGlobals());

const packaged = { "blockmere.wasm": "blockmere.wasm" };

/** Answers every request with its event. */
const echoWorker = `onmessage = ({ data: { event, userData } }) =>
  postMessage({ event: event + "-resp", userData, payload: event });`;

it("starts a worker from the web only when its script is the expected one", async () => {
  const hash = await crypto.subtle.digest("SHA-256", new TextEncoder().encode(echoWorker));
  const digest = Array.from(new Uint8Array(hash), (byte) =>
    byte.toString(16).padStart(2, "0"),
  ).join("");
  const start = (served: string, digests = {}) => {
    vi.stubGlobal("fetch", async () => new Response(served));
    setEngineSource({ load: loadRenderEngine, digests });
    const worker = { "blockmere-worker": "https://host.example/worker.js" };
    const options = new BlockmereInitOptionDefault("/", { ...packaged, ...worker });
    options.useWebWorker = true;
    return BlockmereInit(options);
  };
  const digests = { "blockmere-worker": digest };
  const module = await start(echoWorker, digests);
  expect(module.useWebWorker).toBe(true);
  expect(await module.readFileContent("a.txt")).toBe("readFile");
  await expect(start(`${echoWorker} `, digests)).rejects.toThrow("isn't the one");
  await expect(start(echoWorker)).rejects.toThrow("No digest");
});

it("starts the page's engine once", async () => {
  setEngineSource({ load: loadRenderEngine });
  const first = GetGlobalBlockmereInstance(false, packaged);
  expect(GetGlobalBlockmereInstance(true, {}, "/other/")).toBe(first);
  expect((await first).useWebWorker).toBe(false);
});

it("downloads a font into the engine, also out of an archive", async () => {
  setEngineSource({ load: loadRenderEngine });
  const module = await BlockmereInit(new BlockmereInitOptionDefault("/", packaged));
  const font = new Uint8Array(await (await fetch(fontAddress)).arrayBuffer());
  const archive = zipSync({ "readme.txt": new Uint8Array(5), "fonts/bold.woff": font });
  vi.stubGlobal("fetch", async () => new Response(archive));
  const addFont = vi.spyOn(module, "_AddFont");
  await new Promise<void>((resolve, reject) => {
    const observer = { onSuccess: () => resolve(), onError: reject };
    module.fetchToFS("https://host.example/font", "a/font", observer, true, "3");
  });
  expect(addFont).toHaveBeenCalledWith({ fontId: "3", fontPath: "a/font" });
  await addFont.mock.results[0]?.value;
});
