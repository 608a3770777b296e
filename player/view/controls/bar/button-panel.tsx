/*
 * Draws the row of buttons and keeps it within the width of the player. ButtonPanel listens to the
 * stores for whatever can widen or narrow the row and has it fitted again before the browser
 * paints. The slot entries are read once per render and shared by the left and right halves, which
 * each pick their own position. The danmaku panel is a ready-made DOM element, put by hand into a
 * centre that React renders empty.
 */
import { useEffect, useLayoutEffect, useRef } from "react";
import { useStore } from "../../base/store.ts";
import { SlotPos } from "../../plugin/slot-button.ts";
import { roles } from "../base/roles.ts";
import { ControlsText } from "../base/texts.ts";
import { fitWidth, hideable } from "../parts/fit-width.ts";
import { LiveShiftButton } from "../parts/live-shift-button.tsx";
import { PanelButton } from "../parts/panel-button.tsx";
import { useControlBar } from "../state/control-bar.ts";
import { readSlotButtons, type SlotEntry } from "../state/slot-buttons.ts";
import { clockText } from "../timeline/clock-text.ts";
import { RightButtons } from "./right-buttons.tsx";
import { SlotButtons } from "./slot-buttons.tsx";

interface ButtonPanelProps {
  /**
   * Doesn't hide the row. A change makes it fit again, nothing more.
   */
  isShown: boolean;
  /** Sits between the buttons. */
  danmakuPanel: HTMLElement | undefined;
}

/** The row under the timeline, with as many buttons as fit. */
export function ButtonPanel({ isShown, danmakuPanel }: ButtonPanelProps) {
  const { deps, controls, panel, progress } = useControlBar();
  const state = useStore(controls);
  const { duration } = useStore(progress);
  const { width } = useStore(panel);
  const row = useRef<HTMLDivElement>(null);
  const centre = useRef<HTMLDivElement>(null);

  useEffect(() => {
    // replaceChildren moves the element out of wherever it was. React has no children of its own
    // in the centre, so the two don't get in each other's way.
    if (danmakuPanel) centre.current?.replaceChildren(danmakuPanel);
    else centre.current?.replaceChildren();
  }, [danmakuPanel]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: whatever changes the width of the row.
  useLayoutEffect(() => {
    // A width of 0 gives nothing to fit to. The current time is not among the dependencies, so
    // playback alone doesn't measure the row again at each step.
    if (width > 0 && row.current) fitWidth(row.current);
  }, [
    width,
    state.levels,
    state.audioLevels,
    state.showPlaybackRate,
    state.showProgress,
    state.showTime,
    state.showPictureInPicture,
    state.isLive,
    duration,
    isShown,
  ]);

  // Read anew on each render, as no store is subscribed to for it here.
  const slots = readSlotButtons(deps.player);
  return (
    <div ref={row} className={roles("button-panel")}>
      <LeftButtons slots={slots} />
      <div {...hideable("danmaku")} ref={centre} className={roles("button-panel-center")} />
      <RightButtons slots={slots} />
    </div>
  );
}

/** Whether the film plays, and where it is. */
function LeftButtons({ slots }: { slots: SlotEntry[] }) {
  const { deps, controls, progress } = useControlBar();
  const { disabled, paused, showTime, liveShiftEnabled } = useStore(controls);
  const { currentTime, duration } = useStore(progress);
  // From one hour, in seconds, both clocks get the long form, so that 65 seconds into a film of
  // 7200 they still match. An infinite duration counts as long, while NaN does not.
  const isLong = duration >= 3600;
  return (
    <div className={roles("button-panel-left")}>
      <PanelButton
        disabled={disabled}
        xqRole="play-btn"
        label={deps.text(paused ? ControlsText.PLAY : ControlsText.PAUSE)}
        icon={paused ? "play" : "pause"}
        onClick={controls.togglePlay}
      />
      {showTime && (
        <span {...hideable("current-time")} className={roles("current-time-display")}>
          {clockText(currentTime, isLong)}
        </span>
      )}
      {showTime && Number.isFinite(duration) && (
        <span {...hideable("duration")} className={roles("time-remaining-display")}>
          {`/ ${clockText(duration, isLong)}`}
        </span>
      )}
      {liveShiftEnabled && <LiveShiftButton disabled={disabled} />}
      <SlotButtons slots={slots} slotPos={SlotPos.PLAY_BAR_LEFT} type="btn" />
      <SlotButtons slots={slots} slotPos={SlotPos.PLAY_BAR_LEFT} type="list" />
    </div>
  );
}
