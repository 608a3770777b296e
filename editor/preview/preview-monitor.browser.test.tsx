import antonFont from "@fontsource/anton/files/anton-latin-400-normal.woff2?url";
import { Provider } from "jotai";
import { beforeAll, expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { store } from "#app/store";
import { mediaAddress, secondOfColour } from "#testing/browser";
import { show } from "#ui/testing";
import { newMainClip, newTextClip } from "../model/new-clips.ts";
import { EmptyModel, type TrackModel } from "../model/track-model.ts";
import { fontListAtom } from "../state/caption-style.ts";
import { draftAtom, selectedClipsAtom } from "../state/model.ts";
import { currentTimeAtom, playerStatusAtom, playheadAtom } from "../state/playback.ts";
import { projectMetaAtom } from "../state/project.ts";
import { blockmere } from "./engine/blockmere.ts";
import { startTyping } from "./fence/fence-state.ts";
import { applyBackgroundImage } from "./frame/background.ts";
import { LoadingCover } from "./loading-cover.tsx";
import { PreparationNotice } from "./notices.tsx";
import { lookAtMonitor, showMonitor } from "./testing/show-monitor.tsx";

// A page that fits the browser is shown in its own size.
beforeAll(() => page.viewport(1000, 700));

const film = newMainClip({ url: mediaAddress("film.mp4"), width: 640, height: 360, duration: 10 });

/** The film from a second on; each second has its own colour. */
function filmFrom(startTime: number): TrackModel {
  const source = {
    ...film.base.base,
    clipRange: { startTime, endTime: 10 },
    displayRange: { startTime: 0, endTime: 10 - startTime },
  };
  return { ...EmptyModel, main: [[{ ...film, base: { ...film.base, base: source } }]] };
}

async function shownSecond(): Promise<number> {
  const { data, width } = await lookAtMonitor();
  const [red, green, blue] = data.slice(4 * (100 * width + 30));
  return secondOfColour(red, green, blue);
}

/** Every player has an audio context of its own. */
function countPlayers() {
  let count = 0;
  class CountedContext extends AudioContext {
    constructor() {
      super();
      count++;
    }
  }
  vi.stubGlobal("AudioContext", CountedContext);
  onTestFinished(() => void vi.unstubAllGlobals());
  return () => count;
}

test("of many quick edits the last one is shown, by one player", async () => {
  const players = countPlayers();
  showMonitor(filmFrom(0));
  for (let edit = 0; edit < 20; edit++) {
    store.set(draftAtom, filmFrom(edit % 8));
    await new Promise((resolve) => setTimeout(resolve, edit * 5));
  }
  await expect.poll(shownSecond).toBe(3);
  expect(players()).toBe(1);
});

test("it plays from the playhead, goes on after a seek, and starts anew at the end", async () => {
  const { player } = showMonitor(filmFrom(0));
  const time = () => store.get(currentTimeAtom);
  await expect.poll(shownSecond).toBe(0);

  player.current?.seek(4.5);
  expect([time(), store.get(playheadAtom)]).toEqual([0, 4.5]);
  player.current?.seek(0);
  player.current?.seek(99);
  await expect.poll(time).toBe(10);
  expect(store.get(playheadAtom)).toBe(10);
  player.current?.seek(8);
  player.current?.play();
  expect(store.get(playheadAtom)).toBe(8);
  await expect.poll(time).toBeLessThan(10);
  expect(time(), "the end is still on the canvas").toBeGreaterThanOrEqual(8);
  player.current?.pause();
  player.current?.seek(99);
  await expect.poll(time).toBe(10);
  player.current?.play();
  await expect.poll(time).toBeLessThan(3);
  player.current?.seek(6.5);
  await expect.poll(time).toBeGreaterThan(6.6);
  expect(store.get(playerStatusAtom)).toBe("playing");
  store.set(draftAtom, filmFrom(1));
  await expect.poll(() => store.get(playerStatusAtom)).toBe("paused");

  // Of a film that is cut away whole, nothing is left to play.
  player.current?.play();
  await expect.poll(() => store.get(playerStatusAtom)).toBe("playing");
  store.set(draftAtom, EmptyModel);
  await expect.poll(time).toBe(0);
  player.current?.play();
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect([time(), store.get(playerStatusAtom)]).toEqual([0, "paused"]);
  // An Undo brings it back, and it plays from the playhead.
  store.set(draftAtom, filmFrom(1));
  await expect.poll(shownSecond).toBe(1);
});

test("a film that can't be shown yet plays all the same, and is seen as soon as there is a copy", async () => {
  const meta = store.get(projectMetaAtom);
  onTestFinished(() => store.set(projectMetaAtom, meta));
  const url = mediaAddress("film-hevc.mp4");
  store.set(projectMetaAtom, { ...meta, url, file_url: url, is_medium_pending: true });
  show(
    <Provider store={store}>
      <PreparationNotice />
    </Provider>,
  );
  const notice = page.getByText("still being prepared");
  await expect.element(notice).toBeInTheDocument();
  const draft = filmFrom(3);
  const main = [draft.main[0].map((clip) => ({ ...clip, path: url }))];
  const { player, ready } = showMonitor({ ...draft, main });
  await ready;
  await expect.element(page.getByLabelText("Loading the preview")).not.toBeInTheDocument();
  player.current?.play();
  await expect.poll(() => store.get(currentTimeAtom)).toBeGreaterThan(1);
  player.current?.pause();
  player.current?.seek(0);

  store.set(projectMetaAtom, { ...meta, url, file_url: film.path, is_medium_pending: false });
  await expect.poll(shownSecond).toBe(3);
  expect(store.get(draftAtom).main[0][0].path).toBe(url);
  await expect.element(notice).not.toBeInTheDocument();
});

test("what is written on the preview isn't covered while the film is awaited", async () => {
  const range = { startTime: 0, endTime: 5 };
  const text = newTextClip(
    { text: "Summer", positionY: 50, fontId: "-1", scale: 20, ...range },
    "text",
  );
  const path = mediaAddress("film.mp4", { delay: 60_000 });
  const draft = filmFrom(0);
  const main = [draft.main[0].map((clip) => ({ ...clip, path }))];
  showMonitor({ ...draft, main, text: [[text]] });
  const cover = page.getByLabelText("Loading the preview");
  await expect.element(cover).toBeInTheDocument();
  startTyping(text.base.base.id);
  await expect.element(page.getByRole("textbox", { name: "Text" })).toBeVisible();
  await expect.element(cover).not.toBeInTheDocument();
});

test("a clip that is added is awaited, also while the film plays, and shown as soon as it is there", async () => {
  const { player, ready } = showMonitor(filmFrom(1));
  await ready;
  const cover = page.getByLabelText("Loading the preview");
  await expect.element(cover).not.toBeInTheDocument();
  /** The film's fourth second, over its second one. */
  const addClip = (from: number, url: string) => {
    const clip = newMainClip({ url, width: 640, height: 360, duration: 10 });
    clip.base.base.clipRange = { startTime: 3, endTime: 9 - from };
    clip.base.base.displayRange = { startTime: from, endTime: 6 };
    store.set(draftAtom, (draft) => {
      draft.video = [[clip]];
    });
  };
  addClip(0, mediaAddress("film.mp4", { delay: 3000, times: 1 }));
  await expect.element(cover).toBeVisible();
  await expect.poll(shownSecond).toBe(3);
  await expect.element(cover).not.toBeInTheDocument();

  addClip(0.5, mediaAddress("film.mp4", { delay: 60_000 }));
  await expect.poll(shownSecond).toBe(1);
  player.current?.play();
  await expect.poll(() => store.get(currentTimeAtom)).toBeGreaterThan(0.3);
  await expect.element(cover).toBeVisible();
  expect(store.get(playerStatusAtom)).toBe("playing");
  player.current?.pause();
  await expect.element(cover).not.toBeInTheDocument();
});

test("while a picture is awaited, a press takes the clip there, not the one that is still seen", async () => {
  const clipOf = (url: string, startTime: number) => {
    const clip = newMainClip({ url, width: 640, height: 360, duration: 2 });
    clip.base.base.displayRange = { startTime, endTime: startTime + 2 };
    return clip;
  };
  const late = mediaAddress("film.mp4", { delay: 60_000 });
  const video = [[clipOf(mediaAddress("film.mp4"), 0), clipOf(late, 4)]];
  const { player, ready } = showMonitor({ ...filmFrom(0), video });
  await ready;
  player.current?.seek(5);
  await expect.element(page.getByLabelText("Loading the preview")).toBeVisible();
  await userEvent.click(page.getByTestId("monitor"));
  expect(store.get(selectedClipsAtom)).toMatchObject([{ clipIndex: 1 }]);
});

test("a draft that is refused leaves the last good one, and the host is told", async () => {
  const posted = vi.spyOn(window.parent, "postMessage");
  onTestFinished(() => posted.mockRestore());
  showMonitor(filmFrom(2));
  await expect.poll(shownSecond).toBe(2);
  store.set(draftAtom, ({ main: [[clip]] }) => {
    clip.base.base.clipRange.endTime = -1;
  });
  const message = { type: "error", code: 102, message: "draft parsed failed" };
  await expect.poll(() => posted.mock.calls).toContainEqual([JSON.stringify(message), "*"]);
  expect(await shownSecond()).toBe(2);
});

test("after a refused draft nothing is awaited, also without a picture", async () => {
  const draft = filmFrom(2);
  const path = mediaAddress("film-hevc.mp4");
  const main = [draft.main[0].map((clip) => ({ ...clip, path }))];
  const { ready } = showMonitor({ ...draft, main });
  await ready;
  const cover = page.getByLabelText("Loading the preview");
  await expect.element(cover).not.toBeInTheDocument();
  const posted = vi.spyOn(window.parent, "postMessage");
  onTestFinished(() => posted.mockRestore());
  store.set(draftAtom, ({ main: [[clip]] }) => {
    clip.base.base.clipRange.endTime = -1;
  });
  await expect.poll(() => posted.mock.calls.length).toBe(1);
  await new Promise((resolve) => setTimeout(resolve, 1000));
  await expect.element(cover).not.toBeInTheDocument();
});

test("a font that comes late is drawn as soon as it is there", async () => {
  let deliver = () => {};
  const delivery = new Promise<void>((resolve) => {
    deliver = resolve;
  });
  const { fetch } = window;
  vi.spyOn(window, "fetch").mockImplementation(async (address, options) => {
    if (address === antonFont) await delivery;
    return fetch(address, options);
  });
  onTestFinished(() => void vi.mocked(window.fetch).mockRestore());
  // The engine keeps what it got for an earlier try.
  const id = crypto.randomUUID();
  const anton = {
    id,
    name: "Anton",
    url: antonFont,
    path: `fonts/${id}.woff2`,
    language: "en",
  };
  store.set(fontListAtom, [anton]);

  const range = { startTime: 0, endTime: 5 };
  const text = newTextClip(
    { text: "IIIIIIIIII", positionY: 20, fontId: id, scale: 20, ...range },
    "text",
  );
  showMonitor({ ...filmFrom(0), text: [[text]] });
  const inkWidth = async () => {
    const { data, width } = await lookAtMonitor();
    const row = data.subarray(4 * width * 48, 4 * width * 49);
    const white = Array.from({ length: width }, (_, x) => row[4 * x + 1] > 200);
    return white.lastIndexOf(true) - white.indexOf(true);
  };
  await expect.poll(inkWidth).toBeGreaterThan(50);
  const widthBefore = await inkWidth();
  deliver();
  await expect.poll(inkWidth).not.toBe(widthBefore);
});

test("a background that can't be had holds nothing up, and is there after the next edit", async () => {
  const name = `${crypto.randomUUID()}.jpg`;
  const { fetch } = window;
  const answers = [
    new Response(null, { status: 500 }),
    new Response(null, { status: 500 }),
    Response.json({ url: mediaAddress("picture.jpg"), width: 640, height: 360 }),
  ];
  vi.spyOn(window, "fetch").mockImplementation(async (address, options) =>
    String(address instanceof Request ? address.url : address).includes(name)
      ? (answers.shift() ?? Response.error())
      : fetch(address, options),
  );
  onTestFinished(() => void vi.mocked(window.fetch).mockRestore());
  const draft = filmFrom(0);
  applyBackgroundImage(draft.main[0], name);
  const isBlack = async () => {
    const { data, width } = await lookAtMonitor();
    return data
      .slice(4 * (44 * width + 60))
      .subarray(0, 3)
      .every((part) => part < 10);
  };
  await showMonitor(draft, { width: 204, height: 204 }, { num: 1, den: 1 }).ready;
  await expect.poll(isBlack).toBe(true);
  store.set(draftAtom, ({ main: [[clip]] }) => {
    clip.base.volume = 0.5;
  });
  await expect.poll(isBlack).toBe(false);
});

test("a preview that can't start says so until it is tried again", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  vi.spyOn(blockmere, "asyncInitBlockmere").mockRejectedValueOnce(new Error("No graphics"));
  const { player, ready } = showMonitor(filmFrom(0));
  const notice = page.getByText("The preview can't be shown");
  await expect.element(notice).toBeVisible();
  player.current?.seek(5);
  await expect.element(page.getByLabelText("Loading the preview")).not.toBeInTheDocument();
  await expect.element(notice).toBeVisible();
  await page.getByRole("button", { name: "Try again" }).click();
  await ready;
  await expect.element(notice).not.toBeInTheDocument();
});

