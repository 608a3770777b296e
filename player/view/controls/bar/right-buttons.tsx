/*
 * Draws the right half of the button row: sound, quality, speed, volume and the ways to enlarge
 * the picture. Which buttons appear depends on the store state, on flags of the controls object
 * and on the platform; on mobile the quality and fullscreen buttons are left out here and an
 * overflow menu is added. A button with a list names its layer and holds a PopupList, whose choice
 * goes to a method of the controls. The new state then comes back through the store and changes
 * labels and icons.
 */
import { IS_MOBILE } from "../../base/platform.ts";
import { useStore } from "../../base/store.ts";
import { SlotPos } from "../../plugin/slot-button.ts";
import { FloatLayer } from "../base/enums.ts";
import { roles } from "../base/roles.ts";
import { ControlsText } from "../base/texts.ts";
import { OverflowMenu } from "../menus/overflow-menu.tsx";
import { PanelButton } from "../parts/panel-button.tsx";
import { labelOfRate, playbackRates } from "../parts/playback-rates.ts";
import { PopupList } from "../parts/popup-list.tsx";
import { VolumePanel } from "../parts/volume-panel.tsx";
import { useControlBar } from "../state/control-bar.ts";
import { labelOf } from "../state/notices.ts";
import type { SlotEntry } from "../state/slot-buttons.ts";
import { SlotButtons } from "./slot-buttons.tsx";

/** How the film is played, heard and shown. */
export function RightButtons({ slots }: { slots: SlotEntry[] }) {
  // The methods of controls are handed over bare as click handlers, here and in the components
  // below, so they have to work without their object as the receiver.
  const { deps, controls } = useControlBar();
  const { text } = deps;
  const state = useStore(controls);
  // Passed to the buttons for refresh, volume, speed and screen, but not to LevelButtons, which
  // stay usable while the rest is disabled.
  const { disabled, muted } = state;
  // Plugin lists come first in the row, and plugin buttons sit between refresh and volume. The
  // label of the volume button names the present state, not what a click will do. On mobile that
  // button has no volume panel, so it just mutes and unmutes.
  return (
    <div className={roles("button-panel-right")}>
      <SlotButtons slots={slots} slotPos={SlotPos.PLAY_BAR_RIGHT} type="list" />
      {controls.showLevel && !IS_MOBILE && <LevelButtons />}
      {state.showPlaybackRate && <PlaybackRateButton />}
      {state.showRefresh && (
        <PanelButton
          isSpaced
          disabled={disabled}
          hideAs="refresh"
          xqRole="refresh-btn"
          icon="refresh"
          tip={text(ControlsText.REFRESH)}
          onClick={controls.refresh}
        />
      )}
      <SlotButtons slots={slots} slotPos={SlotPos.PLAY_BAR_RIGHT} type="btn" />
      <PanelButton
        isSpaced
        disabled={disabled}
        hideAs="mute"
        xqRole="mute-btn"
        label={text(muted ? ControlsText.CURRENTLY_MUTED : ControlsText.CURRENT_VOLUME)}
        icon={muted ? "muted" : "volume"}
        onClick={controls.toggleMuted}
        layer={FloatLayer.VOLUME}
      >
        {!IS_MOBILE && <VolumePanel />}
      </PanelButton>
      <ScreenButtons />
      {IS_MOBILE && <OverflowMenu disabled={disabled} />}
    </div>
  );
}

