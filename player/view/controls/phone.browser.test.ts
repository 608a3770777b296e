/*
 * Runs the controls plugin in a browser under a phone's user agent and works it by taps. One
 * helper starts a muted, looping film and returns the look-ups that the tests share. The first
 * test follows the bar as it comes and goes while the film plays; the second goes through the
 * overflow menu and checks which entry is ticked.
 */
import { expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { mediaAddress } from "#testing/browser";
import { showPlayer } from "../testing/show-player.ts";
import { ControlsPlugin } from "./controls-plugin.tsx";

// Before the player is loaded, which reads it once.
vi.hoisted(() =>
  vi.spyOn(navigator, "userAgent", "get").mockReturnValue("Mozilla/5.0 (Linux; Android 14) Mobile"),
);

function showFilm() {
  const { player, container } = showPlayer(ControlsPlugin, {
    src: mediaAddress("hls-levels/index.m3u8"),
    preload: "auto",
    muted: true,
    loop: true,
    disableAdaptive: false,
    config: { nativeFirst: false },
  });
  const find = (selector: string) =>
    container.querySelector<HTMLElement>(selector) ?? expect.unreachable(selector);
  // The bar stays in the page when it hides, so its inline opacity is what tells.
  const isShown = () => find(".vesk-bottom-controls").style.opacity === "1";
  const tap = (role: string) => userEvent.click(find(`[data-xq-role="${role}"]`));
  return { player, find, isShown, tap };
}

test("a tap on the picture shows the bar of a film that plays, for a while, or hides it", async () => {
  const { player, isShown } = showFilm();
  const picture = player.videoInteractiveLayer ?? expect.unreachable();
  await player.play();
  await expect.poll(isShown).toBe(false);
  await userEvent.click(picture);
  await expect.poll(isShown).toBe(true);
  // No tap leads to this: the bar's own timer runs out.
  await expect.poll(isShown).toBe(false);
  await userEvent.click(picture);
  await expect.poll(isShown).toBe(true);
  await userEvent.click(picture);
  await expect.poll(isShown).toBe(false);
  expect(player.paused).toBe(false);
});

test("what has no room in the bar is chosen in a menu", async () => {
  const { player, find, tap } = showFilm();
  const ticked = () => find("[data-xq-role=overflow] [aria-pressed=true]").textContent;
  // `find` throws until the button is there, and the poll then tries again.
  await expect.poll(() => find("[data-xq-role=video-btn]")).toBeTruthy();
  await tap("overflow-btn");
  await tap("rate-btn");
  expect(ticked()).toBe("正常");
  await userEvent.click(find("[data-xq-role=overflow] button:nth-child(3)"));
  expect(player.playbackRate).toBe(1.5);
  await tap("overflow-btn");
  await tap("video-btn");
  expect(ticked()).toBe("自动");
});
