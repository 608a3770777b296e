import { buildAbsoluteURL } from "url-toolkit";

/** Resolves an address inside a playlist or manifest; either part may be empty. */
export function resolveAddress(base: string, address: string): string {
  return buildAbsoluteURL(base, address, { alwaysNormalize: true });
}

/** Whether the host may well answer the same request later; 0 stands for no answer. */
export function mayRecover(status: number): boolean {
  return status < 300 || status === 408 || status === 429 || status >= 500;
}
