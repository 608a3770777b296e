/*
 * Shows the volume as a whole number and as a slider that can be dragged or moved by arrow keys.
 * The slider doesn't hold the value: it reports a new one through `onChange`, which goes to
 * `changeVolume`, and draws what comes back from the store as `value`. Just the fact of a drag is
 * kept locally.
 */
import { type PointerEvent, useRef } from "react";
import { useStore } from "../../base/store.ts";
import { fractionAlong } from "../base/pointer-fraction.ts";
import { roles } from "../base/roles.ts";
import { ControlsText } from "../base/texts.ts";
import { useControlBar } from "../state/control-bar.ts";
import { PopupLayer } from "./popup-layer.tsx";

/** One press of an arrow key. */
const STEP = 0.05;

/** The volume in words, above an upright slider. */
export function VolumePanel() {
  const { controls, deps } = useControlBar();
  const { volume } = useStore(controls);
  return (
    <PopupLayer className={roles("panel-volume-wrapper")} xqRole="volume-panel">
      <span className={roles("volume-text")}>{Math.round(volume * 100)}</span>
      <SegmentedVerticalTrack
        label={deps.text(ControlsText.CURRENT_VOLUME)}
        value={volume}
        onChange={controls.changeVolume}
      />
    </PopupLayer>
  );
}

interface SegmentedVerticalTrackProps {
  label: string;
  /** From 0 at the bottom to 1 at the top, as `onChange` tells it. */
  value: number;
  onChange(value: number): void;
}

function SegmentedVerticalTrack({ label, value, onChange }: SegmentedVerticalTrackProps) {
  const { deps } = useControlBar();
  // A ref, since nothing drawn depends on it and the next move must see it at once.
  const isDragged = useRef(false);
  const move = (event: PointerEvent<HTMLElement>) => {
    event.preventDefault();
    if (!isDragged.current) return;
    const box = event.currentTarget.getBoundingClientRect();
    // Passing the left or right edge ends the drag, and coming back doesn't resume it without a
    // new press. Above and below the track it goes on.
    if (event.clientX < box.left || event.clientX > box.right) {
      isDragged.current = false;
      return;
    }
    // Upright, a track begins at its top.
    const turned = (deps.pluginRotate?.outerRotate ?? 0) + 90;
    // The fraction runs from the top and the volume from the bottom, hence the 1 minus. It is
    // rounded to hundredths: 0.253 from the top gives 1 - 0.25 = 0.75.
    onChange(1 - Math.round(fractionAlong(event, box, turned) * 100) / 100);
  };
  // At 0.75 the highlight is 75% high and the thumb stands 25% from the top.
  const percent = value * 100;
  return (
    <div
      role="slider"
      tabIndex={0}
      aria-label={label}
      aria-orientation="vertical"
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={Math.round(percent)}
      data-xq-role="volume-track"
      className={roles("segmented-vertical-track")}
      onPointerDown={(event) => {
        if (event.button !== 0) return;
        // Moves and the release now come here even when the pointer is off the narrow track.
        event.currentTarget.setPointerCapture(event.pointerId);
        // Has to come before `move`, which does nothing without it; a press alone thus sets the
        // volume.
        isDragged.current = true;
        move(event);
      }}
      onPointerMove={move}
      onPointerUp={() => {
        isDragged.current = false;
      }}
      onPointerCancel={() => {
        isDragged.current = false;
      }}
      onKeyDown={(event) => {
        const steps = { ArrowUp: STEP, ArrowDown: -STEP }[event.key];
        // Other keys have no step and go on to the page untouched.
        if (!steps) return;
        event.preventDefault();
        // The wrapper in `PanelButton` uses the same arrows to move the focus, and would do so on
        // each step if this slider stands inside one.
        event.stopPropagation();
        // Held between 0 and 1: one step up from 0.98 gives 1, not 1.03.
        onChange(Math.min(1, Math.max(0, value + steps)));
      }}
    >
      <div className={roles("segment-vertical-background")}>
        <div className={roles("segment-vertical-highlight-before")} style={{ height: "100%" }} />
        <div
          className={roles("segment-vertical-highlight-after")}
          style={{ height: `${percent}%` }}
        />
      </div>
      <div className={roles("thumb-vertical")} style={{ top: `${100 - percent}%` }} />
    </div>
  );
}
