import { packagedEngine } from "#platform/render-engine";
import { setEngineSource } from "../engine/engine-source.ts";
import { BlockmereInitOptionDefault } from "../engine/init-options.ts";
import { BlockmereInit } from "../engine/startup.ts";
import { createPreviewPlayer, type PreviewPlayerOptions } from "../player/preview-player.ts";

type Options = Omit<PreviewPlayerOptions, "blockmereModule" | keyof typeof refresh>;

const refresh = { displayRefreshInterval: 1, displayRefreshRateFactor: 25 };

/** A player as the editor makes it, with an engine of its own, perhaps in a worker. */
export async function startPreview({ useWebWorker = false, ...options }: Options & WorkerChoice) {
  setEngineSource(packagedEngine);
  const init = new BlockmereInitOptionDefault();
  init.useWebWorker = useWebWorker;
  const blockmereModule = await BlockmereInit(init);
  return createPreviewPlayer({ blockmereModule, ...refresh, ...options });
}

interface WorkerChoice {
  useWebWorker?: boolean;
}
