// What the user made reaches the service, whatever happens to the page or the network meanwhile.
import { afterEach, expect, onTestFinished, test, vi } from "vitest";
import { page } from "vitest/browser";
import { accountInfoAtom, toast } from "#app";
import { WordState } from "#app/contract";
import { store } from "#app/store";
import { show } from "#ui/testing";
import { relayCaptions } from "../caption-style/caption-edits.ts";
import { toggleWordsStateAtom } from "../edits/toggle-words.ts";
import { trackModel2Draft } from "../model/draft-conversion.ts";
import { newOverlayClip } from "../model/new-clips.ts";
import { decodeDraft } from "../model/stored-draft.ts";
import { cleanupEditorPage, openProject } from "../page/open-project.ts";
import { rememberAddress } from "../preview/engine/stored-files.ts";
import { editDraft } from "../state/history.ts";
import { aspectRatioAtom, draftAtom, maximumWordsAtom } from "../state/model.ts";
import { transcriptAtom } from "../state/transcript.ts";
import { fakeService, newProject } from "../testing/fake-service.ts";
import { sampleMaterial, sampleTranscript } from "../testing/sample-project.ts";
import { storedDraft } from "../testing/stored-texts.ts";
import { AutoSaveStatus } from "./auto-save-status.tsx";
import { saveOnLeaving } from "./save-on-leaving.ts";
import { fetchProject, isUnsaved, renameProject, saveEditorProject } from "./save-project.ts";
import { useSaveMoments } from "./use-save-moments.ts";

afterEach(() => {
  cleanupEditorPage();
  vi.useRealTimers();
});

const transcription = {
  version: 3,
  model_type: "test",
  segments: sampleTranscript("one two three", "four 700 five"),
};
const spoken = (id: string) => newProject(id, { transcription });
const open = async (id: string) => openProject(await fetchProject(id));
const deleteWord = (wordIndex: number) =>
  store.set(toggleWordsStateAtom, {
    words: [{ segmentIndex: 0, wordIndex }],
    newState: WordState.DELETED,
  });
const deletedWords = () =>
  store
    .get(transcriptAtom)
    .flatMap(({ words }) => words)
    .filter(({ state }) => state === WordState.DELETED)
    .map(({ text }) => text);
const leave = (id: string) => {
  const saving = saveOnLeaving(id, ({ text }) => text);
  cleanupEditorPage();
  return saving;
};

function SaveMoments({ projectId }: { projectId: string }) {
  useSaveMoments(projectId);
  return null;
}

test("a project comes back as it was left", async () => {
  fakeService(spoken("1"));
  await open("1");
  expect(isUnsaved("1")).toBe(false);
  deleteWord(2);
  store.set(aspectRatioAtom, { num: 1, den: 1 });
  store.set(maximumWordsAtom, 7);
  // The engine of this page plays it from its own memory, which no other has.
  rememberAddress("rain.mp4", "https://host/stock/rain.mp4");
  const material = sampleMaterial(2, "MATERIAL_TYPE_VIDEO");
  const clip = newOverlayClip({ ...material, previewHls: { url: "rain.mp4" } }, 1);
  editDraft(({ video }) => void video.push([clip]));
  const before = { draft: store.get(draftAtom), transcript: store.get(transcriptAtom) };

  expect(isUnsaved("1")).toBe(true);
  await leave("1");
  expect(store.get(transcriptAtom)).toEqual([]);
  await open("1");
  expect(isUnsaved("1")).toBe(false);
  expect(store.get(transcriptAtom)).toEqual(before.transcript);
  expect(store.get(aspectRatioAtom)).toEqual({ num: 1, den: 1 });
  expect(store.get(maximumWordsAtom)).toBe(7);
  const { main, video, subtitle } = store.get(draftAtom);
  expect(main.flat().map(({ base }) => base.base)).toMatchObject(
    before.draft.main.flat().map(({ base }) => base.base),
  );
  expect(subtitle.flat()).toHaveLength(before.draft.subtitle.flat().length);
  expect(video[0][0].path).toBe("https://host/stock/rain.mp4");
});

test("a film with two lines per page that was stored without its pages gets them before an export", async () => {
  const service = fakeService(spoken("1"));
  await open("1");
  store.set(draftAtom, relayCaptions({ lines: 2 }));
  const bm_draft = storedDraft(trackModel2Draft(store.get(draftAtom)));
  cleanupEditorPage();
  service.projects.set("1", { ...spoken("1"), bm_draft });

  await open("1");
  expect(isUnsaved("1")).toBe(false);
  for (let exported = 0; exported < 2; exported++) await saveEditorProject("1");
  expect(service.saved).toHaveLength(1);
  const { compTextAssets = [] } = decodeDraft(service.saved[0].changes.bm_draft ?? "");
  expect(compTextAssets.map(({ base }) => base?.base?.displayRange?.endTime)).toEqual([3.1, 3.1]);
});

test("no project gets the edit of another one", async () => {
  const service = fakeService(spoken("1"), spoken("2"));
  await open("1");
  deleteWord(0);
  // The second one is still on its way, or couldn't be read.
  await saveEditorProject("2");
  await renameProject("2", "Renamed");
  expect(service.saved).toEqual([{ id: "2", changes: { project_name: "Renamed" } }]);

  // A slow save of the first project ends when the second one is open.
  let release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  service.beforeSave = () => held;
  const saving = leave("1");
  // The window would take the request along.
  expect(window.dispatchEvent(new Event("beforeunload", { cancelable: true }))).toBe(false);
  await open("2");
  deleteWord(4);
  release();
  await saving;
  expect(deletedWords()).toEqual(["three"]);
  expect(isUnsaved("2")).toBe(true);
  await open("1");
  expect(deletedWords()).toEqual(["one"]);
});

