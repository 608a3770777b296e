export type BridgeInvoke = (
  method: string,
  params?: unknown,
  callback?: (answer: unknown) => void,
) => Promise<unknown>;

/** What a host application may put into the page. The desktop window never does. */
export interface NativeBridge {
  invoke?: BridgeInvoke;
  invokeCallback?(namespace: string, method: string, params: string, callbackName: string): void;
}
