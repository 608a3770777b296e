import type { EngineLoader, EngineLoaderOptions, EngineModule } from "#editor-kernel/contract";
import { createModule } from "./module.ts";

const ENGINE_FILE = "blockmere.wasm";

/**
 * Starts the render engine. The application's package holds a built-in one; an engine at a web address
 * is a script whose default export is a loader like this one, and runs only when its digest matches.
 */
export const loadRenderEngine: EngineLoader = async (options) => {
  const location = options.locateFile(ENGINE_FILE);
  const isWebAddress = /^(https?:)?\/\//i.test(location);
  const module = isWebAddress ? await loadFromWeb(location, options) : createModule();
  options.print(`[I] render engine started from ${isWebAddress ? location : "the package"}`);
  return module;
};

async function loadFromWeb(location: string, options: EngineLoaderOptions): Promise<EngineModule> {
  const digest = options.digests?.[ENGINE_FILE];
  if (!digest) throw new Error(`No digest is configured for the render engine at ${location}`);
  const answer = await fetch(location);
  if (!answer.ok) throw new Error(`The render engine at ${location} answers ${answer.status}`);
  const bytes = await answer.arrayBuffer();
  if ((await digestOf(bytes)) !== digest.toLowerCase()) {
    throw new Error(`The render engine at ${location} isn't the one that is expected`);
  }
  const script = URL.createObjectURL(new Blob([bytes], { type: "text/javascript" }));
  try {
    const { default: load }: { default: EngineLoader } = await import(/* @vite-ignore */ script);
    return await load(options);
  } finally {
    URL.revokeObjectURL(script);
  }
}

async function digestOf(bytes: ArrayBuffer): Promise<string> {
  const digest = new Uint8Array(await crypto.subtle.digest("SHA-256", bytes));
  return Array.from(digest, (byte) => byte.toString(16).padStart(2, "0")).join("");
}
