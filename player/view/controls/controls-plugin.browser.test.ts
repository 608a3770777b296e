/*
 * Runs the whole player with its control bar in a real browser and works it as a user would, by
 * mouse and keyboard. Before each test the plugins are registered, `show` then builds a player in
 * a container of its own, and both are cleared away afterwards. Two small plugins stand for those
 * of others: one fills places in menu and bar, the other throws. Much of what is checked comes
 * only after loading or drawing, so such expectations are polled.
 */
import { afterEach, beforeAll, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { liveFolder, mediaAddress, mediaRequests } from "#testing/browser";
import type { WebPlayerOptions } from "../base/options.ts";
import { CallbackList } from "../plugin/callback-list.ts";
import { findText } from "../plugin/find-text.ts";
import { PlayerPlugin } from "../plugin/player-plugin.ts";
import type { SlotButton } from "../plugin/slot-button.ts";
import { I18nPlugin } from "../plugins/texts/i18n-plugin.ts";
import { WebPlayer } from "../web-player.ts";
import type { ControlsPluginOptions } from "./base/deps.ts";
import { CONTROLS_LANG_DICT } from "./base/texts.ts";
import { ControlsPlugin } from "./controls-plugin.tsx";

/** Turns the picture, for one, and has a second plugin beside it that fails. */
class MirrorPlugin extends PlayerPlugin {
  static readonly label = "MirrorPlugin";
  static readonly version = "1";
  private isOn = false;
  /**
   * Fires with the new state after each toggle and is handed to the menu entry as its `callback`.
   */
  private readonly changed = new CallbackList<boolean>();

  private player: WebPlayer | undefined;

  getLabel = () => MirrorPlugin.label;

  override beforeInstall(player: WebPlayer) {
    this.player = player;
  }

  /**
   * Menu entry and bar button share `toggle`, so a click on one changes what the other reports.
   * The list is empty and so gets no button.
   */
  override get controlsSoltBtns(): SlotButton[] {
    const toggle = () => {
      this.isOn = !this.isOn;
      this.changed.call(this.isOn);
    };
    // Looked up under the label of the controls, whose dictionaries have this key. In English it
    // gives "Mirror image".
    const getText = () => findText(this.player, "ControlsPlugin", "mirrorImage") || "镜像画面";
    const entry = { getText, getChecked: () => this.isOn, onClick: toggle };
    return [
      { type: "btn", slotPos: "contextMenu", callback: this.changed, ...entry },
      { type: "btn", slotPos: "playBarLeft", role: "mirror", svgRaw: "<svg/>", onClick: toggle },
      { type: "list", slotPos: "playBarRight", list: [] },
    ];
  }
}

class BrokenPlugin extends PlayerPlugin {
  static readonly label = "BrokenPlugin";
  static readonly version = "1";
  getLabel = () => BrokenPlugin.label;
  override get controlsSoltBtns(): SlotButton[] {
    // Thrown when the buttons are read, not when the plugin is installed.
    throw new Error("No buttons today");
  }
}

const plugins = [ControlsPlugin, I18nPlugin, MirrorPlugin, BrokenPlugin];

// Larger than the player of 900 by 500, so that the pointer has somewhere to go outside it.
beforeAll(() => page.viewport(1000, 600));
beforeEach(() => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  for (const plugin of plugins) WebPlayer.register(plugin);
});
afterEach(() => {
  // Registration belongs to the class `WebPlayer` and would last into the next test. One test has
  // taken `I18nPlugin` out itself by then.
  for (const plugin of plugins) WebPlayer.deregister(plugin);
});

/**
 * The options given may replace `src` and `preload`, but not `plugins`, which comes after them.
 */
async function show(options: WebPlayerOptions = {}, controls: ControlsPluginOptions = {}) {
  const container = document.body.appendChild(document.createElement("div"));
  container.style.cssText = "width: 900px; height: 500px";
  const player = new WebPlayer(container, {
    src: mediaAddress("film.mp4"),
    preload: "auto",
    ...options,
    plugins: {
      ControlsPlugin: controls,
      I18nPlugin: { lang: "en-US", langDict: CONTROLS_LANG_DICT },
    },
  });
  // Runs after a failed test too. The player goes first, while its container is still in the page.
  onTestFinished(() => {
    player.destroy();
    container.remove();
  });
  const query = (selector: string) => container.querySelector<HTMLElement>(selector);
  // Looks the element up at the time of the call and fails with the role's name if it is missing.
  // The locator stays with that element, so call again after a redraw.
  const find = (role: string) =>
    page.elementLocator(query(`[data-xq-role="${role}"]`) ?? expect.unreachable(role));
  const bar = () => query(".vesk-bottom-controls");
  // The bar isn't there as soon as the constructor returns.
  await expect.poll(() => query("[data-xq-role=play-btn]")).not.toBeNull();
  return { player, container, query, find, bar };
}

