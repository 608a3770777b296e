import { TypedEmitter } from "#player/base";
import type { WebPlayer } from "../web-player.ts";
import type { SlotButton } from "./slot-button.ts";

/**
 * What a player calls on its plugins. Every instance exists before the first hook runs, so plugins
 * can look each other up; `afterInstall` runs when the playback engine is there. The options are
 * those under the plugin's label among the player's `plugins`.
 */
export interface Plugin {
  beforeInstall(player: WebPlayer, options?: object): void;
  afterInstall(player: WebPlayer, options?: object): void;
  /** The player still has its engine, and its listeners, which it drops itself after this. */
  beforeUninstall(player: WebPlayer): void;
  /** The last that happens in a player's life. */
  afterUninstall(player: WebPlayer): void;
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

/** The base of plugins: hooks that do nothing, and events of their own. */
export abstract class PlayerPlugin<Events extends object = Record<never, never>>
  extends TypedEmitter<Events>
  implements Plugin
{
  constructor() {
    super(30);
  }

  /** Any object with the hooks counts, whatever its class. */
  static isInstanceOfPlugin(object: unknown): object is Plugin {
    const hooks = [
      "beforeInstall",
      "afterInstall",
      "beforeUninstall",
      "afterUninstall",
      "getLabel",
    ];
    return (
      typeof object === "object" &&
      object !== null &&
      hooks.every((hook) => typeof Reflect.get(object, hook) === "function")
    );
  }

  get controlsSoltBtns(): SlotButton[] | undefined {
    return undefined;
  }

  beforeInstall(_player: WebPlayer, _options?: object): void {}

  afterInstall(_player: WebPlayer, _options?: object): void {}

  beforeUninstall(_player: WebPlayer): void {}

  afterUninstall(_player: WebPlayer): void {}

  abstract getLabel(): string;
}
