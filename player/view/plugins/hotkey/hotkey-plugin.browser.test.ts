/*
 * Sends made-up key events through the page to a player with the hotkey plugin and reads the
 * outcome from its position, volume and rate. `press` without `release` leaves a key down, and a
 * second `press` stands for the keyboard's repeat. `showFilm` returns once the length of 10 s is
 * known.
 */
import { expect, test, vi } from "vitest";
import { mediaAddress } from "#testing/browser";
import { showPlayer } from "../../testing/show-player.ts";
import { HotkeyPlugin } from "./hotkey-plugin.ts";

const press = (key: string, target: EventTarget = document.body) =>
  target.dispatchEvent(new KeyboardEvent("keydown", { key, bubbles: true }));
const release = (key: string, target: EventTarget = document.body) =>
  target.dispatchEvent(new KeyboardEvent("keyup", { key, bubbles: true }));
function tap(key: string, target?: EventTarget) {
  press(key, target);
  release(key, target);
}

async function showFilm(options = {}) {
  const shown = showPlayer(HotkeyPlugin, {
    src: mediaAddress("film.mp4"),
    preload: "auto",
    muted: true,
    volume: 0.5,
    ...options,
  });
  await expect.poll(() => shown.player.duration).toBeCloseTo(10, 0);
  return shown;
}

test("keys play, seek and set the volume, but not while somebody types", async () => {
  const { player, container } = await showFilm({ plugins: { HotkeyPlugin: { seekStep: 3 } } });
  tap("ArrowRight");
  expect(player.currentTime).toBe(3);
  tap("ArrowLeft");
  expect(player.currentTime).toBe(0);
  // The film starts muted at 0.5; one tap both unmutes it and adds 0.05.
  tap("ArrowUp");
  expect(player.muted).toBe(false);
  expect(player.volume).toBeCloseTo(0.55);
  player.volume = 0;
  tap("ArrowDown");
  expect(player.volume).toBe(0);
  tap(" ");
  await expect.poll(() => player.paused).toBe(false);
  tap(" ");
  expect(player.paused).toBe(true);

  const input = container.appendChild(document.createElement("input"));
  tap("ArrowUp", input);
  container.style.position = "fixed";
  // Out of sight, the player no longer takes the page's keys.
  container.style.left = "100000px";
  tap("ArrowUp");
  expect(player.volume).toBe(0);
});

test("a key that went down or comes up elsewhere is no press, and disturbs no other", async () => {
  const { player, container } = await showFilm();
  const input = container.appendChild(document.createElement("input"));
  press("ArrowRight", input);
  release("ArrowRight");
  expect(player.currentTime).toBe(0);
  press("Tab");
  // The release must still end the press. Otherwise the space would count as a repeat, act on its
  // way down and again on its way up, and leave the film paused.
  release("Tab", input);
  tap(" ");
  expect(player.paused).toBe(false);
});

test("holding the right arrow plays fast until it is let go, or another window comes", async () => {
  const { player } = await showFilm();
  press("ArrowRight");
  expect(player.playbackRate).toBe(1);
  press("ArrowRight");
  expect(player.playbackRate).toBe(3);
  // Letting go of another key resets the hold, so the arrow then comes up as merely tapped; it
  // must still end the fast play and not seek.
  tap("x");
  release("ArrowRight");
  expect(player.playbackRate).toBe(1);

  press("ArrowRight");
  press("ArrowRight");
  window.dispatchEvent(new Event("blur"));
  expect(player.playbackRate).toBe(1);
  expect(player.currentTime).toBe(0);
});

test("a held key acts ten times a second at most, and once more when it comes up", async () => {
  const { player } = await showFilm();
  const now = vi.spyOn(Date, "now").mockReturnValue(1000);
  player.volume = 0;
  // The first press does nothing, 1020 acts, 1050 and 1101 come within 100 ms of it, and 1150 acts
  // again. With the release that makes three steps of 0.05.
  for (const time of [1000, 1020, 1050, 1101, 1150]) {
    now.mockReturnValue(time);
    press("ArrowUp");
  }
  release("ArrowUp");
  now.mockRestore();
  expect(player.volume).toBeCloseTo(0.15);
});

test("a player that was made without hotkeys stays so", async () => {
  const { player, plugin } = await showFilm({ disableHotkey: true });
  // The setting was read at installation, so a later change has no effect.
  player.disableHotkey = false;
  tap("ArrowUp");
  expect(player.volume).toBe(0.5);
  expect(plugin.disable).toBe(true);
});
