// Two windows on one project: neither overwrites what it hasn't shown, and nobody loses an edit unasked.
import { Toaster } from "sonner";
import { afterEach, expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { ProjectRecord } from "#app/contract";
import { store } from "#app/store";
import { show } from "#ui/testing";
import { trackModel2Draft } from "../model/draft-conversion.ts";
import { saveOnLeaving } from "../saving/save-on-leaving.ts";
import { fetchProject, isUnsaved, saveEditorProject } from "../saving/save-project.ts";
import { useSaveMoments } from "../saving/use-save-moments.ts";
import { WordInput } from "../shared/word-input.tsx";
import { editDraft, recordHistory, redo, undo } from "../state/history.ts";
import { aspectRatioAtom, draftAtom } from "../state/model.ts";
import { transcriptAtom } from "../state/transcript.ts";
import { type FakeService, fakeService, newProject } from "../testing/fake-service.ts";
import { sampleTranscript } from "../testing/sample-project.ts";
import { storedDraft } from "../testing/stored-texts.ts";
import { cleanupEditorPage, openProject, replaceEdit } from "./open-project.ts";
import { useOtherWindows } from "./use-other-windows.ts";

afterEach(cleanupEditorPage);

const volume = () => store.get(draftAtom).main[0][0].base.volume;
const setVolume = (value: number) =>
  editDraft(({ main }) => {
    main[0][0].base.volume = value;
  });

function Windows() {
  useSaveMoments("1");
  useOtherWindows("1", true);
  return <Toaster />;
}

async function openWindow() {
  const service = fakeService(newProject("1"));
  openProject(await fetchProject("1"));
  const remove = show(<Windows />);
  return { service, remove };
}

/** What another window stores, which has the film at this volume. */
function saveElsewhere({ projects }: FakeService, loudness: number) {
  const { main, ...model } = store.get(draftAtom);
  const [[clip]] = main;
  const changed = { ...model, main: [[{ ...clip, base: { ...clip.base, volume: loudness } }]] };
  const bm_draft = storedDraft(trackModel2Draft(changed));
  projects.set("1", newProject("1", { bm_draft, edit_id: `elsewhere ${loudness}` }));
}

test("a window without edits of its own follows the others, and sends nothing", async () => {
  const { service } = await openWindow();
  saveElsewhere(service, 0.5);
  window.dispatchEvent(new Event("focus"));
  await expect.poll(volume).toBe(0.5);

  // Windows beside each other needn't be pressed first.
  saveElsewhere(service, 0.7);
  const other = new BroadcastChannel("lumora-stored-edits");
  other.postMessage("1");
  await expect.poll(volume).toBe(0.7);
  other.close();
  expect(isUnsaved("1")).toBe(false);
  window.dispatchEvent(new Event("blur"));
  await saveEditorProject("1");
  expect(service.saved).toEqual([]);
});

test("who turns to another window and back has the edit saved once", async () => {
  const { service } = await openWindow();
  // While the first request is under way.
  service.beforeSave = async () => {
    service.beforeSave = async () => {};
    for (const name of ["focus", "blur"]) window.dispatchEvent(new Event(name));
  };
  setVolume(0.2);
  window.dispatchEvent(new Event("blur"));
  await expect.poll(() => isUnsaved("1")).toBe(false);
  expect(service.saved).toHaveLength(1);
});

test("an edit on an older state gives way, is told of, and comes back by an Undo", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const { service } = await openWindow();
  setVolume(0.2);
  saveElsewhere(service, 0.5);
  await expect(saveEditorProject("1")).rejects.toMatchObject({ detail: { code: "EDIT_OUTDATED" } });
  await expect.element(page.getByText("Undo brings back yours")).toBeVisible();
  expect([volume(), isUnsaved("1"), service.saved.length]).toEqual([0.5, false, 0]);

  undo();
  expect(volume()).toBe(0.2);
  await saveEditorProject("1");
  expect(service.saved).toHaveLength(1);
});

test("another window's edit is one step, even if a part of it would be recorded by itself", () => {
  const project = (words: string, width: number): ProjectRecord => {
    const transcription = { version: 1, model_type: "test", segments: sampleTranscript(words) };
    const media_info = { width, height: 1000, duration: 10, frame_rate: 25 };
    return newProject("1", { transcription, media_info });
  };
  const edit = () => [store.get(draftAtom), store.get(aspectRatioAtom), store.get(transcriptAtom)];
  openProject(project("so we went down", 2000));
  const before = edit();
  onTestFinished(store.sub(aspectRatioAtom, recordHistory));
  onTestFinished(store.sub(transcriptAtom, recordHistory));
  replaceEdit(project("so we went", 500));
  const after = edit();
  undo();
  expect(edit()).toEqual(before);
  redo();
  expect(edit()).toEqual(after);
});

test("a save whose answer was lost isn't taken for another window's", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const { service } = await openWindow();
  setVolume(0.2);
  const answer = vi.mocked(fetch).getMockImplementation() ?? expect.unreachable();
  vi.mocked(fetch).mockImplementationOnce(async (...request) => {
    await answer(...request);
    throw new TypeError("No network");
  });
  await expect(saveEditorProject("1")).rejects.toThrow();
  setVolume(0.3);
  await saveEditorProject("1");
  expect([volume(), service.saved.length, isUnsaved("1")]).toEqual([0.3, 2, false]);
});

test("what was refused on leaving waits until the project is opened again", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const { service, remove } = await openWindow();
  show(<Toaster />);
  setVolume(0.2);
  saveElsewhere(service, 0.5);
  remove();
  const leaving = saveOnLeaving("1", ({ text }) => text);
  cleanupEditorPage();
  await leaving;
  await expect.element(page.getByText("Open it again to see both versions")).toBeVisible();
  const mayClose = () => window.dispatchEvent(new Event("beforeunload", { cancelable: true }));
  expect(mayClose()).toBe(false);

  openProject(await fetchProject("1"));
  expect(volume()).toBe(0.2);
  show(<Windows />);
  await expect.poll(volume).toBe(0.5);
  undo();
  expect(volume()).toBe(0.2);
  await saveEditorProject("1");
  expect(mayClose()).toBe(true);
});

test("who saves while typing types on, and what is written when the window closes is saved", async () => {
  const { service } = await openWindow();
  const write = (text: string) => setVolume(Number(text));
  show(<WordInput onConfirm={write} onCancel={() => {}} />);
  setVolume(0.3);
  const field = page.getByRole("textbox", { name: "Enter word" });
  await field.fill("0.");
  await userEvent.keyboard("{Control>}s{/Control}4");
  await expect.poll(() => service.saved).toHaveLength(1);
  expect(volume()).toBe(0.3);
  await expect.element(field).toHaveValue("0.4");

  const close = new Event("beforeunload", { cancelable: true });
  expect(window.dispatchEvent(close)).toBe(false);
  await expect.poll(() => service.saved).toHaveLength(2);
  expect(volume()).toBe(0.4);
});
