import { SlotBtnType, type SlotPos } from "../../plugin/slot-button.ts";
import { FloatLayer } from "../base/enums.ts";
import { PanelButton } from "../parts/panel-button.tsx";
import { PopupList } from "../parts/popup-list.tsx";
import type { OfferedButton } from "../state/slot-buttons.ts";

interface SlotButtonsProps {
  offered: OfferedButton[];
  slotPos: SlotPos;
  type: SlotBtnType;
  disabled: boolean;
  lowTipPos: boolean;
  isSpaced: boolean;
}

/** What other plugins have put into one place of the play bar. */
export function SlotButtons({ offered, slotPos, type, ...button }: SlotButtonsProps) {
  return offered
    .filter(({ slot }) => slot.slotPos === slotPos && slot.type === type)
    .map((offer) => {
      const { plugin, index, slot, text, tip, choices } = offer;
      const key = `${plugin.getLabel()}-${index}`;
      const { role: xqRole, svgRaw, onClick } = slot;
      if (type === SlotBtnType.BTN && svgRaw)
        return (
          <PanelButton
            key={key}
            {...{ xqRole, tip, ...button }}
            markup={svgRaw}
            onClick={() => onClick?.call(slot)}
          />
        );
      if (type === SlotBtnType.BTN || choices.length === 0) return null;
      const layer = FloatLayer.PLUGIN + offered.indexOf(offer);
      return (
        <PanelButton key={key} {...{ xqRole, text, ...button, layer }}>
          <PopupList entries={choices} onChoose={(val) => choices[val]?.onClick()} />
        </PanelButton>
      );
    });
}
