/*
 * Shows one of two things by `isLiveShift` in the controls' state: a button that calls
 * `jumpToLive`, or a plain chip that can't be clicked. The hover is kept in local state and only
 * colours the button.
 */
import { useState } from "react";
import { IS_MOBILE } from "../../base/platform.ts";
import { useStore } from "../../base/store.ts";
import { ButtonState } from "../base/enums.ts";
import { roles } from "../base/roles.ts";
import { ControlsText } from "../base/texts.ts";
import { useControlBar } from "../state/control-bar.ts";
import { Icon } from "./icon.tsx";
import { colorOf } from "./look.ts";

/** Says that the stream is live, or leads back to its live edge. */
export function LiveShiftButton({ disabled }: { disabled: boolean }) {
  const { controls, deps } = useControlBar();
  const { isLiveShift } = useStore(controls);
  const [isHovered, setHovered] = useState(false);
  // Touch screens send mouse events after a tap, with no pointer that later leaves, so a phone
  // shows no hover.
  const isActive = isHovered && isLiveShift && !disabled && !IS_MOBILE;
  // Used for text, icon and, while active, the border; otherwise the border is left to the style
  // sheet.
  const color = colorOf(isActive ? ButtonState.HOVER : ButtonState.DEFAULT);
  return (
    <div
      data-xq-role="live-shift-btn"
      className={roles("live-shift", "panel-button-margins-left", disabled && "disabled")}
    >
      {isLiveShift ? (
        <button
          type="button"
          className={roles("live-shift-button", disabled && "disabled")}
          style={{ color, borderColor: isActive ? color : undefined }}
          onClick={() => {
            // Once the stream is live the chip replaces the button, and a removed element gets no
            // `mouseleave`. Without this, the button would still look hovered when it next
            // appears.
            setHovered(false);
            controls.jumpToLive();
          }}
          onMouseEnter={() => setHovered(true)}
          onMouseLeave={() => setHovered(false)}
        >
          <Icon name="return-to-live" color={color} />
          <span className={roles("panel-button-text")}>
            {deps.text(ControlsText.RETURN_TO_LIVE)}
          </span>
        </button>
      ) : (
        <div className={roles("live-shift-chips")}>
          <Icon name="live" />
          <span className={roles("panel-button-text")}>{deps.text(ControlsText.LIVE)}</span>
        </div>
      )}
    </div>
  );
}