/**
 * Exact, as "Play" would otherwise also match "Playback speed Speed".
 */
const button = (name: string) => page.getByRole("button", { name, exact: true });

test("a film is played, sought and made quieter by the bar, which goes by itself", async () => {
  // At its end the film would stand still, and the bar stay.
  const { player, find, query, bar } = await show({ loop: true });
  await expect.poll(() => player.duration).toBeCloseTo(10, 0);
  await userEvent.click(button("Play"));
  await expect.poll(() => player.paused).toBe(false);
  // What changes with a click can't keep the pointer, which would then never be seen to leave.
  expect(query("svg:hover")).toBeNull();
  // The space bar is still the page's.
  expect(document.activeElement).toBe(document.body);
  // A click lands in the middle: half of 10 seconds is 5, and the film plays on from there.
  await userEvent.click(find("timeline"));
  await expect.poll(() => player.currentTime).toBeGreaterThan(4.9);
  // That is for the menu.
  await userEvent.click(find("timeline"), { button: "right", position: { x: 10, y: 5 } });
  // Had the right click sought, the time would be near 0, as it was at the left end.
  expect(player.currentTime).toBeGreaterThan(4.9);

  await userEvent.hover(find("mute-btn"));
  await userEvent.click(find("volume-track"));
  // The middle of the track again, give or take 0.05.
  expect(player.volume).toBeCloseTo(0.5, 1);
  await expect.element(page.getByRole("status")).toHaveTextContent("Current volume:50");
  await userEvent.hover(find("play-rate"));
  await userEvent.click(button("1.5"));
  expect(player.playbackRate).toBe(1.5);
  expect(query(".vesk-bottom-popup-layer")).toBeNull();

  await userEvent.hover(find("timeline"));
  expect(bar()?.style.opacity).toBe("1");
  // Outside the player, which ends at 900 by 500 pixels plus the page's margin.
  await userEvent.hover(document.body, { position: { x: 950, y: 550 } });
  await expect.poll(() => bar()?.style.opacity).toBe("0");
  // Set by script with the pointer still outside, so it is the change of volume that brings the
  // bar back.
  player.volume = 0.2;
  await expect.poll(() => bar()?.style.opacity).toBe("1");
  player.pause();
  await expect.poll(() => bar()?.style.opacity).toBe("1");
});

test("plugins stand in menu and bar; one that fails is missed by nobody", async () => {
  const { player, container, find } = await show();
  // What is found by its place among texts must be clicked while they stay.
  await expect.poll(() => container.textContent).toContain("0:10");
  await userEvent.click(find("mirror"));
  const picture = player.videoInteractiveLayer ?? expect.unreachable();
  // The width is known once the film's metadata has loaded.
  await expect.poll(() => player.videoWidth).toBe(640);
  const choose = async (name: string) => {
    await userEvent.click(picture, { button: "right" });
    // Not exact, so "Mirror" finds "Mirror image".
    const entry = page.getByRole("menuitemcheckbox", { name });
    // Read before the click, which closes the menu: `choose` returns the state it found, not the
    // one it leaves.
    const isChecked = entry.element().getAttribute("aria-checked");
    await userEvent.click(entry);
    return isChecked;
  };
  // The button in the bar has turned it on. This choice turns it off, which the next one finds.
  expect(await choose("Mirror")).toBe("true");
  expect(await choose("Mirror")).toBe("false");
  expect(await choose("Loop")).toBe("false");
  expect(player.loop).toBe(true);
  expect(await choose("Loop")).toBe("true");
  expect(container.querySelector(".vesk-context-menu")).toBeNull();
  // Neither the right clicks on the picture nor the choices started the film.
  expect(player.paused).toBe(true);
});

test("by keyboard a speed is chosen above its button, and the film is sought", async () => {
  const { player, query } = await show();
  await expect.poll(() => player.duration).toBeCloseTo(10, 0);
  // Hears the keys that bubble up to the document, as a page's own shortcuts would.
  const onPageKey = vi.fn();
  document.addEventListener("keydown", onPageKey);
  onTestFinished(() => document.removeEventListener("keydown", onPageKey));
  const list = () => query(".vesk-panel-playback-list");
  const focused = () => document.activeElement?.textContent;

  button("Playback speed Speed").element().focus();
  await userEvent.keyboard("{ArrowUp}");
  expect(focused()).toBe("0.5");
  await userEvent.keyboard("{ArrowDown}{ArrowDown}");
  expect(focused()).toBe("1.5");
  await userEvent.keyboard("{Escape}");
  // Escape closes the list without choosing: the focus is back on the button, which still says
  // "Speed".
  expect([focused(), list()]).toEqual(["Speed", null]);
  expect(onPageKey).not.toHaveBeenCalled();
  await userEvent.keyboard("{Enter}{ArrowUp}{Enter}");
  expect(player.playbackRate).toBe(0.5);
  // With the list gone this is the button itself, which now shows the chosen speed.
  await expect.poll(focused).toBe("0.5");
  expect(list()).toBeNull();

  const timeline = page.getByRole("slider", { name: "Playback position" });
  timeline.element().focus();
  await userEvent.keyboard("{ArrowRight}");
  // One press moved the film from 0 to 5 seconds.
  await expect.element(timeline).toHaveAttribute("aria-valuetext", "0:05 / 0:10");
});