/** Sound tracks and qualities, where there is a choice. They may help after an error, too. */
function LevelButtons() {
  const { deps, controls } = useControlBar();
  // Both kinds are judged apart: with two sound tracks and a single quality, the sound button
  // appears alone. An empty list hides its button just as a list of one does.
  const { audioLevels, currentAudioLevel, levels, currentLevel } = useStore(controls);
  return (
    <>
      {audioLevels.length > 1 && (
        <PanelButton
          isSpaced
          hideAs="audio-track"
          label={deps.text(ControlsText.AUDIO_TRACK)}
          text={labelOf(audioLevels, currentAudioLevel)}
          layer={FloatLayer.AUDIO_LEVEL}
        >
          <PopupList entries={audioLevels} onChoose={controls.changeAudioLevel} />
        </PanelButton>
      )}
      {levels.length > 1 && (
        <PanelButton
          isSpaced
          hideAs="quality"
          label={deps.text(ControlsText.VIDEO_TRACK)}
          text={labelOf(levels, currentLevel)}
          layer={FloatLayer.LEVEL}
        >
          <PopupList entries={levels} onChoose={controls.changeLevel} />
        </PanelButton>
      )}
    </>
  );
}

/**
 * Shows the speed in force, and its list sets another. The parent leaves it out while
 * showPlaybackRate is off.
 */
function PlaybackRateButton() {
  const { deps, controls } = useControlBar();
  const { player, text } = deps;
  // Taken from the store, so the text also follows a rate that was not chosen in this list.
  const { disabled, playbackRate } = useStore(controls);
  return (
    <PanelButton
      isSpaced
      disabled={disabled}
      hideAs="playback-rate"
      xqRole="play-rate"
      label={text(ControlsText.PLAYBACK_RATE)}
      text={labelOfRate(playbackRate, text)}
      layer={FloatLayer.PLAYBACK_RATE}
    >
      <PopupList
        entries={playbackRates(text)}
        xqRole="playrate-item"
        onChoose={(rate) => {
          // The level lists hand their method over directly; this one is wrapped so that the
          // choice is logged before it is applied.
          player.logger.i("ui-panel", "playback rate", rate);
          controls.changePlaybackRate(rate);
        }}
      />
    </PanelButton>
  );
}

/** Where the picture is shown: in a window of its own, in the whole page or on the whole screen. */
function ScreenButtons() {
  const { deps, controls } = useControlBar();
  const { text } = deps;
  const state = useStore(controls);
  // These flags pick both icon and tip, which name what a click will do: in fullscreen the button
  // offers the exit.
  const { disabled, isInPIP, isFullscreen, isWindowFullscreen } = state;
  // The window button goes while the real fullscreen is on, as filling the window would change
  // nothing there. The other way round both stay: with the window filled, one button offers to
  // leave it and the other to go on to the whole screen.
  return (
    <>
      {state.showPictureInPicture && (
        <PanelButton
          isSpaced
          disabled={disabled}
          hideAs="picture-in-picture"
          xqRole="picture-in-picture-btn"
          icon={isInPIP ? "exit-picture-in-picture" : "enter-picture-in-picture"}
          tip={text(
            isInPIP ? ControlsText.EXIT_PICTURE_IN_PICTURE : ControlsText.PICTURE_IN_PICTURE,
          )}
          onClick={controls.changePIP}
        />
      )}
      {controls.showWindowFullScreen && !isFullscreen && (
        <PanelButton
          isSpaced
          resetOnClick
          disabled={disabled}
          hideAs="window-fullscreen"
          xqRole="window-fullscreen-btn"
          icon={isWindowFullscreen ? "exit-window" : "enter-window"}
          tip={text(
            isWindowFullscreen
              ? ControlsText.EXIT_WINDOW_FULLSCREEN
              : ControlsText.WINDOW_FULLSCREEN,
          )}
          onClick={controls.toggleWindowFullscreen}
        />
      )}
      {controls.showFullScreen && !IS_MOBILE && (
        <PanelButton
          isSpaced
          resetOnClick
          disabled={disabled}
          hideAs="fullscreen"
          xqRole="fullscreen-btn"
          icon={isFullscreen ? "exit-fullscreen" : "enter-fullscreen"}
          tip={text(isFullscreen ? ControlsText.EXIT_FULLSCREEN : ControlsText.FULLSCREEN)}
          onClick={controls.toggleFullscreen}
        />
      )}
    </>
  );
}
