/*
 * Checks the info panel in a real browser, through its text and buttons as a user meets them. The
 * first test plays a film, copies the record and opens and closes the panel. The second switches
 * the local log on and off and looks at where the player's log lines go. The last one tries which
 * of the page's address and the player's options decides whether the panel shows at the start.
 */
import { afterEach, expect, test, vi } from "vitest";
import { VeskVideoLocalLog } from "#logging";
import { fillTelemetrySettings } from "#telemetry";
import { mediaAddress } from "#testing/browser";
import { storePlayerDeviceId } from "../../base/identity.ts";
import { showPlayer } from "../../testing/show-player.ts";
import { PlayInfoPlugin } from "./play-info-plugin.tsx";

// The log switch, the log levels and the device id outlive a player in local storage, and would
// leak into the next test.
afterEach(() => {
  localStorage.clear();
  vi.restoreAllMocks();
});

/**
 * Compares the whole text, so "[Copy]" isn't found while a tip stands in the same button.
 */
function find(panel: HTMLElement | undefined, text: string): HTMLElement {
  const button = [...(panel?.querySelectorAll("button") ?? [])].find(
    ({ textContent }) => textContent === text,
  );
  return button ?? expect.unreachable(`There is no button "${text}"`);
}

test("the panel tells how the film plays, and copies it", async () => {
  // Has to come before the player, as the panel reads the device id only once, when it first
  // renders.
  storePlayerDeviceId("web_named-by-page");
  const copied = vi.spyOn(navigator.clipboard, "writeText").mockResolvedValueOnce();
  const { player, plugin } = showPlayer(PlayInfoPlugin, {
    src: mediaAddress("film.flv"),
    muted: true,
    showInfoPanel: true,
  });
  await player.play();
  const text = () => plugin.dom?.textContent ?? "";
  await expect.poll(text).toMatch(/Res:mse flv .*640x360.*@25\.00/);
  await expect.poll(text).toContain("VideoBuffered:");
  expect(text()).toMatch(/DeviceId:web_named-by-page.*PlayerVersion:1.*kernel:vesk-player-kernel/);
  // VideoBuffered and AudioBuffered both have an "o" before "Buffered", so this matches only the
  // plain Buffered row, which must be absent.
  expect(text()).not.toMatch(/[^o]Buffered:/);
  const widthOf = (name: string) => plugin.dom?.querySelector(name)?.getBoundingClientRect().width;
  // The line has to fill more than 98 percent of its drawing. Without an svg the NaN makes the
  // comparison fail.
  await expect.poll(() => widthOf("path")).toBeGreaterThan(0.98 * (widthOf("svg") ?? Number.NaN));

  find(plugin.dom, "[Copy]").click();
  await expect.poll(text).toContain("已复制");
  const record = JSON.parse(copied.mock.lastCall?.[0] ?? "");
  expect(record).toMatchObject({ res: expect.stringContaining("640x360"), summary: {} });
  copied.mockRejectedValueOnce(new Error("denied"));
  // The first tip must be gone before the button can be found by its text again.
  await expect.poll(text).not.toContain("已复制");
  find(plugin.dom, "[Copy]").click();
  await expect.poll(text).toContain("复制失败");

  player.src = mediaAddress("film.mp4");
  await expect.poll(text).not.toContain("Res:");
  find(plugin.dom, "[X]").click();
  expect(plugin.isShow).toBe(false);
  // The panel's entry in the controls opens it again and shows itself as checked.
  const [entry] = plugin.controlsSoltBtns;
  entry?.onClick?.();
  expect(entry?.getChecked?.()).toBe(true);
  player.showInfoPanel = false;
  expect(plugin.dom?.checkVisibility()).toBe(false);
});

test("the log is kept while the user wants it, also in later pages", async () => {
  fillTelemetrySettings({ secretQueryNames: ["read"] });
  // Stands for a page's own logger, which has to get its place back once the local log is off.
  const logger = { e: vi.fn(), w: vi.fn(), i: vi.fn(), d: vi.fn(), v: vi.fn() };
  const first = showPlayer(PlayInfoPlugin, { logger, showInfoPanel: true });
  await expect.poll(() => first.plugin.dom?.textContent).toContain("[Log off]");
  expect(first.player.logger.getOutput()).toBe(logger);
  find(first.plugin.dom, "[Log off]").click();
  await expect.poll(() => first.plugin.dom?.textContent).toContain("[Download Log][Log on]");
  expect(first.player.logger.getOutput()).not.toBe(logger);
  expect(localStorage.getItem("vesk-kernel-log")).toContain('"value":"i"');
  // Goes through the replaced output, which masks the query value named as secret above:
  // "read=opens-it" is kept as "read=***".
  first.player.outputLogger?.i("test", { src: "https://films.test/a.mp4?read=opens-it" });
  // Another instance finds the line, so the log isn't tied to the one that wrote it.
  const kept = new VeskVideoLocalLog();
  await expect.poll(() => kept.exportLog()).toContain("a.mp4?read=***");
  kept.destroy();

  // Nobody clicks here: the second player finds the switch that the first one stored.
  const second = showPlayer(PlayInfoPlugin);
  await expect.poll(() => second.plugin.dom?.textContent).toContain("[Log on]");
  find(first.plugin.dom, "[Log on]").click();
  await expect.poll(() => first.plugin.dom?.textContent).toContain("[Log off]");
  expect(first.player.logger.getOutput()).toBe(logger);
});

// Each row holds a label, the player's options, the address to set and whether the panel shows. In
// the third, "look" is found inside "#outlook", so part of the hash is enough.
test.each([
  ["the page's address", {}, "", false],
  ["the page's address", {}, "?vesk-player-web-play-info", true],
  ["another key", { plugins: { PlayInfoPlugin: { keyInUrl: "look" } } }, "#outlook", true],
  ["the player, which comes first", { showInfoPanel: false }, "?vesk-player-web-play-info", false],
])("at the start %s decides whether the panel shows", (_, options, address, isShown) => {
  const { href } = location;
  // An empty address keeps the current one. replaceState changes it without loading the page, and
  // it is put back as soon as the player is made.
  history.replaceState(null, "", address || href);
  const { plugin } = showPlayer(PlayInfoPlugin, options);
  history.replaceState(null, "", href);
  expect(plugin.isShow).toBe(isShown);
});
