import { Provider } from "jotai";
import { afterEach, beforeAll, beforeEach, expect, inject, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { deleteFontStyle, getFontList, getFontStyleList, LStorage } from "#app";
import { store } from "#app/store";
import { show } from "#ui/testing";
import { toggleWordsStateAtom } from "../edits/toggle-words.ts";
import { cleanupEditorPage, openProject } from "../page/open-project.ts";
import { changeAspectRatio } from "../preview/frame/change-aspect-ratio.ts";
import { fontListAtom } from "../state/caption-style.ts";
import { editDraft, historyAtom, recordHistory, redo, undo } from "../state/history.ts";
import { draftAtom } from "../state/model.ts";
import { newProject } from "../testing/fake-service.ts";
import { sampleTranscript } from "../testing/sample-project.ts";
import { relayCaptions } from "./caption-edits.ts";
import { StylePanel } from "./style-panel.tsx";
import { fetchStyles } from "./style-templates.ts";

const { token } = inject("webService");

beforeAll(async () => {
  await page.viewport(1000, 800);
  LStorage.setBearer(token);
  store.set(fontListAtom, await getFontList());
});

let projects = 0;
let panel = () => {};
const showPanel = () => {
  panel = show(
    <Provider store={store}>
      <div style={{ width: 380, height: 780 }}>
        <StylePanel />
      </div>
    </Provider>,
  );
};
beforeEach(async () => {
  // What a test has left that is tried again.
  const { custom } = await getFontStyleList();
  await deleteFontStyle(custom.map(({ id }) => String(id)));
  await fetchStyles("Failed to fetch font styles:");
  const segments = sampleTranscript("so we went down", "to the river", "there was nobody");
  const transcription = { version: 1, model_type: "test", segments };
  openProject(newProject(`style-${++projects}`, { transcription }));
  showPanel();
  await expect.element(card(0)).toHaveAttribute("aria-pressed", "true");
});

// Else the player asks for the film once more while a later test runs: it can't be reached.
afterEach(cleanupEditorPage);

const captions = () => store.get(draftAtom).subtitle[0];
const styleIds = () => captions().map(({ metadata }) => metadata?.fontStyleId);
const text = () => captions()[2].base.compInfo.layerInfos[0].textInfo;
const heights = () =>
  captions().map(({ base }) =>
    Math.round(base.propertyKeyFrames[0].assetTransform.positionY ?? Number.NaN),
  );
const steps = () => store.get(historyAtom).past.length;
const press = (name: string) => userEvent.click(page.getByRole("button", { name, exact: true }));
/** The cards of the styles have no other name. */
const card = (index: number) => page.getByRole("button", { name: "Lumora" }).nth(index);
const edit = async (index: number) => {
  await userEvent.hover(card(index));
  await userEvent.click(card(index).getByRole("button", { name: "Edit" }));
};

/** Answers the next change of the account's own styles, and nothing else that is asked for meanwhile. */
function answerNextChange(answer: typeof fetch) {
  const { fetch } = window;
  const service = vi.spyOn(window, "fetch").mockImplementation((address, options) => {
    const isChange = `${address}`.includes("/font-styles") && options?.method === "POST";
    if (!isChange) return fetch(address, options);
    service.mockRestore();
    return answer(address, options);
  });
}

test("new captions have the first style, and looking at it edits nothing", () => {
  expect(styleIds()).toEqual(["classic", "classic", "classic"]);
  expect(text()).toMatchObject({ fontId: "noto-sans", thickness: true, stroke: [{ width: 14 }] });
  expect(heights()).toEqual([88, 88, 88]);
  expect(steps()).toBe(0);
});

test("captions without a style get the first one, which an Undo takes back", async () => {
  panel();
  store.set(draftAtom, ({ subtitle: [track] }) => {
    for (const caption of track) caption.metadata = undefined;
  });
  recordHistory();
  showPanel();
  await expect.poll(styleIds).toEqual(["classic", "classic", "classic"]);
  expect(steps()).toBe(2);
  undo();
  undo();
  expect(steps()).toBe(0);
});

test("words that are restored look and lie as the captions do by then", () => {
  const toggle = (newState: "DELETED" | "NORMAL") =>
    store.set(toggleWordsStateAtom, {
      words: [0, 2, 4].flatMap((wordIndex) =>
        [1, 2].map((segmentIndex) => ({ segmentIndex, wordIndex })),
      ),
      newState,
    });
  editDraft(relayCaptions({ lines: 2 }));
  toggle("DELETED");
  expect(captions()).toHaveLength(1);
  editDraft(relayCaptions({ position: 0 }));
  toggle("NORMAL");
  expect(heights()).toEqual([3, 11, 3]);
});

test("captions take turns on two lines, and stay in place in another frame, each in one step", async () => {
  await userEvent.click(page.getByRole("radio", { name: "Two" }));
  await userEvent.click(page.getByRole("radio", { name: "Two" }));
  expect(heights()).toEqual([81, 88, 81]);
  expect(steps()).toBe(1);

  changeAspectRatio({ num: 9, den: 16 });
  expect(heights()).toEqual([85, 89, 85]);
  expect(steps()).toBe(2);
  undo();
  expect(heights()).toEqual([81, 88, 81]);
  undo();
  expect(heights()).toEqual([88, 88, 88]);
  redo();
  redo();
  expect(heights()).toEqual([85, 89, 85]);
  expect(store.get(historyAtom).future).toHaveLength(0);

  const position = page.getByRole("spinbutton", { name: "Caption position" });
  await position.fill("0");
  await expect.element(position).toHaveValue(1);
  await expect.poll(heights).toEqual([3, 7, 3]);
});

test("another frame leaves the captions at their height while the panel is closed, and their lines apart", () => {
  editDraft(relayCaptions({ lines: 2 }));
  panel();
  const upright = { num: 9, den: 16 };
  const wide = { num: 16, den: 9 };
  changeAspectRatio(upright);
  expect(heights()).toEqual([81, 88, 81]);
  changeAspectRatio(wide);
  expect(heights()).toEqual([81, 88, 81]);

  changeAspectRatio(upright);
  editDraft(relayCaptions({}));
  expect(heights()).toEqual([81, 85, 81]);
  const before = steps();
  changeAspectRatio(wide);
  expect(heights()).toEqual([77, 85, 77]);
  expect(steps()).toBe(before + 1);
  undo();
  expect(heights()).toEqual([81, 85, 81]);
});

test("a single caption takes two lines, and stays where it is when they are chosen again", async () => {
  const transcription = {
    version: 1,
    model_type: "test",
    segments: sampleTranscript("so we went down"),
  };
  openProject(newProject(`style-${++projects}`, { transcription }));
  const choose = (lines: string) => userEvent.click(page.getByRole("radio", { name: lines }));
  for (let times = 0; times < 2; times++) {
    await choose("Two");
    await expect.element(page.getByRole("radio", { name: "Two" })).toBeChecked();
    expect(heights()).toEqual([81]);
    await choose("One");
    expect(heights()).toEqual([88]);
  }
});

test("what is dragged is one step, and an effect comes back as it was", async () => {
  await edit(0);
  const before = steps();
  const transparency = page.getByRole("slider", { name: "Transparency" });
  // As fast as a held key repeats, however busy the machine is.
  for (let step = 0; step < 30; step++) {
    const press = new KeyboardEvent("keydown", { key: "ArrowRight", bubbles: true });
    transparency.element().dispatchEvent(press);
    await Promise.resolve();
  }
  await expect.poll(steps).toBe(before + 1);
  expect(text().textColorAlpha).toBe(70);

  await userEvent.click(page.getByRole("tab", { name: "Edges" }));
  const weight = page.getByRole("spinbutton", { name: "Weight" });
  await weight.fill("25");
  await expect.poll(() => text().stroke).toEqual([{ color: 0, width: 20 }]);
  const outline = page.getByRole("switch", { name: "Stroke" });
  await userEvent.click(outline);
  expect(text().stroke).toEqual([]);
  await userEvent.click(outline);
  expect(text().stroke).toEqual([{ color: 0, width: 20 }]);
});

test("an own style is saved, changed and deleted, and a refusal loses nothing", async () => {
  await edit(3);
  await userEvent.click(page.getByRole("button", { name: "Italic" }));
  answerNextChange(async () => Response.json({}, { status: 500 }));
  vi.spyOn(console, "error").mockImplementationOnce(() => {});
  await press("Save as a new preset");
  await expect.element(page.getByRole("heading", { name: "Edit Preset" })).toBeVisible();
  await press("Save as a new preset");
  await expect.element(page.getByRole("button", { name: "Customize" })).toBeVisible();
  await expect.element(card(0)).toHaveAttribute("aria-pressed", "true");

  await edit(0);
  await userEvent.click(page.getByRole("button", { name: "Bold" }));
  await press("Back");
  await press("Yes");
  await expect.element(page.getByRole("heading", { name: "Style" })).toBeVisible();
  const { custom } = await getFontStyleList();
  expect(custom).toMatchObject([{ thickness: true, italic: true, font_path: "fonts/anton.woff2" }]);

  await userEvent.click(card(1));
  await userEvent.click(card(0));
  expect(text()).toMatchObject({ fontId: "anton", thickness: true, italic: true });
  await userEvent.click(card(0).getByRole("button", { name: "Delete" }));
  await userEvent.click(page.getByRole("dialog").getByRole("button", { name: "Delete" }));
  await expect.poll(styleIds).toEqual(["classic", "classic", "classic"]);
  expect((await getFontStyleList()).custom).toEqual([]);
});

test("a style that is chosen while another one is being deleted stays", async () => {
  await edit(3);
  await press("Save as a new preset");
  await expect.element(card(0)).toHaveAttribute("aria-pressed", "true");
  let release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  answerNextChange(async (...request) => {
    await held;
    return fetch(...request);
  });
  await userEvent.click(card(0).getByRole("button", { name: "Delete" }));
  await userEvent.click(page.getByRole("dialog").getByRole("button", { name: "Delete" }));
  await userEvent.click(card(3));
  const chosen = styleIds();
  expect(chosen).not.toContain("classic");
  release();
  await expect.element(page.getByRole("button", { name: "Customize" })).not.toBeInTheDocument();
  expect(styleIds()).toEqual(chosen);
});
