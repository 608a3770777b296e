import {
  BLOCKMERE_WASM_NAME,
  downloadVerified,
  type EngineLoader,
  type EngineLoaderOptions,
  type EngineModule,
  isWebLocation,
} from "#editor-kernel/contract";
import { createModule } from "./engine/module.ts";

/**
 * Starts the render engine. The application's package holds a built-in one; an engine at a web address
 * is a script whose default export is a loader like this one, and runs only when its digest matches.
 */
export const loadRenderEngine: EngineLoader = async (options) => {
  const location = options.locateFile(BLOCKMERE_WASM_NAME);
  const isElsewhere = isWebLocation(location);
  const module = isElsewhere ? await loadFromWeb(location, options) : createModule();
  options.print(`[I] render engine started from ${isElsewhere ? location : "the package"}`);
  return module;
};

async function loadFromWeb(location: string, options: EngineLoaderOptions): Promise<EngineModule> {
  const bytes = await downloadVerified(location, options.digests?.[BLOCKMERE_WASM_NAME]);
  const script = URL.createObjectURL(new Blob([bytes], { type: "text/javascript" }));
  try {
    const { default: load }: { default: EngineLoader } = await import(/* @vite-ignore */ script);
    return await load(options);
  } finally {
    URL.revokeObjectURL(script);
  }
}
