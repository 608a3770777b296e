/*
 * Turns the key events of the whole document into commands for one player. `KeyPresses` tells taps
 * from holds, the listeners emit the result as one of the plugin's own events, and `act` answers
 * these by changing playback, position, volume or rate. A tap acts when the key comes up; a hold
 * acts on its repeats and once more at its end. The listeners sit on the page and not on the
 * player, so uninstalling has to take them off.
 */
import { LiveShiftType } from "#player/base";
import { HotkeyPluginBase } from "../../plugin/known-plugins.ts";
import type { WebPlayer } from "../../web-player.ts";
import { KeyPresses } from "./key-presses.ts";

const TAG = "hotkey-plugin";
const FAST_RATE = 3;
const VOLUME_STEP = 0.05;
const FORWARD_STEP = 10;

export const HotkeyEvent = {
  /** Tapped: told when the key comes up. */
  SINGLE_DOWN: "SINGLE_DOWN",
  KEEP_DOWN: "KEEP_DOWN",
  KEEP_DOWN_END: "KEEP_DOWN_END",
} as const;

export type HotkeyEvent = (typeof HotkeyEvent)[keyof typeof HotkeyEvent];

export interface HotkeyOptions {
  /** Seconds by which a tap on an arrow moves. */
  seekStep?: number;
}

/** The keyboard of the whole page drives the player while it is in sight and nobody types. */
export class HotkeyPlugin extends HotkeyPluginBase<Record<HotkeyEvent, { key: string }>> {
  private player: WebPlayer | undefined;
  /**
   * Undefined unless the page gives a number; forward and backward taps then have different steps.
   */
  private seekStep: number | undefined;
  private isDisabled = false;
  private readonly presses = new KeyPresses();
  /** Holding the right arrow has raised the rate. */
  private playsFast = false;

  /** Settled when the plugin is installed. */
  get disable(): boolean {
    return this.isDisabled;
  }

  override afterInstall(player: WebPlayer, options: HotkeyOptions = {}): void {
    this.player = player;
    if (typeof options.seekStep === "number") this.seekStep = options.seekStep;
    this.isDisabled = player.disableHotkey === true;
    player.logger.i(TAG, "hotkey disable: ", this.isDisabled);
    document.addEventListener("keydown", this.onKeyDown);
    document.addEventListener("keyup", this.onKeyUp);
    window.addEventListener("blur", this.onBlur);
    // The actions hang on the plugin's own events, so `removeAllListeners` ends them too.
    for (const event of Object.values(HotkeyEvent))
      this.on(event, ({ key }) => this.act(player, key, event));
  }

  override beforeUninstall(): void {
    this.player = undefined;
    document.removeEventListener("keydown", this.onKeyDown);
    document.removeEventListener("keyup", this.onKeyUp);
    window.removeEventListener("blur", this.onBlur);
    this.removeAllListeners();
  }

  /**
   * An arrow function in a field keeps `this` and is the very function that `removeEventListener`
   * needs to find again.
   */
  private readonly onKeyDown = (event: KeyboardEvent) => {
    const { key } = event;
    // Checked before the key is noted: one that goes down in a text field is then unknown to
    // `release` and can't become a tap.
    if (!this.isMeant(event)) return;
    if (this.presses.press(key, Date.now())) this.emit(HotkeyEvent.KEEP_DOWN, { key });
  };

  private readonly onKeyUp = (event: KeyboardEvent) => {
    const { key } = event;
    // Asked before any check, so that a key coming up in a text field is struck off as well;
    // otherwise the next key would pass for a repeat.
    const press = this.presses.release(key);
    // Whatever happened while the arrow was held, letting it go ends what it began.
    const endsFastPlay = key === "ArrowRight" && this.playsFast;
    if (!endsFastPlay && !(press && this.isMeant(event))) return;
    // Another key's release in between makes a held arrow come back as "tapped". Taken for a tap,
    // it would seek and leave the rate at 3.
    const isTap = press === "tapped" && !endsFastPlay;
    this.emit(isTap ? HotkeyEvent.SINGLE_DOWN : HotkeyEvent.KEEP_DOWN_END, { key });
  };

  /** A key that comes up over another window isn't heard of. */
  private readonly onBlur = () => {
    this.presses.forget();
    if (this.player && this.playsFast) this.playFast(this.player, false);
  };

  private isMeant({ isComposing, target }: KeyboardEvent): boolean {
    if (this.isDisabled || isComposing || isTextField(target)) return false;
    const container = this.player?.mainContainer;
    // Without a container the player counts as in sight.
    return !container || isInWindow(container);
  }

  private act(player: WebPlayer, key: string, event: HotkeyEvent): void {
    const isTap = event === HotkeyEvent.SINGLE_DOWN;
    // The page's step holds for taps alone; a held left arrow goes back by the film's own step.
    const seekStep = isTap ? this.seekStep : undefined;
    switch (key) {
      case " ":
        if (player.paused) player.play();
        else player.pause();
        break;
      case "ArrowRight":
        if (isTap) seek(player, seekStep ?? FORWARD_STEP);
        else this.playFast(player, event === HotkeyEvent.KEEP_DOWN);
        break;
      case "ArrowLeft":
        // With no step given, a film of 1800 s goes back by 1800 / 200 = 9 s, and one of 600 s by
        // the least step, 5 s.
        seek(player, -(seekStep ?? backwardStep(player.duration)));
        break;
      case "ArrowUp":
        changeVolume(player, VOLUME_STEP);
        break;
      case "ArrowDown":
        changeVolume(player, -VOLUME_STEP);
        break;
    }
  }

  private playFast(player: WebPlayer, isFast: boolean): void {
    // Plain live streams aren't sped up, but a rate that was raised earlier can still be put back.
    if (isPlainLive(player) && !this.playsFast) return;
    this.playsFast = isFast;
    player.playbackRate = isFast ? FAST_RATE : 1;
  }
}

const isTextField = (target: EventTarget | null) =>
  target instanceof HTMLElement &&
  (target.isContentEditable || ["INPUT", "TEXTAREA", "SELECT"].includes(target.tagName));

function isInWindow(element: HTMLElement): boolean {
  const { top, left, right, bottom } = element.getBoundingClientRect();
  // A part in sight is enough; the box must lie wholly beyond one side to count as out.
  return top <= innerHeight && left <= innerWidth && right >= 0 && bottom >= 0;
}

/** A live stream that can't be sought. */
const isPlainLive = ({ duration, liveShiftType }: WebPlayer) =>
  !Number.isFinite(duration) && liveShiftType === LiveShiftType.NONE;

/** Long films go back in longer steps, of 5 to 10 s. */
const backwardStep = (duration: number) => Math.min(10, Math.max(5, duration / 200));

function seek(player: WebPlayer, seconds: number): void {
  if (!isPlainLive(player)) player.currentTime += seconds;
}

function changeVolume(player: WebPlayer, change: number): void {
  if (player.muted) player.muted = false;
  // Media elements throw on a volume outside 0 to 1, so 0.98 becomes 1 and not 1.03.
  player.volume = Math.min(1, Math.max(0, player.volume + change));
}
