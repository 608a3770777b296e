import { useEffect, useLayoutEffect, useRef } from "react";
import { IS_MOBILE } from "../../base/platform.ts";
import { useStore } from "../../base/store.ts";
import { SlotPos } from "../../plugin/slot-button.ts";
import { FloatLayer } from "../base/enums.ts";
import { roles } from "../base/roles.ts";
import { ControlsText } from "../base/texts.ts";
import { OverflowMenu } from "../menus/overflow-menu.tsx";
import { fitOrder, fitWidth } from "../parts/fit-width.ts";
import { LiveShiftButton } from "../parts/live-shift-button.tsx";
import { PanelButton } from "../parts/panel-button.tsx";
import { labelOfRate, playbackRates } from "../parts/playback-rates.ts";
import { PopupList } from "../parts/popup-list.tsx";
import { VolumePanel } from "../parts/volume-panel.tsx";
import { useControlBar } from "../state/control-bar.ts";
import { labelOf } from "../state/notices.ts";
import { readSlotButtons } from "../state/slot-buttons.ts";
import { clockText } from "../timeline/clock-text.ts";
import { SegmentedTrack } from "../timeline/segmented-track.tsx";
import { SlotButtons } from "./slot-buttons.tsx";

interface ControlPanelProps {
  /** Sits between the buttons. */
  danmakuPanel: HTMLElement | undefined;
}

