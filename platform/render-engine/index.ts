import workerAddress from "./worker/worker.ts?worker&url";

export { loadRenderEngine } from "./loader.ts";

/**
 * Where the engine's files lie in the application's package, by file name and below the path prefix
 * "/": the engine itself is built in.
 */
export const engineLocations: Record<string, string> = {
  "blockmere.wasm": "blockmere.wasm",
  "blockmere-worker": workerAddress.replace(/^\//, ""),
};
