/*
 * Draws the entries of one place and kind, picked from the list of all plugins, as panel buttons.
 * A list entry opens a popup whose choices call back by their position; another entry shows its
 * picture and calls its own `onClick`. The `disabled` of the controls store holds for both kinds.
 */
import { useStore } from "../../base/store.ts";
import { SlotBtnType, type SlotPos } from "../../plugin/slot-button.ts";
import { FloatLayer } from "../base/enums.ts";
import { PanelButton } from "../parts/panel-button.tsx";
import { PopupList } from "../parts/popup-list.tsx";
import { useControlBar } from "../state/control-bar.ts";
import type { SlotEntry } from "../state/slot-buttons.ts";

interface SlotButtonsProps {
  /** Of all plugins, for all places. */
  slots: SlotEntry[];
  slotPos: SlotPos;
  type: SlotBtnType;
}

/** What other plugins have put into one place of the play bar. */
export function SlotButtons({ slots, slotPos, type }: SlotButtonsProps) {
  const { controls } = useControlBar();
  const { disabled } = useStore(controls);
  return slots
    .filter(({ slot }) => slot.slotPos === slotPos && slot.type === type)
    .map((entry) => {
      const { plugin, index, slot, text, tip, choices } = entry;
      // The index keeps two entries of the same plugin apart.
      const key = `${plugin.getLabel()}-${index}`;
      // The layer is counted in the unfiltered `slots`, so lists in different places don't share
      // one: position 2 gives 100 + 2 = 102.
      if (type === SlotBtnType.LIST) {
        // Without choices there is no button, as its popup would be empty.
        if (choices.length === 0) return null;
        return (
          <PanelButton
            key={key}
            isSpaced
            disabled={disabled}
            xqRole={slot.role}
            text={text}
            layer={FloatLayer.PLUGIN + slots.indexOf(entry)}
          >
            <PopupList entries={choices} onChoose={(val) => choices[val]?.onClick()} />
          </PanelButton>
        );
      }
      if (!slot.svgRaw) return null;
      return (
        <PanelButton
          key={key}
          isSpaced
          disabled={disabled}
          xqRole={slot.role}
          tip={tip}
          markup={slot.svgRaw}
          onClick={() => slot.onClick?.()}
        />
      );
    });
}
