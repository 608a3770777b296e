import { QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { Provider } from "jotai";
import { beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { store } from "#app/store";
import { mediaAddress } from "#testing/browser";
import { show } from "#ui/testing";
import { newOverlayClip, newSoundClip, newStickerClip, newTextClip } from "../model/new-clips.ts";
import { editDraft, historyAtom, initHistory, undo } from "../state/history.ts";
import { draftAtom, selectedClipsAtom } from "../state/model.ts";
import { currentTimeAtom } from "../state/playback.ts";
import { unitLengthAtom, zoomLevelAtom } from "../state/timeline.ts";
import { openSample, sampleMaterial } from "../testing/sample-project.ts";
import { GUTTER } from "./scale/sizes.ts";
import { TimelinePanel } from "./timeline-panel.tsx";

const player = {
  seek: vi.fn(),
  play: vi.fn(),
  pause: vi.fn(),
  updateVolume: vi.fn(),
  isReady: true,
};
const onSeek = vi.fn();

beforeEach(async () => {
  vi.clearAllMocks();
  await page.viewport(1200, 700);
  // Ten seconds of film.
  openSample(Array(20).fill("word").join(" "));
  const text = (words: string, startTime: number) =>
    newTextClip(
      { text: words, startTime, endTime: startTime + 1, positionY: 50, fontId: "-1", scale: 10 },
      "text",
    );
  editDraft((model) => {
    model.text = [[text("Hello", 1), text("there", 3)]];
    model.music = [
      [{ ...newSoundClip(sampleMaterial(6, "MATERIAL_TYPE_AUDIO"), 2, 4), name: "Song" }],
    ];
  });
  initHistory();
  store.set(currentTimeAtom, 0);
  store.set(selectedClipsAtom, []);
  removePanel = showPanel();
  await expect.element(clip("Hello 00:01")).toBeVisible();
});

let removePanel = () => {};
const showPanel = (height = 400) =>
  show(
    <Provider store={store}>
      <QueryClientProvider client={new QueryClient()}>
        <div data-testid="panel" style={{ height }}>
          <TimelinePanel playerRef={{ current: player }} onSeek={onSeek} />
        </div>
      </QueryClientProvider>
    </Provider>,
  );

const clip = (name: string) => page.getByRole("button", { name, exact: true });
const steps = () => store.get(historyAtom).past.length;
const placesOf = (kind: "text" | "music") =>
  store
    .get(draftAtom)
    [kind].map((track) =>
      track.map(({ base }) => Math.round(base.base.displayRange.startTime * 100) / 100),
    );

/** Drags an element by seconds and pixels, and leaves the pointer pressed. */
function drag(element: Element, seconds: number, down = 0) {
  const { left, top, width, height } = element.getBoundingClientRect();
  const [x, y] = [left + width / 2, top + height / 2];
  const point = (type: string, clientX: number, clientY: number, target: EventTarget = window) =>
    target.dispatchEvent(new PointerEvent(type, { clientX, clientY, bubbles: true, button: 0 }));
  const end = [x + seconds * store.get(unitLengthAtom), y + down] as const;
  point("pointerdown", x, y, element);
  point("pointermove", ...end);
  return { drop: () => point("pointerup", ...end) };
}

test("a clip lands where it is dropped, in one step, and is selected there", async () => {
  drag(clip("Hello 00:01").element(), 4).drop();
  expect([placesOf("text"), steps()]).toEqual([[[3, 5]], 1]);
  await expect.element(clip("Hello 00:05")).toHaveAttribute("aria-pressed", "true");

  // Onto its neighbour: beside it, on a track of its own.
  drag(clip("Hello 00:05").element(), -1.5).drop();
  expect([placesOf("text"), steps()]).toEqual([[[3.5], [3]], 2]);

  undo();
  await expect.element(clip("Hello 00:05")).toHaveAttribute("aria-pressed", "true");
});

test("a clip goes back from the film, by Escape, and after a press alone", async () => {
  drag(clip("Hello 00:01").element(), 4, 90).drop();
  const { drop } = drag(clip("Hello 00:01").element(), 4);
  await userEvent.keyboard("{Escape}");
  drop();
  expect(store.get(selectedClipsAtom)).toEqual([]);
  await userEvent.click(clip("there 00:03"));
  await expect.element(clip("there 00:03")).toHaveAttribute("aria-pressed", "true");
  expect([placesOf("text"), steps()]).toEqual([[[1, 3]], 0]);
});

test("a clip lands under the pointer, also when the timeline was scrolled last", async () => {
  const leftOfNext = () => clip("there 00:03").element().getBoundingClientRect().left;
  const left = leftOfNext();
  const { drop } = drag(clip("Hello 00:01").element(), 4);
  const ruler = document.querySelector("canvas") ?? expect.unreachable("There is no ruler");
  ruler.dispatchEvent(new WheelEvent("wheel", { deltaX: 200, bubbles: true, cancelable: true }));
  await expect.poll(leftOfNext).toBeLessThan(left - 50);
  await new Promise((resolve) => requestAnimationFrame(resolve));
  drop();
  expect(Math.max(...placesOf("text").flat())).toBeGreaterThan(5.5);
});

test("an edge is dragged as far as the source goes, in one step", async () => {
  await userEvent.click(clip("Song 00:02"));
  const edge = (name: string) =>
    clip("Song 00:02").element().parentElement?.querySelector(`[data-edge=${name}]`) ??
    expect.unreachable("The clip has no such edge");
  drag(edge("end"), 9).drop();
  expect(store.get(draftAtom).music[0][0].base.base).toMatchObject({
    displayRange: { startTime: 2, endTime: 8 },
    clipRange: { startTime: 0, endTime: 6 },
  });
  drag(edge("start"), 0).drop();
  expect(steps()).toBe(1);
});

test("a press beside the clips moves the playhead, within the project", async () => {
  const ruler = document.querySelector("canvas") ?? expect.unreachable("There is no ruler");
  const scale = store.get(unitLengthAtom);
  const press = (seconds: number) =>
    userEvent.click(ruler, { position: { x: GUTTER + seconds * scale, y: 5 } });
  await press(4);
  await press(11);
  await press(-0.1);
  expect(onSeek.mock.calls).toEqual([[4]]);

  // The playhead stands in the middle.
  await userEvent.click(clip("Song 00:02"), { position: { x: 9, y: 9 } });
  const row = clip("Song 00:02").element().getBoundingClientRect();
  // Below the last track too.
  drag(document.elementFromPoint(row.left + 50, row.bottom + 50) ?? ruler, 0).drop();
  expect(store.get(selectedClipsAtom)).toEqual([]);
  expect(onSeek).toHaveBeenCalledTimes(2);
});

test("the playhead is dragged from frame to frame, up to the project's end", () => {
  const cursor =
    document.querySelector(".cursor-ew-resize") ?? expect.unreachable("There is no playhead");
  expect(clip("00:00").element().getBoundingClientRect().left).toBe(GUTTER);
  drag(cursor, 2.49).drop();
  expect(onSeek).toHaveBeenLastCalledWith(2.48);
  drag(cursor, 20).drop();
  expect(onSeek).toHaveBeenLastCalledWith(10);
});

test("the volume is one step, and the slider shows it after an Undo", async () => {
  await userEvent.click(clip("Song 00:02"));
  const open = () => userEvent.click(page.getByRole("button", { name: "Volume" }));
  const level = page.getByRole("slider", { name: "Volume" });
  await open();
  expect(steps()).toBe(0);
  await userEvent.click(page.getByRole("button", { name: "Mute" }));
  await userEvent.keyboard("{Escape}");
  await expect.poll(steps).toBe(1);
  expect(store.get(draftAtom).music[0][0].base.volume).toBe(0);
  await open();
  await expect.element(level).toHaveAttribute("aria-valuenow", "0");
  await userEvent.click(page.getByRole("button", { name: "Unmute" }));
  await expect.element(level).toHaveAttribute("aria-valuenow", "100");
  await userEvent.keyboard("{Escape}");
  await expect.poll(steps).toBe(2);
  undo();
  undo();
  await open();
  await expect.element(level).toHaveAttribute("aria-valuenow", "100");
});

test("keys work after a press on the toolbar, and zoom about the playhead", async () => {
  store.set(currentTimeAtom, 4);
  await userEvent.click(page.getByRole("button", { name: "Split (S)" }));
  expect(store.get(draftAtom).main[0]).toHaveLength(2);
  await userEvent.keyboard(" ");
  expect(player.play).toHaveBeenCalledOnce();
  await userEvent.keyboard("{ArrowDown}{ArrowRight}");
  expect(store.get(selectedClipsAtom)[0].clipIndex).toBe(1);
  expect(player.seek).toHaveBeenLastCalledWith(4.04);

  const leftOf = (name: string) => clip(name).element().getBoundingClientRect().left;
  const before = leftOf("00:04");
  await userEvent.keyboard("+");
  expect(store.get(zoomLevelAtom)).toBe(1);
  await expect.poll(() => leftOf("00:04")).toBeCloseTo(before, 0);

  // The film is shown whole, even when music goes on far behind it.
  editDraft(({ music: [[song]] }) => {
    song.base.base.displayRange.endTime = 60;
  });
  await userEvent.keyboard("+");
  store.set(currentTimeAtom, 9.9);
  await new Promise(requestAnimationFrame);
  // From there to the left end of the view.
  store.set(currentTimeAtom, 9.9 - 900 / store.get(unitLengthAtom));
  await userEvent.keyboard("{Shift>}Z{/Shift}");
  expect(store.get(zoomLevelAtom)).toBe(0);
  await expect.poll(() => leftOf("00:00")).toBe(GUTTER);

  const wheel = new WheelEvent("wheel", { deltaX: 100, bubbles: true, cancelable: true });
  clip("00:00").element().dispatchEvent(wheel);
  await expect.poll(() => leftOf("00:00")).toBeLessThan(GUTTER);
  await userEvent.keyboard("{Shift>}Z{/Shift}");
  await expect.poll(() => leftOf("00:00")).toBe(GUTTER);
});

test("all tools have room in the smallest window, also beside found material", async () => {
  await page.viewport(405, 700);
  const fold = page.getByRole("button", { name: "Toggle Collapse" });
  await expect.poll(() => fold.element().getBoundingClientRect().right).toBeLessThan(405);
});

test("a clip that gets the focus comes into view, below its place on the ruler", async () => {
  store.set(unitLengthAtom, 600);
  const song = () => clip("Song 00:02").element();
  const left = () => Math.round(song().getBoundingClientRect().left);
  await expect.poll(left).toBe(GUTTER + 1200);
  // The tracks alone can't be scrolled sideways, as the browser would do it.
  song().scrollIntoView({ inline: "end" });
  expect(left()).toBe(GUTTER + 1200);
  song().focus();
  await expect.poll(left).toBe(GUTTER);
});

test("the film stays in sight between many tracks, and its narrowest clips can be selected", async () => {
  const film = () => clip("00:00").element().getBoundingClientRect();
  editDraft((model) => {
    const [[film]] = model.main;
    const { base } = film.base;
    const second = (startTime: number) => ({ startTime, endTime: startTime + 1 });
    model.main = [
      Array.from({ length: 10 }, (_, index) => {
        const range = { clipRange: second(index), displayRange: second(index) };
        return { ...film, base: { ...film.base, base: { ...base, id: index + 1, ...range } } };
      }),
    ];
    model.text = Array.from({ length: 12 }, () => model.text[0]);
  });
  await expect.poll(() => document.querySelectorAll("[data-clip]").length).toBeGreaterThan(30);
  store.set(unitLengthAtom, 4);
  await expect.poll(() => Math.round(film().width)).toBe(4);
  const [list] = document.querySelectorAll("[data-radix-scroll-area-viewport]");
  const view = list.getBoundingClientRect();
  for (const top of [0, 200, list.scrollHeight]) {
    list.scrollTo(0, top);
    await expect.poll(() => film().top).toBeGreaterThanOrEqual(view.top);
    expect(film().bottom).toBeLessThanOrEqual(view.bottom);
  }
  const place = [GUTTER + 5.5 * 4, film().top + 9] as const;
  drag(document.elementFromPoint(...place) ?? list, 0).drop();
  expect(store.get(selectedClipsAtom)).toMatchObject([{ trackType: "main", clipIndex: 5 }]);
});

test("the rows on both sides of the film are in sight until others are scrolled to", async () => {
  removePanel();
  editDraft((model) => {
    const [[hello, there]] = model.text;
    const [[song]] = model.music;
    model.text = [[hello], ...Array.from({ length: 8 }, () => [there])];
    model.music = [[song], ...Array.from({ length: 8 }, () => [{ ...song, name: "Another" }])];
  });
  // The page gives the panel its height after it was opened.
  showPanel(0);
  const panel = page.getByTestId("panel").element();
  const resize = async (height: number) => {
    panel.setAttribute("style", `height: ${height}px`);
    await new Promise((resolve) => setTimeout(resolve, 100));
  };
  const [list] = document.querySelectorAll("[data-radix-scroll-area-viewport]");
  const isInSight = (name: string) => {
    const { top, bottom } = clip(name).element().getBoundingClientRect();
    const view = list.getBoundingClientRect();
    return top >= view.top && bottom <= view.bottom;
  };
  for (const height of [100, 400, 280]) await resize(height);
  await expect.poll(() => ["Hello 00:01", "Song 00:02"].map(isInSight)).toEqual([true, true]);

  list.scrollTo(0, 0);
  await resize(400);
  expect(list.scrollTop).toBe(0);
});

test("a clip that is laid on a row behind the film is shown", async () => {
  editDraft((model) => {
    model.text = Array.from({ length: 8 }, () => model.text[0]);
  });
  const [list] = document.querySelectorAll("[data-radix-scroll-area-viewport]");
  await expect.poll(() => list.scrollHeight).toBeGreaterThan(list.clientHeight);
  list.scrollTo(0, 0);
  const film = clip("00:00").element().getBoundingClientRect();
  const material = sampleMaterial(2, "MATERIAL_TYPE_IMAGE");
  editDraft((model) => {
    model.sticker = [[{ ...newStickerClip(material, 5), name: "Smile" }]];
  });
  const smile = () => clip("Smile 00:05").element().getBoundingClientRect();
  await expect.poll(() => smile().bottom).toBeLessThanOrEqual(film.top);
});

test.each([
  ["MATERIAL_TYPE_VIDEO", "film.mp4"],
  ["MATERIAL_TYPE_IMAGE", "picture.jpg"],
] as const)(
  "a clip of %s says that it loads, or can't be had, until its picture is there",
  async (type, file) => {
    const add = (url: string) => {
      const material = { ...sampleMaterial(4, type), previewHls: { url } };
      editDraft((model) => {
        model.video = [[{ ...newOverlayClip(material, 1), name: "Sea" }]];
      });
    };
    const content = () => clip("Sea 00:01").element();
    add(mediaAddress(file, { delay: 1000, times: 1 }));
    await expect.poll(() => content().textContent).toBe("Loading");
    await expect.poll(() => content().querySelector("img")).not.toBe(null);
    add(mediaAddress(file, { status: 500, times: 1 }));
    await expect.poll(() => content().textContent).toBe("Can't be loaded");
    await expect.poll(() => content().querySelector("img")).not.toBe(null);
  },
);
