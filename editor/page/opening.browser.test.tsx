import { use } from "react";
import { afterEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import type { ProjectSprite } from "#app/contract";
import { store } from "#app/store";
import { show } from "#ui/testing";
import { fontListAtom } from "../state/caption-style.ts";
import { editDraft, historyAtom } from "../state/history.ts";
import { draftAtom } from "../state/model.ts";
import { projectMetaAtom } from "../state/project.ts";
import { fakeService, newProject } from "../testing/fake-service.ts";
import { loadFonts } from "./load-fonts.ts";
import { cleanupEditorPage } from "./open-project.ts";
import { useOpening } from "./use-opening.ts";

afterEach(() => {
  cleanupEditorPage();
  vi.useRealTimers();
});

function Opening({ projectId, layout }: { projectId: string; layout?: Promise<void> }) {
  const { state, error } = useOpening(projectId, true);
  if (state === "open" && layout) use(layout);
  return <p>{error ? `${state}, asking again` : state}</p>;
}

const sprite: ProjectSprite = {
  urls: ["https://host/sheet-1.jpg"],
  column: 20,
  unitWidth: 170,
  unitHeight: 96,
  intervalTime: 500,
};

test("a project opens at once, and gets its thumbnails and a light copy without losing an edit", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  const { projects } = fakeService(newProject("1"));
  show(<Opening projectId="1" />);
  await expect.element(page.getByText("open")).toBeVisible();
  editDraft(({ main }) => {
    main[0][0].base.volume = 0.5;
  });

  const overview = { sprite, waveform_url: "https://host/wave.json" };
  projects.set("1", newProject("1", { ...overview, is_medium_pending: true }));
  vi.advanceTimersByTime(3000);
  const clip = () => store.get(draftAtom).main[0][0];
  await expect.poll(() => clip().spriteInfo).toHaveLength(1);
  expect(clip().audioInfo).toEqual({ audioWaveformUrl: "https://host/wave.json" });

  const medium_url = "https://host/light-copy.mp4";
  projects.set("1", newProject("1", { ...overview, medium_url, risk_result: 2 }));
  vi.advanceTimersByTime(3000);
  await expect.poll(() => store.get(projectMetaAtom).file_url).toBe(medium_url);
  expect(store.get(projectMetaAtom).risk_result).toBe(2);
  expect(clip().base.volume).toBe(0.5);
  expect(store.get(historyAtom).past).toHaveLength(1);
});

test("a project is opened once, however long its page takes to be laid out", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  fakeService(newProject("1"));
  let endLayout = () => {};
  const layout = new Promise<void>((resolve) => {
    endLayout = resolve;
  });
  show(<Opening projectId="1" layout={layout} />);
  await expect.poll(() => store.get(projectMetaAtom).project_id).toBe("1");
  const draft = store.get(draftAtom);
  const answers = () => vi.mocked(fetch).mock.calls.length;
  for (const count of [2, 3]) {
    await expect.poll(() => vi.getTimerCount()).toBeGreaterThan(0);
    await vi.advanceTimersByTimeAsync(3000);
    await expect.poll(answers).toBeGreaterThanOrEqual(count);
  }
  endLayout();
  await expect.element(page.getByText("open")).toBeVisible();
  expect(store.get(draftAtom)).toBe(draft);
});

test("a project that doesn't exist says so; one that can't be reached is asked for again", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  vi.spyOn(console, "error").mockImplementation(() => {});
  const { projects } = fakeService();
  const remove = show(<Opening projectId="1" />);
  await expect.element(page.getByText("missing")).toBeVisible();
  remove();

  vi.mocked(fetch).mockRejectedValueOnce(new TypeError("No network"));
  projects.set("1", newProject("1"));
  show(<Opening projectId="1" />);
  await expect.element(page.getByText("waiting, asking again")).toBeVisible();
  vi.advanceTimersByTime(3000);
  await expect.element(page.getByText("open")).toBeVisible();
});

test("without fonts the editor opens with the default face, and gets the others later", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  store.set(fontListAtom, []);
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const font = {
    id: "7",
    name: "Lobster",
    url: "https://host/7.ttf",
    path: "7.ttf",
    language: "en",
  };
  const names = () => store.get(fontListAtom).map(({ name }) => name);
  const answer = vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("No network"));
  const loading = loadFonts(new AbortController().signal);
  await expect.poll(() => answer.mock.calls.length).toBe(1);
  expect(names()).toEqual([]);
  await vi.advanceTimersByTimeAsync(1000);
  await expect.poll(names).toEqual(["Default"]);

  answer.mockResolvedValue(Response.json([font]));
  await vi.advanceTimersByTimeAsync(10_000);
  await loading;
  expect(names()).toEqual(["Lobster"]);
});

test("a page that has gone takes no fonts from the next one", async () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  store.set(fontListAtom, []);
  const answer = vi.spyOn(globalThis, "fetch").mockRejectedValueOnce(new TypeError("No network"));
  let refuse = (_: Error) => {};
  answer.mockReturnValueOnce(
    new Promise((_, reject) => {
      refuse = reject;
    }),
  );
  const page = new AbortController();
  const loading = loadFonts(page.signal);
  await expect.poll(() => vi.getTimerCount()).toBeGreaterThan(0);
  await vi.advanceTimersByTimeAsync(1000);
  await expect.poll(() => answer.mock.calls.length).toBe(2);
  page.abort();
  const fonts = [{ id: "7", name: "Lobster", url: "", path: "", language: "en" }];
  store.set(fontListAtom, fonts);
  refuse(new TypeError("No network"));
  await loading;
  expect(store.get(fontListAtom)).toBe(fonts);
});
