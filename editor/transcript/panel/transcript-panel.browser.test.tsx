import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { registerShortcutHandler } from "#app";
import { store } from "#app/store";
import { updateTranscriptBroll } from "../../edits/broll-marks.ts";
import { undo } from "../../state/history.ts";
import { draftAtom } from "../../state/model.ts";
import { currentTimeAtom } from "../../state/playback.ts";
import { sampleMaterial } from "../../testing/sample-project.ts";
import { PENDING_ASSET_ID } from "../model/broll-indicator.ts";
import { captions, filmLength, openPanel, press, textOf } from "../testing/open-panel.tsx";

test("words selected by mouse are cut from the film and put back", async () => {
  const { onSeek } = openPanel("so we went down to the river", "there was nobody");
  await userEvent.dragAndDrop(textOf("went"), textOf("the"));
  expect(onSeek).toHaveBeenLastCalledWith(1);
  await userEvent.keyboard("{Delete}");
  expect(captions()).toEqual(["so we river", "there was nobody"]);
  // The short silence before them goes too.
  expect(filmLength()).toBeCloseTo(2.9);

  await userEvent.click(textOf("so"));
  await userEvent.keyboard("{Shift>}");
  await userEvent.click(textOf("down"));
  await userEvent.keyboard("{/Shift}");
  await press("Delete");
  expect(captions()).toEqual(["river", "there was nobody"]);

  await userEvent.click(textOf("we"));
  await press("Restore");
  expect(captions()).toEqual(["we river", "there was nobody"]);
  undo();
  undo();
  undo();
  expect(filmLength()).toBeCloseTo(5);
});

test("a double click corrects a word in its place", async () => {
  openPanel("so we went down");
  await userEvent.dblClick(textOf("went"));
  await expect.element(page.getByRole("textbox")).toHaveFocus();
  await userEvent.keyboard("s{Enter}");
  expect(captions()).toEqual(["so we wents down"]);
});

test("a double click on a button doesn't reach what comes to lie below it", async () => {
  openPanel("so we went down to the river and then there was nobody there but a dog and a cat");
  await userEvent.click(textOf("Caption"));
  await userEvent.click(textOf("but"));
  await userEvent.dblClick(page.getByRole("button", { name: "Line break" }));
  expect(captions()[1]).toBe("but a dog and a cat");
  await new Promise(requestAnimationFrame);
  expect(page.getByRole("textbox").elements()).toEqual([]);

  await userEvent.click(textOf("a").first());
  await press("Line break");
  await userEvent.hover(textOf("so"));
  await userEvent.dblClick(page.getByRole("button", { name: "Delete" }).first());
  expect(captions().filter(Boolean)).toEqual(["but", "a dog and a cat"]);
});

test("what follows a correction at once finds the words in their new places", async () => {
  const split = vi.fn();
  const unregister = registerShortcutHandler("split-clip", split);
  openPanel("so we went down to the river");
  await userEvent.dblClick(textOf("we"));
  await expect.element(page.getByRole("textbox")).toHaveFocus();
  await userEvent.keyboard(" all now");
  await userEvent.click(textOf("the"));
  await press("Delete");
  expect(captions()).toEqual(["so we all now went down to river"]);

  await userEvent.dblClick(textOf("river"));
  await expect.element(page.getByRole("textbox")).toHaveFocus();
  // The buttons below the text come next, and no key there may change words that are being corrected.
  await userEvent.keyboard("s{Tab}s");
  expect(split).not.toHaveBeenCalled();
  unregister();
  // Farther on, what was written counts.
  page.getByRole("button", { name: "Smart trim" }).element().focus();
  expect(captions()).toEqual(["so we all now went down to rivers"]);
});

