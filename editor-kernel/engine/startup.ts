import { downloadVerified, isWebLocation } from "#editor-kernel/contract";
import type { LogLevel } from "#logging";
import { loadLogLevel, logger } from "../util/log.ts";
import { BLOCKMERE_WASM_NAME, WORKER_BUNDLE_NAME } from "../vocabulary/engine-files.ts";
import { type BlockmereModule, binding } from "./binding.ts";
import { getEngineSource } from "./engine-source.ts";
import { BlockmereInitOptionDefault } from "./init-options.ts";
import { WorkerWithResponse } from "./worker-channel.ts";

const TAG = "[BlockmereInit]";

let globalInstance: Promise<BlockmereModule> | undefined;

/** Starts a render engine, with a second one in a worker when the options ask for it. */
export async function BlockmereInit(options: BlockmereInitOptionDefault): Promise<BlockmereModule> {
  const source = getEngineSource();
  if (!source) throw new Error("No source of the render engine has been set");
  options.digests = source.digests ?? {};
  const module = binding(await source.load(options));
  await module.initialize();

  const logLevel = loadLogLevel();
  if (logLevel) logger.level = logLevel;

  const isOnPage = typeof document !== "undefined";
  if (options.useWebWorker && isOnPage) {
    module.worker = await startWorker(options, logLevel);
    module.useWebWorker = true;
  } else {
    logger.d(TAG, "without an engine worker");
  }
  return module;
}

/**
 * The one engine of the page. The first call starts it; every later one gives the same, whatever its
 * arguments, also when the start failed.
 */
export function GetGlobalBlockmereInstance(
  useWebWorker?: boolean,
  pathMapping?: Record<string, string>,
  pathPrefix?: string,
): Promise<BlockmereModule> {
  if (!globalInstance) {
    const options = new BlockmereInitOptionDefault(pathPrefix, pathMapping);
    options.useWebWorker = Boolean(useWebWorker);
    globalInstance = BlockmereInit(options);
    logger.w("GlobalInstance", `init with useWebWorker: ${options.useWebWorker}`);
  }
  return globalInstance;
}

async function startWorker(
  options: BlockmereInitOptionDefault,
  logLevel: LogLevel | undefined,
): Promise<WorkerWithResponse> {
  const location = options.locateFile(WORKER_BUNDLE_NAME);
  logger.i(TAG, `engine: ${options.locateFile(BLOCKMERE_WASM_NAME)} worker: ${location}`);
  const script = isWebLocation(location)
    ? await downloadScript(location, options.digests[WORKER_BUNDLE_NAME])
    : location;
  const worker = new Worker(script, { type: "module" });
  const channel = new WorkerWithResponse(worker);
  const { pathPrefix, pathMapping } = options;
  try {
    await channel.post("init", { logLevel, pathPrefix, pathMapping });
    return channel;
  } catch (error) {
    worker.terminate();
    throw error;
  } finally {
    if (script !== location) URL.revokeObjectURL(script);
  }
}

/** An address from which the page can start the script. */
async function downloadScript(location: string, digest: string | undefined): Promise<string> {
  const bytes = await downloadVerified(location, digest);
  return URL.createObjectURL(new Blob([bytes], { type: "text/javascript" }));
}
