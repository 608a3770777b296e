import { createEngineWorker, MuxWorker, MuxWorkerCommand } from "#player/pipeline";
import type { LiveTime } from "../time/live-time.ts";

/** How long a worker waits for another source. */
const REST_MS = 20_000;

/** The page's clock when the clock of a worker began. */
const starts = new WeakMap<Worker, number>();
/** Workers that failed, perhaps before anybody listened to them. */
const broken = new WeakSet<Worker>();

/**
 * One that has done its work. It has read its script already and run it once: another one is ready long
 * after the first bytes of a film have come.
 */
let resting: { worker: Worker; isReady: boolean; timeout: number } | undefined;

/** One worker for one pipeline: the `prepared` one if it can. Nothing where there can be none. */
export function takeMuxWorker(liveTime: LiveTime, prepared?: Worker): Worker | undefined {
  if (prepared && broken.has(prepared)) prepared.terminate();
  else if (prepared) return prepared;
  const worker = wake() ?? startWorker();
  if (worker) liveTime.workerTimeOffset = starts.get(worker) ?? 0;
  return worker;
}

/** Its pipeline is over. What that has still said is for nobody. */
export function leaveMuxWorker(worker: Worker): void {
  worker.postMessage({ cmd: MuxWorkerCommand.DESTROY });
  if (resting || broken.has(worker)) {
    worker.terminate();
    return;
  }
  const timeout = window.setTimeout(endRest, REST_MS);
  const rest = { worker, isReady: false, timeout };
  resting = rest;
  const onMessage = ({ data }: MessageEvent) => {
    if (data.cmd !== MuxWorkerCommand.DESTROY) return;
    rest.isReady = true;
    worker.removeEventListener("message", onMessage);
  };
  worker.addEventListener("message", onMessage);
}

function wake(): Worker | undefined {
  if (!resting?.isReady || broken.has(resting.worker)) return undefined;
  const { worker, timeout } = resting;
  window.clearTimeout(timeout);
  resting = undefined;
  return worker;
}

function endRest(): void {
  resting?.worker.terminate();
  resting = undefined;
}

function startWorker(): Worker | undefined {
  const worker = createEngineWorker(MuxWorker);
  worker?.addEventListener("error", () => broken.add(worker));
  if (worker) starts.set(worker, performance.now());
  return worker;
}