test("the keyboard selects, cuts, and works in the operations bar", async () => {
  const deleteClip = vi.fn();
  const unregister = registerShortcutHandler("delete-clip", deleteClip);
  openPanel("so we went down to the river", "there was nobody");
  await userEvent.click(textOf("we"));
  await userEvent.keyboard("{ArrowRight}{Shift>}{ArrowRight}{ArrowRight}{/Shift}{Delete}");
  expect(captions()).toEqual(["so we the river", "there was nobody"]);
  // From the playhead on, which is where the cut is.
  await userEvent.keyboard("{ArrowRight}{Enter}{Tab}{Enter}");
  await expect.element(page.getByRole("textbox")).toHaveFocus();
  await userEvent.keyboard("a{Enter}");
  expect(captions()).toEqual(["so we thea river", "there was nobody"]);
  expect(deleteClip).not.toHaveBeenCalled();

  // With nothing selected the key means the timeline.
  await userEvent.keyboard("{Delete}");
  expect(deleteClip).toHaveBeenCalledOnce();
  unregister();
});

test("captions are broken, joined and left out, and the film stays whole", async () => {
  openPanel("so we went down", "to the river", "there was nobody");
  await userEvent.click(textOf("Caption"));
  await userEvent.click(textOf("went"));
  await press("Line break");
  expect(captions()).toEqual(["so we", "went down", "to the river", "there was nobody"]);
  await userEvent.click(textOf("down"));
  await press("Merge down");
  expect(captions()).toEqual(["so we", "went down to the river", "there was nobody"]);
  await userEvent.dragAndDrop(textOf("so"), textOf("river"));
  await expect.element(page.getByRole("dialog")).not.toBeInTheDocument();
  await userEvent.hover(textOf("nobody"));
  await userEvent.click(page.getByRole("button", { name: "Delete" }).last());
  expect(captions().slice(0, 2)).toEqual(["so we", "went down to the river"]);
  await expect.element(textOf("nobody")).not.toBeInTheDocument();
  expect(filmLength()).toBeCloseTo(5);
});

test("material goes with its word, whether that is cut alone or with others", async () => {
  openPanel("so we went down to the river");
  const mediaType = "MATERIAL_TYPE_VIDEO";
  const trackPosition = { trackType: "video", track: 0, assetId: PENDING_ASSET_ID, startTime: 1 };
  updateTranscriptBroll(
    { brollType: "video", mediaType, trackPosition: { ...trackPosition, trackType: "video" } },
    {
      action: "accept",
      material: sampleMaterial(1, mediaType),
      wordId: "0-4",
    },
  );
  const material = () => store.get(draftAtom).video.flat().length;
  await userEvent.click(textOf("went"));
  await userEvent.keyboard("{Delete}");
  expect(material()).toBe(0);
  undo();
  expect(material()).toBe(1);
  await userEvent.dragAndDrop(textOf("we"), textOf("went"));
  await userEvent.keyboard("{Delete}");
  expect(material()).toBe(0);
});

test("the playhead touches only the words that it passes", async () => {
  openPanel(...Array.from({ length: 300 }, () => "so we went down to the river"));
  await expect.element(textOf("river").first()).toBeVisible();
  const list = page.getByRole("list").element();
  const changed = new Set<Node>();
  const observer = new MutationObserver((changes) => {
    for (const { target } of changes) changed.add(target);
  });
  observer.observe(list, { subtree: true, childList: true, attributes: true, characterData: true });
  store.set(currentTimeAtom, 0.6);
  await expect.poll(() => [...changed].map((node) => node.textContent)).toEqual(["so", "we"]);
  observer.disconnect();

  // Far away it takes the list along, unless the user has just scrolled it.
  store.set(currentTimeAtom, 600);
  await expect.poll(() => list.scrollTop).toBeGreaterThan(1000);
  list.dispatchEvent(new WheelEvent("wheel", { bubbles: true }));
  store.set(currentTimeAtom, 0);
  await new Promise((resolve) => requestAnimationFrame(resolve));
  expect(list.scrollTop).toBeGreaterThan(1000);
});
