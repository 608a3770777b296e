import { FetchLoader } from "./fetch-loader.ts";
import { XhrLoader } from "./xhr-loader.ts";

/** Bodies can be read while they arrive. */
export function isStreamingSupported(): boolean {
  return FetchLoader.isSupported() || XhrLoader.isSupportChunk() !== "";
}
