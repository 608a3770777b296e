import { Provider } from "jotai";
import type { ReactNode } from "react";
import { beforeAll, beforeEach, expect, inject, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { LStorage } from "#app";
import { store } from "#app/store";
import { show } from "#ui/testing";
import { toggleWordsStateAtom } from "../edits/toggle-words.ts";
import { historyAtom, undo } from "../state/history.ts";
import { brollPanelOpenAtom, onViewBroll } from "../state/material.ts";
import { draftAtom, selectedClipsAtom } from "../state/model.ts";
import { currentTimeAtom } from "../state/playback.ts";
import { transcriptAtom, validTranscriptAtom } from "../state/transcript.ts";
import { openSample } from "../testing/sample-project.ts";
import type { BrollType } from "../transcript/model/broll-indicator.ts";
import { MaterialPanel } from "./material-panel.tsx";
import { MusicPanel } from "./music-panel.tsx";
import { TextPanel } from "./text-panel.tsx";

const { token } = inject("webService");

beforeAll(async () => {
  await page.viewport(1000, 800);
  LStorage.setBearer(token);
});
beforeEach(() => void openSample("so we went down", "to the river", "there was nobody"));

async function open(panel: ReactNode) {
  const { QueryClient, QueryClientProvider } = await import("@tanstack/react-query");
  const client = new QueryClient({ defaultOptions: { queries: { retry: false } } });
  show(
    <QueryClientProvider client={client}>
      <Provider store={store}>
        <p>Beside</p>
        <div style={{ width: 380, height: 700 }}>{panel}</div>
      </Provider>
    </QueryClientProvider>,
  );
  await new Promise(requestAnimationFrame);
}
const draft = () => store.get(draftAtom);
const steps = () => store.get(historyAtom).past.length;
const addButtons = () => page.getByRole("button", { name: "Add", exact: true });
const placeOf = ({ base }: { base: { base: { displayRange: object } } }) => base.base.displayRange;

test("music follows the music that there is, each piece in one step", async () => {
  await open(<MusicPanel />);
  await userEvent.click(addButtons().nth(0));
  await userEvent.click(addButtons().nth(1));
  expect(draft().music[0]).toHaveLength(2);
  expect(store.get(selectedClipsAtom)[0].key).toBe("music_0_1_audio");
  expect(steps()).toBe(2);

  const found = () => page.getByRole("button", { name: /\d\d:\d\d/ }).elements().length;
  await userEvent.click(page.getByRole("button", { name: "Search" }));
  await userEvent.keyboard("piano{Enter}");
  await expect.poll(() => found() > 0 && found() < 10).toBe(true);
  await userEvent.fill(page.getByRole("textbox"), "qwertz");
  await userEvent.keyboard("{Enter}");
  await expect.element(page.getByText("No results")).toBeVisible();
  await expect.element(addButtons().nth(0)).toBeInTheDocument();
  await userEvent.click(page.getByRole("button", { name: "Close" }));
  await expect.poll(found).toBeGreaterThan(20);
});

test("a search that fails says so, and is made again when the user asks", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  await open(<MusicPanel />);
  await expect.element(addButtons().nth(0)).toBeInTheDocument();
  const request = vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("No network"));
  await userEvent.click(page.getByText("Rock"));
  await expect.element(page.getByRole("alert")).toBeVisible();
  await new Promise((resolve) => setTimeout(resolve, 1000));
  expect(request).toHaveBeenCalledOnce();
  expect(addButtons().elements()).toEqual([]);
  request.mockRestore();
  await userEvent.click(page.getByRole("button", { name: "Try again" }));
  await expect.element(addButtons().nth(0)).toBeInTheDocument();
  await expect.element(page.getByRole("alert")).not.toBeInTheDocument();
});

test("ready-made texts that can't be had are asked for again", async () => {
  const request = vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("No network"));
  await open(<TextPanel />);
  await expect.element(page.getByRole("alert")).toBeVisible();
  request.mockRestore();
  await userEvent.click(page.getByRole("button", { name: "Try again" }));
  await expect.element(addButtons().nth(0)).toBeInTheDocument();
  await expect.element(page.getByRole("alert")).not.toBeInTheDocument();
});

test("texts at the same time lie on tracks of their own", async () => {
  await open(<TextPanel />);
  store.set(currentTimeAtom, 1);
  await userEvent.click(addButtons().nth(3));
  // A card that only holds its button doesn't look like one itself.
  expect(page.getByRole("button", { name: "Lumora" }).elements()).toEqual([]);
  store.set(currentTimeAtom, 2);
  await userEvent.click(addButtons().nth(0));
  expect(draft().text.map((track) => track.map(placeOf))).toEqual([
    [{ startTime: 1, endTime: 4 }],
    [{ startTime: 2, endTime: 5 }],
  ]);
  expect(store.get(selectedClipsAtom)[0].key).toBe("text_1_0_text");
  expect(steps()).toBe(2);
});

