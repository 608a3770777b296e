import type { Size } from "#shell/contract";

/** What the page's bridge is told by the shell. */
export interface BridgeSettings {
  platform: NodeJS.Platform;
  /** The address under which all pages of the application lie. */
  application: string;
  windowSize: Size;
  signInSize: Size;
}
