import type { PlayerEmitter } from "../base/events.ts";
import type { SlotButton } from "./slot-button.ts";

/**
 * What a player calls on its plugins. Every instance exists before the first hook runs, so plugins
 * can look each other up; `afterInstall` runs when the playback engine is there. The options are
 * those under the plugin's label among the player's `plugins`. The player is always the `WebPlayer`
 * that installs the plugin, and `PlayerPlugin` says so.
 */
export interface Plugin {
  beforeInstall(player: PlayerEmitter, options?: object): void;
  afterInstall(player: PlayerEmitter, options?: object): void;
  /** The player still has its engine, and its listeners, which it drops itself after this. */
  beforeUninstall(player: PlayerEmitter): void;
  /** The last that happens in a player's life. */
  afterUninstall(player: PlayerEmitter): void;
  getLabel(): string;
  /** Shown by the control bar. */
  readonly controlsSoltBtns?: SlotButton[];
}

export interface PluginClass {
  new (): Plugin;
  /** The name under which its options and the instance itself are found. */
  readonly label: string;
  readonly version: string;
  /** False keeps the plugin out of every player. */
  readonly isSupported?: boolean;
}

/** Any object with the hooks counts, whatever its class. */
export function isInstanceOfPlugin(object: unknown): object is Plugin {
  const hooks = ["beforeInstall", "afterInstall", "beforeUninstall", "afterUninstall", "getLabel"];
  return (
    typeof object === "object" &&
    object !== null &&
    hooks.every((hook) => typeof Reflect.get(object, hook) === "function")
  );
}
