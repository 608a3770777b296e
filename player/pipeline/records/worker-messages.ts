/**
 * How the page and the engine's workers talk. Commands go in with a `cmd`; replies come out as the
 * events of the worker's own emitter. Large buffers are transferred, everything else is copied.
 */

import type { KEvents } from "#player/base";
import type { PipelineEvents } from "./payloads.ts";
import type { MuxPush, RemuxConfig, TypeSupported } from "./settings.ts";

export const MuxWorkerCommand = {
  /** Comes first. A later one starts anew, but keeps the logger. */
  INIT: "init",
  PUSH: "push",
  FLUSH: "flush",
  /** Sound that is over goes on in silence: its pictures are a stream of their own, and have come further. */
  FILL_SOUND: "fillSound",
  LOAD_END: "loadEnd",
  UPDATE_CONFIG: "updateConfig",
  /** Ends the pipeline. Once the worker has come to it, it sends it back, and is free for another. */
  DESTROY: "destroy",
} as const;

export type MuxWorkerCommand = (typeof MuxWorkerCommand)[keyof typeof MuxWorkerCommand];

export type MuxWorkerMessage =
  | {
      cmd: typeof MuxWorkerCommand.INIT;
      typeSupported: TypeSupported;
      config: RemuxConfig;
      /** The browser's vendor text. */
      vendor: string;
      hasExternalLogger: boolean;
      /** The player kernel's id. */
      contextId: number;
    }
  | ({ cmd: typeof MuxWorkerCommand.PUSH } & MuxPush)
  | { cmd: typeof MuxWorkerCommand.FLUSH }
  | {
      cmd: typeof MuxWorkerCommand.FILL_SOUND;
      /** Seconds on the output timeline. */
      until: number;
    }
  | { cmd: typeof MuxWorkerCommand.LOAD_END }
  | { cmd: typeof MuxWorkerCommand.UPDATE_CONFIG; config: RemuxConfig }
  | { cmd: typeof MuxWorkerCommand.DESTROY };

/** An event of a worker's emitter, on its way to the page. */
export interface WorkerReply<Event extends KEvents = KEvents, Payload = unknown> {
  event: Event;
  data: Payload;
}

/** Any reply of the mux worker; `event` tells the type of `data`. */
export type MuxWorkerReply = {
  [Event in keyof PipelineEvents]: WorkerReply<Event, PipelineEvents[Event]>;
}[keyof PipelineEvents];

export const TickWorkerCommand = { START: "start", STOP: "stop" } as const;

export type TickWorkerCommand = (typeof TickWorkerCommand)[keyof typeof TickWorkerCommand];