test("of saves in a row one is under way at a time, and the newest arrives last", async () => {
  const service = fakeService(spoken("1"));
  let running = 0;
  service.beforeSave = async () => {
    expect(++running).toBe(1);
    await new Promise((resolve) => setTimeout(resolve, 20));
    running--;
  };
  await open("1");
  const saves = [0, 2, 4].map((word) => {
    deleteWord(word);
    return saveEditorProject("1");
  });
  await Promise.all(saves);
  expect(service.saved.length).toBeLessThanOrEqual(saves.length);
  expect(isUnsaved("1")).toBe(false);
  await open("1");
  expect(deletedWords()).toEqual(["one", "two", "three"]);
});

test("what can't be saved on leaving is kept, told and sent again until it is stored", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const notice = vi.spyOn(toast, "error");
  const service = fakeService(spoken("1"));
  service.beforeSave = () => Promise.reject(new Error("No network"));
  await open("1");
  deleteWord(0);
  vi.useFakeTimers();
  const stored = leave("1");
  await expect
    .poll(() => notice)
    .toHaveBeenCalledWith(expect.stringContaining("{name}"), expect.anything());
  const close = new Event("beforeunload", { cancelable: true });
  expect(window.dispatchEvent(close)).toBe(false);

  // Opened again, the project is as the user has left it, not as the service still has it.
  await open("1");
  expect(deletedWords()).toEqual(["one"]);
  cleanupEditorPage();
  service.beforeSave = async () => {};
  await vi.advanceTimersByTimeAsync(10_000);
  await stored;
  expect(service.saved).toHaveLength(1);
  expect(isUnsaved("1")).toBe(false);
  expect(window.dispatchEvent(new Event("beforeunload", { cancelable: true }))).toBe(true);
});

test("what an account leaves unsaved waits for its next sign-in, whoever comes between", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const signIn = (id: string) =>
    store.set(accountInfoAtom, { id, email: "", nickname: id, head_url: "", user_preferences: {} });
  onTestFinished(() => store.set(accountInfoAtom, null));
  const service = fakeService(spoken("1"));
  signIn("ann");
  await open("1");
  deleteWord(0);
  vi.useFakeTimers();
  store.set(accountInfoAtom, null);
  const stored = leave("1");
  await vi.advanceTimersByTimeAsync(10_000);
  signIn("eve");
  await vi.advanceTimersByTimeAsync(10_000);
  expect(service.saved).toEqual([]);
  signIn("ann");
  await vi.advanceTimersByTimeAsync(10_000);
  await stored;
  expect(service.saved).toHaveLength(1);
});

test("the window closes without a question only when nothing would be lost", async () => {
  const service = fakeService(spoken("1"));
  await open("1");
  vi.useFakeTimers({ toFake: ["setInterval", "requestIdleCallback"] });
  show(<SaveMoments projectId="1" />);
  const mayClose = () => window.dispatchEvent(new Event("beforeunload", { cancelable: true }));
  expect(mayClose()).toBe(true);
  deleteWord(0);
  expect(mayClose()).toBe(false);
  // The question has started the save, so that a second try is let go.
  await expect.poll(() => isUnsaved("1")).toBe(false);
  expect(mayClose()).toBe(true);
  expect(service.saved).toHaveLength(1);

  // Without a question, work is saved every other minute.
  deleteWord(2);
  vi.advanceTimersByTime(120_000);
  await expect.poll(() => isUnsaved("1")).toBe(false);
  vi.advanceTimersByTime(600_000);
  expect(service.saved).toHaveLength(2);
});

test("all is sent before the page stands still, while the user is asked about its window", async () => {
  const service = fakeService(spoken("1"));
  await open("1");
  show(<SaveMoments projectId="1" />);
  const arrived = vi.fn();
  let answerFirst = () => {};
  service.beforeSave = () => {
    arrived();
    return new Promise((resolve) => {
      answerFirst = resolve;
    });
  };
  deleteWord(0);
  const first = renameProject("1", "River");
  await expect.poll(() => arrived).toHaveBeenCalled();
  service.beforeSave = async () => {};

  // Every piece of a save takes long enough for the page to have its turn, which never comes.
  let time = performance.now();
  vi.spyOn(performance, "now").mockImplementation(() => {
    time += 10;
    return time;
  });
  vi.stubGlobal(
    "MessageChannel",
    class {
      port1 = {};
      port2 = { postMessage() {}, close() {} };
    },
  );
  onTestFinished(() => void vi.unstubAllGlobals());
  deleteWord(2);
  window.dispatchEvent(new Event("beforeunload", { cancelable: true }));
  await expect
    .poll(() => service.saved)
    .toMatchObject([{ changes: { project_name: "River", bm_draft: expect.anything() } }]);

  vi.unstubAllGlobals();
  // The older edit arrives too late, and takes nothing back.
  answerFirst();
  await first;
  await expect.poll(() => isUnsaved("1")).toBe(false);
  await open("1");
  expect(deletedWords()).toEqual(["one", "two"]);
});

test("a project that this window has never saved has no time of saving", async () => {
  show(<AutoSaveStatus projectId="new" />);
  await page.getByRole("img", { name: "Auto-saved" }).hover();
  await expect.element(page.getByRole("tooltip")).toHaveTextContent(/^Auto-saved$/);
});

test("a saved edit that can't be read is left alone", async () => {
  const service = fakeService(newProject("1", { bm_draft: "no draft", transcription }));
  await expect(open("1")).rejects.toThrow();
  await saveEditorProject("1");
  await leave("1");
  expect(service.saved).toEqual([]);
});
