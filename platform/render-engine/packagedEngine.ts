import type { EngineSource } from "#editor-kernel/contract";
import { loadRenderEngine } from "./loader.ts";
import workerScript from "./worker/worker.ts?worker&url";

/** The engine of the application's own package. */
export const packagedEngine: EngineSource = {
  load: loadRenderEngine,
  locations: {
    "blockmere.wasm": "blockmere.wasm",
    // Locations start behind the "/".
    "blockmere-worker": workerScript.slice(1),
  },
};
