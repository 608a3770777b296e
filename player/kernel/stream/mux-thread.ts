import { replayWorkerLog, type WorkerLogRecord } from "#logging";
import { type Destroyable, ErrorDetails, ErrorTypes, KEvents, raiseError } from "#player/base";
import {
  createMuxCommands,
  MuxWorkerCommand,
  type MuxWorkerMessage,
  type MuxWorkerReply,
  type WorkerReply,
} from "#player/pipeline";
import type { KernelContext } from "../context/kernel-context.ts";
import { MediaCapabilities } from "../source/capabilities.ts";
import { leaveMuxWorker, takeMuxWorker } from "./mux-workers.ts";

const TAG = "mux-thread";

type AnyReply = MuxWorkerReply | WorkerReply<typeof KEvents.WORKER_LOG, WorkerLogRecord>;

/** Runs one media pipeline: in a worker, or on the page's own thread where there can be none. */
export class MuxThread implements Destroyable {
  private worker: Worker | undefined;
  private obey: ((message: MuxWorkerMessage) => void) | undefined;
  private readonly listening = new AbortController();

  constructor(
    private readonly context: KernelContext,
    private readonly onReply: (reply: MuxWorkerReply) => void,
  ) {
    const { stat, liveTime, logger } = context;
    if (stat.webWorker) {
      if (!stat.muxWorker) logger.i(TAG, "init mux worker");
      this.worker = takeMuxWorker(liveTime, stat.muxWorker);
      stat.muxWorker = undefined;
    }
    if (!this.worker) liveTime.workerTimeOffset = 0;
  }

  /** Comes before the first command. */
  start(): void {
    const { context, worker } = this;
    const { config, logger, stat } = context;
    const { TYPE_SUPPORTED, isSupportHW } = MediaCapabilities;
    logger.i(TAG, "TYPE_SUPPORTED", "hw: ", isSupportHW, TYPE_SUPPORTED);
    const message: MuxWorkerMessage = {
      cmd: MuxWorkerCommand.INIT,
      // What the element has failed to decode goes to the software decoder.
      typeSupported: { ...TYPE_SUPPORTED, ...(stat.hevcFallbackWasm && { hevc: false }) },
      config: context.getRemuxConfig(),
      vendor: navigator.vendor,
      hasExternalLogger: config.logger !== undefined,
      contextId: context.id,
    };
    if (worker && this.startWorker(worker, message)) return;
    this.obey = createMuxCommands({ postMessage: (reply: AnyReply) => this.receive(reply) });
    this.obey(message);
  }

  /** The buffers belong to the pipeline from now on. */
  post(message: MuxWorkerMessage, transfer: ArrayBuffer[] = []): void {
    if (this.obey) this.obey(message);
    else this.worker?.postMessage(message, transfer);
  }

  destroy(): void {
    this.listening.abort();
    if (this.worker) leaveMuxWorker(this.worker);
    this.worker = undefined;
    this.obey = undefined;
  }

  private startWorker(worker: Worker, message: MuxWorkerMessage): boolean {
    const { evt, logger } = this.context;
    const { signal } = this.listening;
    const onMessage = ({ data }: MessageEvent<AnyReply>) => this.receive(data);
    const onError = ({ message }: ErrorEvent) => {
      logger.e(TAG, "worker onerror", message);
      raiseError(evt, ErrorTypes.MUX_ERROR, ErrorDetails.REMUX_WORKER_ERROR, message);
    };
    worker.addEventListener("message", onMessage, { signal });
    worker.addEventListener("error", onError, { signal });
    try {
      worker.postMessage(message);
      return true;
    } catch (failure) {
      logger.e(TAG, "worker init error", failure);
      worker.terminate();
      this.worker = undefined;
      this.context.liveTime.workerTimeOffset = 0;
      return false;
    }
  }

  private receive(reply: AnyReply): void {
    // On the page's thread decrypted bytes may come when all is over.
    if (this.listening.signal.aborted) return;
    if (reply.event !== KEvents.WORKER_LOG) {
      this.onReply(reply);
      return;
    }
    const sink = this.context.logger.getOutput();
    if (sink) replayWorkerLog(sink, reply.data);
  }
}
