import type { Sondrel } from "./sondrel.ts";

/** Something that a logger carries along. Its key stands on it or on its class. */
export interface SondrelPlugin {
  key?: string;
  sondrel?: Sondrel;
  apply?(logger: Sondrel): void;
  destroy?(): void;
  beforeUnload?(event: Event): void;
}

export interface SondrelPluginClass {
  key: string;
  new (logger: Sondrel, options?: never): SondrelPlugin;
}
