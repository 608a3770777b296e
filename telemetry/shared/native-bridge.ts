export type BridgeInvoke = (
  method: string,
  params?: unknown,
  callback?: (answer: unknown) => void,
) => Promise<unknown>;

/** A request that the host application has made for the page. */
export interface BridgeFetchCall {
  type: string;
  request?: unknown;
  response: {
    url: string;
    method: string;
    status: number;
    headers?: Headers | Readonly<Record<string, string>>;
    aborted?: boolean;
    ctContext?: unknown;
    trace_id?: unknown;
    [field: string]: unknown;
  };
  error?: unknown;
  duration: number;
  performance?: unknown;
}

/** What a host application may put into the page. The desktop window never does. */
export interface NativeBridge {
  invoke?: BridgeInvoke;
  invokeCallback?(namespace: string, method: string, params: string, callbackName: string): void;
}
