/*
 * Lists the choices of a button as rows, reporting the value of the one clicked. Which layer is
 * open is kept in the panel store, so the list closes itself there and needs no help from its
 * caller. Without a timeline it takes a class for a lower position.
 */
import { FloatLayer } from "../base/enums.ts";
import { roles } from "../base/roles.ts";
import { useControlBar } from "../state/control-bar.ts";
import { useStore } from "../state/store.ts";

interface PopupListProps {
  /**
   * The value is also the React key, so it has to be unique within the list.
   */
  entries: { val: number; label: string }[];
  /** Of each row. */
  xqRole?: string;
  onChoose(val: number): void;
}

/** The choices of a button, above it. */
export function PopupList({ entries, xqRole, onChoose }: PopupListProps) {
  const { controls, panel } = useControlBar();
  const { showProgress } = useStore(controls);
  return (
    <div className={roles("bottom-popup-layer", !showProgress && "bottom-popup-layer-low-pos")}>
      <div className={roles("panel-playback-list")}>
        {entries.map(({ val, label }) => (
          <button
            key={val}
            type="button"
            data-xq-role={xqRole}
            className={roles("playback-rate")}
            onClick={() => {
              // Closed first, so the list goes even if the choice fails.
              panel.setFloatLayerId(FloatLayer.NONE);
              onChoose(val);
            }}
          >
            {label}
          </button>
        ))}
      </div>
    </div>
  );
}
