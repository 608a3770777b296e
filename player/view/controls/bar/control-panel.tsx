import { useEffect } from "react";
import { IS_MOBILE } from "../../base/platform.ts";
import { useStore } from "../../base/store.ts";
import { roles } from "../base/roles.ts";
import { useControlBar } from "../state/control-bar.ts";
import { SegmentedTrack } from "../timeline/segmented-track.tsx";
import { ButtonPanel } from "./button-panel.tsx";

interface ControlPanelProps {
  /** Sits between the buttons. */
  danmakuPanel: HTMLElement | undefined;
}

/** The play bar: a timeline, and under it a row of buttons. */
export function ControlPanel({ danmakuPanel }: ControlPanelProps) {
  const { deps, controls, panel, progress, notices } = useControlBar();
  const { player, options } = deps;
  const { disabled, error, showProgress } = useStore(controls);
  const { duration } = useStore(progress);
  const { isShown: isPanelShown } = useStore(panel);
  const { text: notice } = useStore(notices);
  const isShown = isPanelShown && !(IS_MOBILE && error);

  useEffect(() => {
    try {
      options.stateChange?.({ type: "controlsVisibility", value: isShown });
    } catch (error) {
      // Out of an effect it would take the whole bar down, and the picture with it.
      player.logger.e("ui-panel", "stateChange fails", error);
    }
  }, [player, options, isShown]);

  const seek = (fraction: number) => progress.seek(fraction * duration);
  const isSoughtAtOnce = options.seekMode === "onDragChange";

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only keeps the bar while the pointer rests.
    <div
      className={roles("bottom-controls")}
      // A touch on buttons that can't be seen is meant for the picture.
      style={{ opacity: isShown ? 1 : 0, pointerEvents: isShown || !IS_MOBILE ? "auto" : "none" }}
      onFocus={panel.wake}
      onMouseEnter={() => !IS_MOBILE && panel.setPanelHover(true)}
      onMouseLeave={() => panel.setPanelHover(false)}
    >
      <div className={roles("bottom-controls-bg")} />
      {showProgress && (
        <SegmentedTrack
          disabled={disabled}
          onChange={(fraction) => {
            if (Number.isFinite(duration)) {
              const data = { time: fraction * duration };
              player.emit("interaction", { type: "progresschange", data });
            }
            if (isSoughtAtOnce) seek(fraction);
          }}
          onChangeEnd={(fraction) => {
            if (!isSoughtAtOnce) seek(fraction);
          }}
        />
      )}
      {options.showBottomButtonBar && <ButtonPanel isShown={isShown} danmakuPanel={danmakuPanel} />}
      {notice && (
        <div role="status" className={roles("tooltip", !showProgress && "tooltip-low-pos")}>
          {notice}
        </div>
      )}
    </div>
  );
}
