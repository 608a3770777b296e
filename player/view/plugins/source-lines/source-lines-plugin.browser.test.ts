/*
 * Runs the plugin in a real player, once through choices among three sources and once with
 * malformed lists. The plugin sets sources and reports refused lists in timers, so the tests wait
 * with nextTask() before they look at the results.
 */
import { expect, test, vi } from "vitest";
import { mediaAddress } from "#testing/browser";
import { showPlayer } from "../../testing/show-player.ts";
import type { SourceLineList } from "./source-line.ts";
import { MultiLinePlugin } from "./source-lines-plugin.ts";

const list = ["film.mp4", "film.ts", "film.flv"].map((name) => ({
  label: () => `Line ${name}`,
  src: mediaAddress(name),
}));
/**
 * Timers of equal delay run in the order they were set, so this one ends after those the plugin
 * has already started.
 */
const nextTask = () => new Promise((resolve) => setTimeout(resolve));

test("the page names the first line, the viewer the next ones", async () => {
  const { player, plugin } = showPlayer(MultiLinePlugin, {
    plugins: { MultiLinePlugin: { list, selected: 1 } },
  });
  // Still in time: the plugin would call play() in a timer, which can't run before the first
  // await.
  const play = vi.spyOn(player, "play");
  await nextTask();
  expect(player.src).toBe(list[1]?.src);
  expect(play).not.toHaveBeenCalled();

  const [menu, bar] = plugin.controlsSoltBtns;
  expect([menu?.slotPos, bar?.slotPos]).toEqual(["contextMenu", "playBarRight"]);
  expect(menu?.selected).toBe(1);
  expect(menu?.list?.map(({ getText }) => getText?.())).toContain("Line film.flv");
  menu?.list?.[2]?.onClick?.();
  menu?.list?.[0]?.onClick?.();
  expect(plugin.controlsSoltBtns[0]?.selected).toBe(0);
  await nextTask();
  expect(player.src).toBe(list[0]?.src);
  // A line chosen by the viewer plays even though autoplay wasn't asked for.
  await expect.poll(() => player.currentTime).toBeGreaterThan(0);

  // A new list begins where the page said, not where the viewer was.
  player.autoplay = true;
  play.mockClear();
  // This list names no start, so the 1 from the first list still holds, not the viewer's 0.
  // Reversing three entries leaves the middle one in its place.
  plugin.setSrcList({ list: list.toReversed() });
  await nextTask();
  expect(player.src).toBe(list[1]?.src);
  expect(play).toHaveBeenCalled();
  // Without a list the source is emptied at once, so there is no task to wait for.
  plugin.setSrcList();
  expect(player.src).toBe("");
});

test.each<[string, object]>([
  ["a line without a source", { list: [{ label: "A" }] }],
  ["a start that is text", { list, selected: "1" }],
  ["no list", { selected: 2 }],
  ["something else", { list: "film.mp4" }],
  ["an empty entry", { list: [null, ...list] }],
])("a list with %s is refused, and the control bar stands", async (_, lines: SourceLineList) => {
  const { player, plugin } = showPlayer(MultiLinePlugin, { plugins: { MultiLinePlugin: lines } });
  const hear = vi.fn();
  // Early enough, although the list was refused while the player was being made: the error is sent
  // in a later task.
  player.on("error", hear);
  await nextTask();
  expect(hear).toHaveBeenCalledWith({ code: -1001, message: "src list error" });
  expect(player.src).toBe("");
  // One button for each of the two places, even when the list is a plain text: the getter then
  // treats it as empty.
  expect(plugin.controlsSoltBtns).toHaveLength(2);
  expect(hear).toHaveBeenCalledOnce();
});
