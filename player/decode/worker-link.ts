import { replayWorkerLog, type WorkerLogRecord } from "#logging";
import {
  type ClockSync,
  type Destroyable,
  ErrorDetails,
  type ErrorTypes,
  KEvents,
  raiseError,
} from "#player/base";
import type { WorkerReply } from "#player/pipeline";
import type { DecodeEvents } from "./contracts.ts";
import type { DecodeContext } from "./decode-context.ts";
import { VideoWorkerCommand } from "./worker-messages.ts";

/** Any event of a worker, or a line of its log. */
type Reply =
  | { [Event in keyof DecodeEvents]: WorkerReply<Event, DecodeEvents[Event]> }[keyof DecodeEvents]
  | WorkerReply<typeof KEvents.WORKER_LOG, WorkerLogRecord>;

interface WorkerRole {
  tag: string;
  /** The class and the reason of the error that a failed worker raises. */
  errorType: ErrorTypes;
  errorPrefix: string;
}

/** The page's side of a running worker, whose events go on on the kernel's bus. */
export class WorkerLink<Message> implements Destroyable {
  private readonly listening = new AbortController();

  constructor(
    private readonly worker: Worker,
    private readonly context: DecodeContext,
    { tag, errorType, errorPrefix }: WorkerRole,
  ) {
    const { logger, evt } = context;
    const { signal } = this.listening;
    worker.addEventListener("message", ({ data }) => this.receive(data), { signal });
    worker.addEventListener(
      "error",
      ({ message }) => {
        logger.e(tag, "worker onerror", message);
        const reason = `${errorPrefix}${message}`;
        raiseError(evt, errorType, ErrorDetails.DECODER_DEC_ERROR, reason);
      },
      { signal },
    );
  }

  post(message: Message, transfer: Transferable[] = []): void {
    this.worker.postMessage(message, transfer);
  }

  /** Nothing of the worker is heard afterwards. */
  destroy(): void {
    this.worker.postMessage({ cmd: VideoWorkerCommand.DESTROY });
    this.listening.abort();
    this.worker.terminate();
  }

  private receive(reply: Reply): void {
    if (reply.event !== KEvents.WORKER_LOG) {
      this.forward(reply);
      return;
    }
    const sink = this.context.logger.getOutput();
    if (sink) replayWorkerLog(sink, reply.data);
  }

  private forward<Event extends keyof DecodeEvents>(
    reply: WorkerReply<Event, DecodeEvents[Event]>,
  ): void {
    this.context.evt.emit(reply.event, reply.data);
  }
}

export function readClocks(): ClockSync {
  return { dateTime: Date.now(), perfTime: performance.now() };
}
