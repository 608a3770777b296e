import { DefaultLogger } from "#logging";
import MuxWorker from "./mux-worker.ts?worker&inline";
import TickWorker from "./tick-worker.ts?worker&inline";

export { MuxWorker, TickWorker };

/**
 * Starts a worker from its entry: the class that a module gives when it is imported with
 * "?worker&inline". Answers nothing where no worker can be had: the caller then does the work on
 * its own thread.
 */
export function createEngineWorker(Entry: new () => Worker): Worker | undefined {
  try {
    return new Entry();
  } catch (failure) {
    DefaultLogger.w("create-engine-worker", failure);
    return undefined;
  }
}
