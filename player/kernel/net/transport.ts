import type { Logger } from "#logging";
import type { Destroyable, LoaderType } from "#player/base";
import type { LoaderContext, ResponseBody } from "./request.ts";

/** Does the network work of one attempt. */
export interface Transport extends Destroyable {
  load(context: LoaderContext, callbacks: TransportCallbacks): void;
  /** Nothing is called afterwards. */
  abort(): void;
}

export interface TransportClass {
  /** Also the name in logs and reports. */
  readonly type: LoaderType;
  new (logger: Logger): Transport;
}

export interface TransportCallbacks {
  /** The headers arrived; `context` holds them. */
  onConnect(status: number): void;
  onProgress(chunk: Uint8Array<ArrayBuffer>): void;
  /** Without data when the body was handed on in chunks. */
  onEnd(data: ResponseBody): void;
  onError(error: Error): void;
}

/** An error by whose name reports know what failed. */
export function namedError(name: string, message: string): Error {
  return Object.assign(new Error(message), { name });
}
