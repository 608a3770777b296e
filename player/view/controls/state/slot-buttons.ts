import type { Plugin } from "../../plugin/plugin.ts";
import { SlotBtnType, type SlotButton } from "../../plugin/slot-button.ts";
import type { WebPlayer } from "../../web-player.ts";

/** What a plugin's button says at this moment. */
export interface SlotEntry {
  plugin: Plugin;
  /** Among the buttons of its plugin. */
  index: number;
  slot: SlotButton;
  /** Absent for a button that has none, which keeps it out of menus. */
  text: string | undefined;
  tip: string;
  isChecked: boolean;
  choices: { val: number; label: string; onClick(): void }[];
}

/** One report is enough: the play bar asks several times a second. */
const reported = new WeakSet<Plugin>();

/** The buttons of all plugins. One that fails leaves the rest of the control bar standing. */
export function readSlotButtons(player: WebPlayer): SlotEntry[] {
  return player.getAllPlugins().flatMap((plugin) => {
    const slots = guard(player, plugin, () => plugin.controlsSoltBtns);
    if (!Array.isArray(slots)) return [];
    return slots.flatMap((slot, index) => readButton(player, plugin, slot, index) ?? []);
  });
}

function readButton(
  player: WebPlayer,
  plugin: Plugin,
  slot: SlotButton,
  index: number,
): SlotEntry | undefined {
  return guard(player, plugin, () => {
    const isList = slot.type === SlotBtnType.LIST;
    const choices = (slot.list ?? []).map((choice, val) => ({
      val,
      label: choice.getText?.() ?? "",
      onClick: () => choice.onClick?.(),
    }));
    const selected = choices[slot.selected ?? -1];
    return {
      plugin,
      index,
      slot,
      choices,
      text: isList ? (selected?.label ?? "") : slot.getText?.(),
      tip: slot.getTips?.() ?? "",
      isChecked: !isList && Boolean(slot.getChecked?.()),
    };
  });
}

function guard<Value>(player: WebPlayer, plugin: Plugin, read: () => Value): Value | undefined {
  try {
    return read();
  } catch (error) {
    if (!reported.has(plugin))
      player.logger.e("controls-plugin", `a button of ${plugin.getLabel()} fails`, error);
    reported.add(plugin);
    return undefined;
  }
}
