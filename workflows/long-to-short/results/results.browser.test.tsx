import { getDefaultStore } from "jotai";
import { Toaster } from "sonner";
import { beforeAll, expect, inject, test, vi } from "vitest";
import { type Locator, page, userEvent } from "vitest/browser";
import * as service from "#app";
import { type ClipResult, LongToShortType } from "#app/contract";
import { mediaAddress } from "#testing/browser";
import { show } from "#ui/testing";
import { LongToShortResultList } from "./long-to-short-result-list.tsx";
import { useCaptionsHandOff } from "./use-captions-hand-off.tsx";

const { token, projectId } = inject("webService");
beforeAll(async () => {
  await page.viewport(1200, 800);
  service.LStorage.setBearer(token);
});

const button = (name: string) => page.getByRole("button", { name });

const clip = (fields: Partial<ClipResult> = {}): ClipResult => ({
  key: "1",
  url: mediaAddress("film.mp4"),
  title: "Bridge",
  duration: 10,
  width: 640,
  height: 360,
  size: 1000,
  draft_segments: [
    { start: 5, end: 9 },
    { start: 20, end: 31 },
  ],
  ...fields,
});

test("clips say where they come from, are selected, and are saved under their title", async () => {
  const saved = vi.fn();
  vi.spyOn(HTMLAnchorElement.prototype, "click").mockImplementation(function (
    this: HTMLAnchorElement,
  ) {
    saved(this.download);
  });
  const onSelectChanged = vi.fn();
  const onEdit = vi.fn();
  const list = (type: LongToShortType, results: ClipResult[]) => (
    <LongToShortResultList
      layout="list"
      result={{ type, results }}
      selectResults={[clip()]}
      onSelectChanged={onSelectChanged}
      onEdit={onEdit}
    />
  );
  const longWord = "w".repeat(100);
  const remove = show(
    list(LongToShortType.STORYLINE_REFINEMENT, [clip({ description: longWord })]),
  );
  const rightOf = (part: Locator) => part.element().getBoundingClientRect().right;
  expect(rightOf(page.getByText(longWord))).toBeLessThan(rightOf(page.getByRole("article")));
  await userEvent.hover(page.getByText("Assembled from 2 original segments"));
  await expect.element(page.getByRole("tooltip")).toHaveTextContent("00:05-00:09 00:20-00:31");
  remove();

  const other = clip({ key: "2", title: "River", format: "mov", draft_segments: [] });
  show(list(LongToShortType.RAW_CLIPS_EXTRACTION, [clip(), other]));
  await expect.element(page.getByText("From: 00:05-00:31")).toBeVisible();
  await expect.element(page.getByRole("checkbox", { name: "Bridge" })).toBeChecked();
  await userEvent.click(page.getByRole("checkbox", { name: "River" }));
  // The title is for marking and copying; beside it the whole text block selects.
  await userEvent.click(page.getByRole("heading", { name: "River" }));
  await userEvent.click(button("Edit").last());
  expect(onSelectChanged.mock.calls).toEqual([[other]]);
  await userEvent.click(page.getByRole("article").last(), { position: { x: 600, y: 150 } });
  expect(onSelectChanged.mock.calls).toEqual([[other], [other]]);
  expect(onEdit.mock.calls).toEqual([[other]]);
  await userEvent.click(button("Download").first());
  await userEvent.click(button("Download").last());
  await expect.poll(() => saved.mock.calls.flat().sort()).toEqual(["Bridge.mp4", "River.mov"]);
});

function Clips({ clips }: { clips: ClipResult[] }) {
  const { onEdit, editLoadingResult, dialog } = useCaptionsHandOff();
  return (
    <>
      <Toaster />
      {clips.map((clip) => (
        <button key={clip.title} type="button" onClick={() => onEdit(clip)}>
          {clip.title} {editLoadingResult === clip && "is prepared"}
        </button>
      ))}
      {dialog}
    </>
  );
}

test("a clip is captioned, and its editor opens in a window of its own", async () => {
  const openWindow = vi.spyOn(window, "open").mockReturnValue(window);
  vi.spyOn(console, "error").mockImplementation(() => {});
  const { media_info: film } = await service.getProject(projectId);
  const clips = [
    clip({ title: "Long", duration: 1800.5 }),
    clip({ title: "Lost", key: "nowhere" }),
    clip({ title: "Spoken", duration: 1800, key: film?.file_path, url: film?.url }),
  ];
  const leave = show(<Clips clips={clips} />);
  await userEvent.click(button("Long"));
  await expect.element(page.getByText("Supports videos up to 30 minutes")).toBeVisible();
  await userEvent.click(button("Lost"));
  await expect.element(page.getByText("Failed to edit!")).toBeVisible();
  await userEvent.click(button("Spoken"));
  await expect.element(page.getByRole("dialog")).toHaveTextContent("Spoken.mp4");
  await expect.poll(() => openWindow.mock.calls, { timeout: 150_000 }).toHaveLength(1);
  expect(openWindow.mock.lastCall?.[0]).toMatch(/\/dashboard\/editor\/[\w-]+$/);
  await expect.element(page.getByRole("dialog")).not.toBeInTheDocument();

  const refreshes = () => getDefaultStore().get(service.needRefreshListAtom);
  const before = refreshes();
  await userEvent.click(button("Spoken"));
  leave();
  await expect.poll(refreshes).toBeGreaterThan(before);
});