test("in a small player menus fit or scroll, and texts stay legible", async () => {
  const { player, container, find, query } = await show();
  // The last button to come: none moves away from under the pointer any more.
  await expect.element(button("Picture in picture")).toBeVisible();
  container.style.cssText = "width: 420px; height: 120px";
  // Waits until the bar has drawn itself for the new size.
  await expect.poll(() => query("[style*='12px']")).not.toBeNull();
  const isInside = (selector: string) => {
    const element = query(selector) ?? expect.unreachable(selector);
    const { left, top, right, bottom } = element.getBoundingClientRect();
    const outer = container.getBoundingClientRect();
    // One answer for each edge, so that a failure shows which one is crossed.
    return [left >= outer.left, top >= outer.top, right <= outer.right, bottom <= outer.bottom];
  };
  const fits = [true, true, true, true];
  const sizeOf = (text: Element) => Number.parseFloat(getComputedStyle(text).fontSize);

  await userEvent.hover(find("play-rate"));
  await expect.poll(() => isInside(".vesk-panel-playback-list")).toEqual(fits);
  await userEvent.click(button("0.5"));
  expect(player.playbackRate).toBe(0.5);
  await userEvent.hover(find("mute-btn"));
  await expect.poll(() => isInside("[data-xq-role=volume-panel]")).toEqual(fits);
  // Equal to 12, not just at least: the smallest text has shrunk to the limit and no further.
  expect(Math.min(...[...container.querySelectorAll("span")].map(sizeOf))).toBe(12);

  const picture = player.videoInteractiveLayer ?? expect.unreachable();
  // Only 20 pixels from the right edge, where a menu that opened rightwards from the pointer would
  // stick out.
  await userEvent.click(picture, { button: "right", position: { x: 400, y: 20 } });
  await expect.poll(() => isInside(".vesk-context-menu")).toEqual(fits);
  await userEvent.click(page.getByRole("menuitemcheckbox", { name: "Mirror" }));
});

test("another source has its own qualities, and nothing left open of the last", async () => {
  const { player, query, find } = await show({ disableAdaptive: false });
  const { video } = player;
  await userEvent.hover(find("play-rate"));
  expect(query(".vesk-bottom-popup-layer")).not.toBeNull();
  player.src = mediaAddress("hls-levels/index.m3u8");
  // The player keeps its video element when the source changes.
  expect(video?.isConnected).toBe(true);
  await expect.poll(() => query(".vesk-bottom-popup-layer")).toBeNull();
  await expect.element(button("Video tracks Auto")).toBeVisible();
  expect(video?.isConnected).toBe(true);

  // The last button to come: none moves away from under the pointer any more.
  await expect.element(button("Picture in picture")).toBeVisible();
  // What is chosen already is no failure.
  const onFailure = vi.fn();
  player.on("levelswitchfailed", onFailure);
  // Each pair is the quality shown on the button and the one to choose. The first and last choose
  // what is already set, the middle one really switches.
  for (const [chosen, next] of [
    ["Auto", "Auto"],
    ["Auto", "180P"],
    ["180P", "180P"],
  ]) {
    await userEvent.hover(button(`Video tracks ${chosen}`));
    await userEvent.click(button(`${next}`));
  }
  await expect.element(button("Video tracks 180P")).toBeVisible();
  expect(onFailure).not.toHaveBeenCalled();

  const shownTime = () => query(".vesk-current-time-display")?.textContent;
  await player.play();
  // The clock has to leave 0:00 first, or its return below would prove nothing.
  await expect.poll(shownTime).toBe("0:01");
  player.preload = "none";
  player.src = mediaAddress("film.mp4");
  await expect.element(button("Play")).toBeVisible();
  await expect.poll(shownTime).toBe("0:00");
  // With no data for a minute the film can't start, so the button must change by the click alone.
  player.src = mediaAddress("film.mp4", { delay: 60_000 });
  await userEvent.click(button("Play"));
  await expect.element(button("Pause")).toBeVisible();
});

