import type { Logger } from "#logging";
import type { Plugin } from "../../plugin/player-plugin.ts";
import type { SlotButton } from "../../plugin/slot-button.ts";

/** The buttons that a plugin offers. One that fails leaves the rest of the control bar standing. */
export function readSlotButtons(plugin: Plugin, logger: Logger): SlotButton[] {
  try {
    return plugin.controlsSoltBtns ?? [];
  } catch (error) {
    logger.e("controls-plugin", `the buttons of ${plugin.getLabel()} can't be read`, error);
    return [];
  }
}
