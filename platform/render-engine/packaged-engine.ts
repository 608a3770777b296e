import {
  BLOCKMERE_WASM_NAME,
  type EngineSource,
  WORKER_BUNDLE_NAME,
} from "#editor-kernel/contract";
import { loadRenderEngine } from "./loader.ts";
import workerScript from "./worker/worker.ts?worker&url";

/** The engine of the application's own package. */
export const packagedEngine: EngineSource = {
  load: loadRenderEngine,
  locations: {
    [BLOCKMERE_WASM_NAME]: BLOCKMERE_WASM_NAME,
    // Locations start behind the "/".
    [WORKER_BUNDLE_NAME]: workerScript.slice(1),
  },
};
