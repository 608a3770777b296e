/*
 * Turns switches of quality and sound track, and changes of volume, into a text that clears
 * itself. Player events bring the switches; the volume is found by comparing the controls' state
 * with the last one seen. Each new text replaces the one before and starts the time again.
 */
import { Store } from "../../base/store.ts";
import { listen } from "../../plugin/listen.ts";
import { ControlsText } from "../base/texts.ts";
import type { ControlsContext, LevelEntry } from "./controls-context.ts";
import type { PanelContext } from "./panel-context.ts";
import type { ProgressContext } from "./progress-context.ts";

const SHOWN_FOR = 3000;

/** A short text over the play bar, on what has just changed. */
export class Notices extends Store<{ text: string }> {
  private timer: ReturnType<typeof setTimeout> | undefined;
  private readonly removals: (() => void)[];

  constructor(controls: ControlsContext, progress: ProgressContext, panel: PanelContext) {
    super({ text: "" });
    const { player, text } = controls.deps;
    let { volume } = controls.state;
    // Makes a handler for one wording. The levels are looked up when the event comes, as the list
    // is filled after this is built.
    const onLevel = (write: (label: string) => string) => () => {
      const { levels } = controls.state;
      const label = labelOf(levels, player.currentLevel);
      // With a single quality, or a level that is not in the list, there is no notice.
      if (levels.length > 1 && label) this.show(write(label));
    };
    const onAudioTrack = (key: ControlsText) => (change: { level: number }) => {
      const { audioLevels } = controls.state;
      if (audioLevels.length > 1) this.show(`${text(key)} ${labelOf(audioLevels, change.level)}`);
    };
    this.removals = [
      listen(player, {
        levelswitching: onLevel((label) => `${text(ControlsText.SWITCHING_TO_VIDEO)} ${label}`),
        levelswitchplaying: onLevel((label) => `${text(ControlsText.SWITCHED_TO_VIDEO)} ${label}`),
        levelswitchfailed: onLevel(
          (label) => `${text(ControlsText.SWITCH_TO_VIDEO)} ${label} ${text(ControlsText.FAIL)}`,
        ),
        audiotrackswitching: onAudioTrack(ControlsText.SWITCHING_TO_AUDIO),
        audiotrackswitched: onAudioTrack(ControlsText.SWITCHED_TO_AUDIO),
      }),
      controls.subscribe(() => {
        const { muted, volume: now } = controls.state;
        // Subscribers hear of any change of the controls. Muting counts here, because it takes the
        // volume in the state to 0.
        if (now === volume) return;
        volume = now;
        // NaN fails this too. The volume is stored before, so a change made earlier is not
        // announced later.
        if (!(progress.state.duration > 0)) return;
        // Keys change it while the bar is hidden, and the notice with it.
        panel.wake();
        // 0.29 * 100 is a little less than 29.
        const percent = Math.floor(volume * 100 + 1e-6);
        this.show(
          muted
            ? text(ControlsText.CURRENTLY_MUTED)
            : `${text(ControlsText.CURRENT_VOLUME)}:${percent}`,
        );
      }),
    ];
  }

  destroy(): void {
    // Otherwise a pending timer would still write to the store after its end.
    clearTimeout(this.timer);
    for (const remove of this.removals) remove();
  }

  private show(text: string): void {
    // Without this, the timer of an earlier notice would cut the new one short.
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.update({ text: "" }), SHOWN_FOR);
    this.update({ text });
  }
}

/**
 * An unknown `val` gives an empty text, which `onLevel` takes as nothing to say.
 */
export function labelOf(levels: LevelEntry[], val: number): string {
  return levels.find((level) => level.val === val)?.label ?? "";
}