/** The play bar: a timeline, and under it as many buttons as fit. */
export function ControlPanel({ danmakuPanel }: ControlPanelProps) {
  const { deps, controls, panel, progress, notices } = useControlBar();
  const { player, options, text } = deps;
  const state = useStore(controls);
  const { currentTime, duration } = useStore(progress);
  const { isShown: isPanelShown, width } = useStore(panel);
  const { text: notice } = useStore(notices);
  const row = useRef<HTMLDivElement>(null);
  const centre = useRef<HTMLDivElement>(null);
  const { disabled, showProgress } = state;
  const isShown = isPanelShown && !(IS_MOBILE && state.error);

  useEffect(() => {
    try {
      options.stateChange?.({ type: "controlsVisibility", value: isShown });
    } catch (error) {
      // Out of an effect it would take the whole bar down, and the picture with it.
      player.logger.e("ui-panel", "stateChange fails", error);
    }
  }, [player, options, isShown]);

  useEffect(() => {
    if (danmakuPanel) centre.current?.replaceChildren(danmakuPanel);
    else centre.current?.replaceChildren();
  }, [danmakuPanel]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: whatever changes the width of the row.
  useLayoutEffect(() => {
    if (width > 0 && row.current) fitWidth(row.current);
  }, [
    width,
    state.levels,
    state.audioLevels,
    state.showPlaybackRate,
    showProgress,
    state.showTime,
    state.showPictureInPicture,
    state.isLive,
    duration,
    isShown,
  ]);

  const seek = (fraction: number) => progress.seek(fraction * duration);
  const isSoughtAtOnce = options.seekMode === "onDragChange";
  const isLong = duration >= 3600;
  const lowTipPos = !showProgress;
  const button = { disabled, lowTipPos, isSpaced: true };
  const slots = { ...button, offered: readSlotButtons(player) };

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
      {options.showBottomButtonBar && (
        <div ref={row} className={roles("button-panel")}>
          <div className={roles("button-panel-left")}>
            <PanelButton
              disabled={disabled}
              xqRole="play-btn"
              label={text(state.paused ? ControlsText.PLAY : ControlsText.PAUSE)}
              icon={state.paused ? "play" : "pause"}
              onClick={controls.togglePlay}
            />
            {state.showTime && (
              <span {...fitOrder(8)} className={roles("current-time-display")}>
                {clockText(currentTime, isLong)}
              </span>
            )}
            {state.showTime && Number.isFinite(duration) && (
              <span {...fitOrder(7)} className={roles("time-remaining-display")}>
                {`/ ${clockText(duration, isLong)}`}
              </span>
            )}
            {state.liveShiftEnabled && <LiveShiftButton disabled={disabled} />}
            <SlotButtons slotPos={SlotPos.PLAY_BAR_LEFT} type="btn" {...slots} />
            <SlotButtons slotPos={SlotPos.PLAY_BAR_LEFT} type="list" {...slots} />
          </div>
          <div {...fitOrder(1)} ref={centre} className={roles("button-panel-center")} />
          <div className={roles("button-panel-right")}>
            <SlotButtons slotPos={SlotPos.PLAY_BAR_RIGHT} type="list" {...slots} />
            {controls.showLevel && !IS_MOBILE && state.audioLevels.length > 1 && (
              <PanelButton
                {...{ lowTipPos, isSpaced: true, fit: 2, layer: FloatLayer.AUDIO_LEVEL }}
                label={text(ControlsText.AUDIO_TRACK)}
                text={labelOf(state.audioLevels, state.currentAudioLevel)}
              >
                <PopupList entries={state.audioLevels} onChoose={controls.changeAudioLevel} />
              </PanelButton>
            )}
            {controls.showLevel && !IS_MOBILE && state.levels.length > 1 && (
              <PanelButton
                {...{ lowTipPos, isSpaced: true, fit: 3, layer: FloatLayer.LEVEL }}
                label={text(ControlsText.VIDEO_TRACK)}
                text={labelOf(state.levels, state.currentLevel)}
              >
                <PopupList entries={state.levels} onChoose={controls.changeLevel} />
              </PanelButton>
            )}
            {state.showPlaybackRate && (
              <PanelButton
                {...{ ...button, fit: 4, layer: FloatLayer.PLAYBACK_RATE, xqRole: "play-rate" }}
                label={text(ControlsText.PLAYBACK_RATE)}
                text={labelOfRate(state.playbackRate, text)}
              >
                <PopupList
                  entries={playbackRates(text)}
                  xqRole="playrate-item"
                  onChoose={(rate) => {
                    player.logger.i("ui-panel", "playback rate", rate);
                    controls.changePlaybackRate(rate);
                  }}
                />
              </PanelButton>
            )}
            {state.showRefresh && (
              <PanelButton
                {...{ ...button, fit: 9, xqRole: "refresh-btn", icon: "refresh" }}
                tip={text(ControlsText.REFRESH)}
                onClick={controls.refresh}
              />
            )}
            <SlotButtons slotPos={SlotPos.PLAY_BAR_RIGHT} type="btn" {...slots} />
            <PanelButton
              {...{ ...button, fit: 12, layer: FloatLayer.VOLUME, xqRole: "mute-btn" }}
              label={text(state.muted ? ControlsText.CURRENTLY_MUTED : ControlsText.CURRENT_VOLUME)}
              icon={state.muted ? "muted" : "volume"}
              onClick={controls.toggleMuted}
            >
              {!IS_MOBILE && <VolumePanel />}
            </PanelButton>
            {state.showPictureInPicture && (
              <PanelButton
                {...{ ...button, fit: 6, xqRole: "picture-in-picture-btn" }}
                icon={state.isInPIP ? "exit-picture-in-picture" : "enter-picture-in-picture"}
                tip={text(
                  state.isInPIP
                    ? ControlsText.EXIT_PICTURE_IN_PICTURE
                    : ControlsText.PICTURE_IN_PICTURE,
                )}
                onClick={controls.changePIP}
              />
            )}
            {controls.showWindowFullScreen && !state.isFullscreen && (
              <PanelButton
                {...{ ...button, fit: 11, xqRole: "window-fullscreen-btn", resetOnClick: true }}
                icon={state.isWindowFullscreen ? "exit-window" : "enter-window"}
                tip={text(
                  state.isWindowFullscreen
                    ? ControlsText.EXIT_WINDOW_FULLSCREEN
                    : ControlsText.WINDOW_FULLSCREEN,
                )}
                onClick={controls.toggleWindowFullscreen}
              />
            )}
            {controls.showFullScreen && !IS_MOBILE && (
              <PanelButton
                {...{ ...button, fit: 10, xqRole: "fullscreen-btn", resetOnClick: true }}
                icon={state.isFullscreen ? "exit-fullscreen" : "enter-fullscreen"}
                tip={text(
                  state.isFullscreen ? ControlsText.EXIT_FULLSCREEN : ControlsText.FULLSCREEN,
                )}
                onClick={controls.toggleFullscreen}
              />
            )}
            {IS_MOBILE && <OverflowMenu disabled={disabled} />}
          </div>
        </div>
      )}
      {notice && (
        <div role="status" className={roles("tooltip", lowTipPos && "tooltip-low-pos")}>
          {notice}
        </div>
      )}
    </div>
  );
}
