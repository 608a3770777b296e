import { loadRenderEngine } from "#platform/render-engine";
import workerScript from "#platform/render-engine/worker?worker&url";
import { BlockmereInitOptionDefault } from "../engine/initOptions.ts";
import { BlockmereInit, setEngineSource } from "../engine/startup.ts";
import { createPreviewPlayer, type PreviewPlayerOptions } from "../player/previewPlayer.ts";
import { BLOCKMERE_WASM_NAME, WORKER_BUNDLE_NAME } from "../vocabulary/engineFiles.ts";

type Options = Omit<PreviewPlayerOptions, "blockmereModule" | keyof typeof refresh>;

const refresh = { displayRefreshInterval: 1, displayRefreshRateFactor: 25 };

/** A player as the editor makes it, with an engine of its own, perhaps in a worker. */
export async function startPreview({ useWebWorker = false, ...options }: Options & WorkerChoice) {
  setEngineSource({ load: loadRenderEngine });
  const init = new BlockmereInitOptionDefault("", {
    [BLOCKMERE_WASM_NAME]: BLOCKMERE_WASM_NAME,
    [WORKER_BUNDLE_NAME]: workerScript,
  });
  init.useWebWorker = useWebWorker;
  const blockmereModule = await BlockmereInit(init);
  return createPreviewPlayer({ blockmereModule, ...refresh, ...options });
}

interface WorkerChoice {
  useWebWorker?: boolean;
}
