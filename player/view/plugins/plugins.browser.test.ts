/*
 * Runs one player with all the listed plugins through two films and then destroys it during
 * playback. The others are registered on WebPlayer around each test, while AlphaVideoPlugin goes
 * through showPlayer. Anything logged with console.error between creation and removal makes the
 * test fail.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { mediaAddress } from "#testing/browser";
import { showPlayer } from "../testing/show-player.ts";
import { WebPlayer } from "../web-player.ts";
import {
  AlphaVideoPlugin,
  ControlsPlugin,
  HotkeyPlugin,
  I18nPlugin,
  LoggerPlugin,
  MultiLinePlugin,
  PlayInfoPlugin,
  PrefetchPlugin,
  PreviewPlugin,
  RotatePlugin,
  WatermarkPlugin,
} from "./index.ts";

const others = [
  ControlsPlugin,
  I18nPlugin,
  HotkeyPlugin,
  LoggerPlugin,
  MultiLinePlugin,
  PlayInfoPlugin,
  PrefetchPlugin,
  PreviewPlugin,
  RotatePlugin,
  WatermarkPlugin,
];

beforeEach(() => {
  for (const plugin of others) WebPlayer.register(plugin);
});
afterEach(() => {
  for (const plugin of others) WebPlayer.deregister(plugin);
});

test("all plugins get on with one another, also when the player goes while it plays", async () => {
  // Set up before the player exists, so that errors during installation count too.
  const fail = vi.spyOn(console, "error");
  const mark = document.createElement("b");
  mark.setAttribute("vesk-player-watermark", "");
  const { player, container } = showPlayer(
    AlphaVideoPlugin,
    { muted: true, showInfoPanel: true },
    (container) => container.append(mark),
  );
  // The second film replaces the first while that one is still playing, so the plugins also go
  // through a change of source.
  for (const name of ["film.mp4", "see-through.flv"]) {
    player.src = mediaAddress(name);
    await player.play();
    await expect.poll(() => player.currentTime).toBeGreaterThan(0.2);
  }
  // The watermark lies on the see-through picture, not below.
  const picture = player.videoLayer?.querySelector("canvas") ?? expect.unreachable();
  expect(picture.checkVisibility()).toBe(true);
  // The mark follows the canvas in document order, which puts it on top where nothing else decides
  // the stacking.
  expect(picture.compareDocumentPosition(mark)).toBe(Node.DOCUMENT_POSITION_FOLLOWING);

  player.destroy();
  // What keeps the size of the container.
  await expect.poll(() => container.childElementCount).toBe(1);
  // Read after the container has emptied, so errors from the removal are included.
  expect(fail.mock.calls).toEqual([]);
  fail.mockRestore();
});