test("a preview without WebGL says what is missing", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  vi.spyOn(OffscreenCanvas.prototype, "getContext").mockReturnValue(null);
  showMonitor(filmFrom(0));
  await expect.element(page.getByText("it needs WebGL")).toBeVisible();
});

test.each([
  ["a film that can be had", "film.mp4", "film.mp4", "this computer is busy"],
  ["a film that can't be had", "missing.mp4", "film.mp4", "The film can't be reached"],
  ["a clip that can't be had", "film.mp4", "missing.mp4", "A clip can't be reached"],
])("a long wait for %s is explained", async (_, name, clipName, reason) => {
  store.set(currentTimeAtom, 1);
  const clip = newMainClip({ url: mediaAddress(clipName), width: 640, height: 360, duration: 2 });
  store.set(draftAtom, { ...filmFrom(0), video: [[clip]] });
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  onTestFinished(() => void vi.useRealTimers());
  show(
    <Provider store={store}>
      <LoadingCover film={mediaAddress(name)} />
    </Provider>,
  );
  await expect.element(page.getByLabelText("Loading the preview")).toBeInTheDocument();
  vi.advanceTimersByTime(10_000);
  await expect.element(page.getByText(reason)).toBeInTheDocument();
});

test("no player is made for a monitor that is gone, or for a film that is blocked", async () => {
  const players = countPlayers();
  showMonitor(filmFrom(0)).remove();
  const meta = store.get(projectMetaAtom);
  store.set(projectMetaAtom, { ...meta, risk_result: 3 });
  onTestFinished(() => store.set(projectMetaAtom, meta));
  showMonitor(filmFrom(0));
  await expect.poll(() => document.body.textContent).toContain("File violated regulations");
  await new Promise((resolve) => setTimeout(resolve, 1000));
  expect(players()).toBe(0);
});