/** Asks for material for "river", at 3 of 5 seconds. */
function request(type: BrollType, selectedWordsText = "the river") {
  const word = store.get(validTranscriptAtom)[1].words[4];
  store.set(onViewBroll, { type, word, wordId: "1-4", segmentText: "", selectedWordsText });
  store.set(brollPanelOpenAtom, true);
}
const onSeek = vi.fn();
const marks = () => store.get(transcriptAtom)[1].words[4].brolls ?? [];
const isOpen = () => store.get(brollPanelOpenAtom);

test.each<[BrollType, "video" | "sticker" | "audio", string, number]>([
  ["video", "video", "city", 5],
  ["photo", "video", "mountains", 7],
  ["emoji", "sticker", "heart", 6],
  ["audio", "audio", "boing", Number.NaN],
])(
  "a found %s starts with its word, and is shown if it can be seen",
  async (type, kind, query, endTime) => {
    onSeek.mockClear();
    store.set(currentTimeAtom, 2);
    await open(<MaterialPanel onSeek={onSeek} />);
    request(type);
    const field = page.getByRole("textbox");
    await expect.element(field).toHaveValue("the river");
    await expect.element(field).toHaveFocus();
    await field.fill(query);
    await userEvent.keyboard("{Enter}");
    await expect.element(addButtons().nth(0)).toBeInTheDocument();
    await userEvent.click(addButtons().nth(0));

    const clip = draft()[kind].flat()[0];
    expect(placeOf(clip)).toMatchObject({ startTime: 3 });
    if (endTime) expect(placeOf(clip)).toMatchObject({ endTime });
    expect(marks()).toMatchObject([
      { brollType: type, trackPosition: { assetId: clip.base.base.id } },
    ]);
    expect(isOpen()).toBe(false);
    expect(onSeek.mock.calls).toEqual(type === "audio" ? [] : [[3]]);
    undo();
    expect([draft()[kind].flat(), marks()]).toEqual([[], []]);
  },
);

test.each<BrollType>(["photo", "audio", "emoji"])(
  "a search that nothing of the kind %s fits says so, and offers what there is",
  async (type) => {
    await open(<MaterialPanel onSeek={onSeek} />);
    request(type, "qwertz");
    await expect.element(page.getByText("No results")).toBeVisible();
    await expect.element(addButtons().nth(0)).toBeInTheDocument();
  },
);

test("an emptied search for photos isn't sent and finds nothing, one for emojis finds all", async () => {
  await open(<MaterialPanel onSeek={onSeek} />);
  const empty = async (type: BrollType, firstQuery: string) => {
    request(type, firstQuery);
    await expect.element(addButtons().nth(0)).toBeInTheDocument();
    const service = vi.spyOn(globalThis, "fetch");
    await page.getByRole("button", { name: "Clear" }).click();
    return service;
  };
  const photos = await empty("photo", "mountains");
  expect(addButtons().elements()).not.toEqual([]);
  await userEvent.click(page.getByRole("textbox"));
  await userEvent.keyboard(" {Enter}");
  await expect.element(page.getByText("No results")).toBeVisible();
  expect(photos).not.toHaveBeenCalled();
  photos.mockRestore();

  const emojis = await empty("emoji", "heart");
  await expect.poll(() => emojis.mock.calls.length).toBe(1);
  emojis.mockRestore();
});

test("material finds its word where an edit has moved it meanwhile", async () => {
  await open(<MaterialPanel onSeek={onSeek} />);
  request("emoji", "heart");
  await expect.element(addButtons().nth(0)).toBeInTheDocument();
  const words = [0, 1, 2, 3].map((wordIndex) => ({ segmentIndex: 0, wordIndex }));
  store.set(toggleWordsStateAtom, { words, newState: "DELETED" });
  await userEvent.click(addButtons().nth(0));
  expect(draft().sticker.flat().map(placeOf)).toEqual([{ startTime: 2, endTime: 5 }]);
  expect(marks()).toHaveLength(1);
});

test("a press beside the search closes it, but not one on a menu that asks for more", async () => {
  await open(
    <>
      <button type="button" role="menuitem">
        Add Emoji
      </button>
      <MaterialPanel onSeek={onSeek} />
    </>,
  );
  request("photo");
  await userEvent.click(page.getByText("Add Emoji"));
  expect(isOpen()).toBe(true);
  await userEvent.click(page.getByText("Beside"));
  expect(isOpen()).toBe(false);
});
