import { buildAbsoluteURL } from "url-toolkit";

/** Resolves an address inside a playlist or manifest; either part may be empty. */
export function resolveAddress(base: string, address: string): string {
  return buildAbsoluteURL(base, address, { alwaysNormalize: true });
}