test("a source that the configuration brings is played and paused by the bar too", async () => {
  const { player } = await show({ src: "", preload: "none" });
  // The second round replaces a source that has already played. The query makes the two addresses
  // differ.
  for (const name of ["first", "second"]) {
    player.config = { src: mediaAddress(`film.mp4?${name}`) };
    await userEvent.click(button("Play"));
    await expect.poll(() => player.currentTime).toBeGreaterThan(0);
    await userEvent.click(button("Pause"));
    expect(player.paused).toBe(true);
  }
});

test("a film that is paused while it loads waits for nothing once it is there", async () => {
  // The delay leaves time for the spinner to appear before the film does.
  const { player, query } = await show({ src: mediaAddress("film.mp4", { delay: 300 }) });
  const spinner = () => query(".vesk-loading");
  player.play();
  await expect.poll(spinner).not.toBeNull();
  player.pause();
  await expect.poll(spinner).toBeNull();
});

test("another live stream begins at its edge, wherever the last one was", async () => {
  const live = () => mediaAddress(`${liveFolder("hls-short")}/index.m3u8`);
  // Muted, as browsers may refuse to play sound before the user has done something.
  const { player, query } = await show({ src: live(), liveShiftType: "vesk", muted: true });
  const place = () => query("[data-xq-role=live-shift-btn]")?.textContent;
  await player.play();
  player.pause();
  // While it is paused the stream runs on, so the player falls behind the edge.
  await expect.poll(place).toBe("Return to Live");
  player.src = live();
  await expect.poll(place).toBe("Live");
});

test("a narrow bar drops its buttons in order, and takes them back", async () => {
  const { container, find } = await show();
  // Goes by width, as a dropped button stays in the document: `find` would fail if it were gone.
  const isShown = (role: string) => find(role).element().getBoundingClientRect().width > 0;
  const roles = ["play-btn", "play-rate", "mute-btn", "fullscreen-btn"];
  const shown = () => roles.filter(isShown);
  await expect.poll(shown).toEqual(roles);
  container.style.width = "200px";
  await expect.poll(shown).toEqual(["play-btn", "mute-btn", "fullscreen-btn"]);
  // Turned, it is as wide as before.
  container.style.transform = "rotate(90deg)";
  // After the turn `getBoundingClientRect` has width and height swapped, and a bar measured by it
  // would take the height of 500 for its width.
  container.style.width = "900px";
  await expect.poll(shown).toEqual(roles);
});

test("a source that fails is loaded again once its server is back", async () => {
  // As often as a player asks before it gives up.
  const down = mediaAddress("film.mp4?down", { status: 503 });
  const { player } = await show({ src: down });
  await expect.element(page.getByRole("alert")).toBeVisible();
  // Counts the requests made before the error showed. The next address fails just as often and
  // then answers, so the retry is what succeeds.
  const times = (await mediaRequests("down")).length;
  player.src = mediaAddress("film.mp4?down-for-a-while", { status: 503, times });
  // The first alert must go before the next line, which would otherwise be met by the old one.
  await expect.element(page.getByRole("alert")).not.toBeInTheDocument();
  await expect.element(page.getByRole("alert")).toHaveTextContent("503");
  expect(button("Play").query()?.hasAttribute("disabled")).toBe(true);
  await userEvent.click(button("Click Retry"));
  await expect.element(page.getByRole("alert")).not.toBeInTheDocument();
  // Above 2 means there is data to play on with, not just the current frame.
  await expect.poll(() => player.readyState).toBeGreaterThan(2);
  await userEvent.click(button("Play"));
  await expect.poll(() => player.currentTime).toBeGreaterThan(0);
});

test("after a fullscreen the page has its layout back", async () => {
  const { player, container } = await show();
  container.style.display = "none";
  // The event is emitted by hand, without a real fullscreen. "none" at the end is the container's
  // own style from above, put back.
  for (const [isFull, display] of [[true, "flex"] as const, [false, "none"] as const]) {
    player.emit("fullscreenchange", { type: "system", isFull });
    await expect.poll(() => container.style.display).toBe(display);
  }
});

test("controls that are off draw nothing, and texts are Chinese without a dictionary", async () => {
  const { player, query } = await show();
  player.controls = false;
  await expect.poll(() => query(".vesk-bottom-controls")).toBeNull();
  // Players made from here on lack the dictionaries, though `show` still passes options for them.
  WebPlayer.deregister(I18nPlugin);
  const other = await show();
  // The button holds just a picture, so its name below comes from elsewhere than its text. The
  // first player draws no bar, so that name is found once.
  expect(other.find("play-btn").element().textContent).toBe("");
  await expect.element(button("播放")).toBeVisible();
});
