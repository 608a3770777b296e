/*
 * Lists entries as buttons in a `PopupLayer` and reports the `val` of the one clicked. It marks no
 * current entry and keeps no state; whoever renders it acts on `onChoose`.
 */
import { FloatLayer } from "../base/enums.ts";
import { roles } from "../base/roles.ts";
import { useControlBar } from "../state/control-bar.ts";
import { PopupLayer } from "./popup-layer.tsx";

interface PopupListProps {
  /**
   * Shown in the order given. `val` is the React key too, so it must not repeat.
   */
  entries: { val: number; label: string }[];
  /** Of each row. */
  xqRole?: string;
  onChoose(val: number): void;
}

/** The choices of a button, above it. */
export function PopupList({ entries, xqRole, onChoose }: PopupListProps) {
  const { panel } = useControlBar();
  return (
    <PopupLayer>
      <div className={roles("panel-playback-list")}>
        {entries.map(({ val, label }) => (
          <button
            key={val}
            type="button"
            // Arrow keys lead here from the button.
            tabIndex={-1}
            data-xq-role={xqRole}
            className={roles("playback-rate")}
            onClick={() => {
              // Gives up the float layer before the choice is passed on.
              panel.setFloatLayerId(FloatLayer.NONE);
              onChoose(val);
            }}
          >
            {label}
          </button>
        ))}
      </div>
    </PopupLayer>
  );
}
