/*
 * Gives plugins empty hooks and an emitter, so a subclass overrides just the hooks it needs and
 * has to name only its label.
 */
import { TypedEmitter } from "#player/base";
import type { WebPlayer } from "../web-player.ts";
import { isInstanceOfPlugin, type Plugin } from "./plugin.ts";
import type { SlotButton } from "./slot-button.ts";

/** The base of plugins: hooks that do nothing, and events of their own. */
export abstract class PlayerPlugin<Events extends object = Record<never, never>>
  extends TypedEmitter<Events>
  implements Plugin
{
  constructor() {
    super(30);
  }

  static readonly isInstanceOfPlugin = isInstanceOfPlugin;

  get controlsSoltBtns(): SlotButton[] | undefined {
    return undefined;
  }

  beforeInstall(_player: WebPlayer, _options?: object): void {}

  afterInstall(_player: WebPlayer, _options?: object): void {}

  beforeUninstall(_player: WebPlayer): void {}

  afterUninstall(_player: WebPlayer): void {}

  /**
   * `PluginBase` finds the instance and its options by this answer, but registers by the static
   * `label`, so the two should agree.
   */
  abstract getLabel(): string;
}
