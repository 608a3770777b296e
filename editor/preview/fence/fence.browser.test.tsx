import { Provider } from "jotai";
import Konva from "konva";
import { beforeAll, expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { store } from "#app/store";
import { mediaAddress } from "#testing/browser";
import { show } from "#ui/testing";
import { ClipId } from "../../model/clip-id.ts";
import { newMainClip, newOverlayClip, newStickerClip, newTextClip } from "../../model/new-clips.ts";
import type { RawMaterial } from "../../model/raw-material.ts";
import { EmptyModel, type TrackModel } from "../../model/track-model.ts";
import { keepOpenFields } from "../../shared/open-fields.ts";
import { hiddenClipAtom } from "../../state/hidden-clip.ts";
import { historyAtom } from "../../state/history.ts";
import { draftAtom, selectedClipsAtom } from "../../state/model.ts";
import { currentTimeAtom, playerStatusAtom } from "../../state/playback.ts";
import { TimelineToolbar } from "../../timeline/timeline-toolbar.tsx";
import { lookAtMonitor, showMonitor } from "../testing/show-monitor.tsx";

beforeAll(() => page.viewport(1000, 700));

const size = { width: 640, height: 360 };
const film = newMainClip({ url: mediaAddress("film.mp4"), ...size, duration: 10 });
const material = (name: string, mediaType: RawMaterial["mediaType"]): RawMaterial => ({
  ...size,
  duration: 5,
  materialId: name,
  materialName: name,
  mediaType,
  previewHls: { url: mediaAddress(name) },
});

function turned<Clip extends ReturnType<typeof newOverlayClip | typeof newStickerClip>>(
  clip: Clip,
) {
  const placement = { scaleX: 40, scaleY: 40, rotate: 20 };
  Object.assign(clip.base.propertyKeyFrames[0].assetTransform, placement);
  return clip;
}
const range = { startTime: 0, endTime: 5 };
const text = newTextClip(
  {
    text: "Many words that an upright frame breaks",
    positionY: 50,
    fontId: "-1",
    scale: 12,
    ...range,
  },
  "text",
);
Object.assign(text.base.compInfo.layerInfos[0].textInfo, {
  thickness: true,
  stroke: [{ color: 0x3366ff, width: 15 }],
  shadowColor: 0xffff00,
  shadowIntensity: 30,
  lineSpace: 20,
});

const overlays: [name: string, Partial<TrackModel>][] = [
  [
    "picture",
    { sticker: [[turned(newStickerClip(material("picture.png", "MATERIAL_TYPE_IMAGE"), 0))]] },
  ],
  [
    "film",
    { video: [[turned(newOverlayClip(material("film-silent.mp4", "MATERIAL_TYPE_VIDEO"), 0))]] },
  ],
  ["text", { text: [[text]] }],
];

const stickerId = new ClipId({
  trackType: "sticker",
  trackIndex: 0,
  clipIndex: 0,
  clipType: "image",
});

const monitor = page.getByTestId("monitor");
const isFenceOpen = () => Konva.stages.length > 0;
const steps = () => store.get(historyAtom).past.length;
const writtenText = () => store.get(draftAtom).text[0][0].base.compInfo.layerInfos[0].textInfo.text;
/** What is seen without the frame's handles, once it has come to rest. */
async function look(): Promise<ImageData> {
  for (const stage of Konva.stages) for (const tool of stage.find("Transformer")) tool.hide();
  let [last, picture] = [await lookAtMonitor(), await lookAtMonitor()];
  while (difference(last, picture) > 0) [last, picture] = [picture, await lookAtMonitor()];
  for (const stage of Konva.stages) for (const tool of stage.find("Transformer")) tool.show();
  return picture;
}

/** Mean difference of two pictures, from 0 to 255. */
function difference(a: ImageData, b: ImageData): number {
  const sum = a.data.reduce((total, value, at) => total + Math.abs(value - b.data[at]), 0);
  return sum / a.data.length;
}

test.each(overlays)("a %s looks alike in its frame and in its new place", async (_name, clips) => {
  const draft = { ...EmptyModel, main: [[film]], ...clips };
  await showMonitor(draft, { width: 300, height: 480 }, { num: 9, den: 16 }).ready;
  const before = await look();
  await userEvent.click(monitor, { position: { x: 150, y: 240 } });
  await expect.poll(() => store.get(hiddenClipAtom)).not.toBeNull();
  await expect.poll(async () => difference(before, await look())).toBeLessThan(0.5);

  await userEvent.dragAndDrop(monitor, monitor, {
    sourcePosition: { x: 150, y: 240 },
    targetPosition: { x: 170, y: 330 },
  });
  const held = await look();
  expect(difference(before, held)).toBeGreaterThan(1);
  await userEvent.click(monitor, { position: { x: 5, y: 470 } });
  await expect.poll(isFenceOpen).toBe(false);
  await expect.poll(async () => difference(held, await look())).toBeLessThan(0.5);
  expect(steps()).toBe(1);
});

test.each([
  ["fills the frame", { scaleX: 100 }],
  ["is turned and larger than the frame", { scaleX: 150, rotate: 50 }],
  ["lies mostly outside", { scaleX: 400, positionX: -80, positionY: 150 }],
  ["lies at the upper edge", { scaleX: 30, positionY: 15 }],
  ["lies in a corner", { scaleX: 30, positionX: 90, positionY: 90, rotate: 90 }],
])("a picture can be turned that %s", async (_name, { scaleX, ...place }) => {
  const picture = newStickerClip(material("picture.png", "MATERIAL_TYPE_IMAGE"), 0);
  const transform = { scaleX, scaleY: scaleX, ...place };
  Object.assign(picture.base.propertyKeyFrames[0].assetTransform, transform);
  const draft = { ...EmptyModel, main: [[film]], sticker: [[picture]] };
  const area = { width: 344, height: 204 };
  await showMonitor(draft, area).ready;
  store.set(selectedClipsAtom, [stickerId]);
  await expect.poll(isFenceOpen).toBe(true);
  const handle = Konva.stages[0].findOne(".rotater")?.getAbsolutePosition();
  if (!handle) return expect.unreachable();
  // All of it lies in the scene.
  expect(Math.min(handle.x, area.width - handle.x)).toBeGreaterThanOrEqual(6);
  expect(Math.min(handle.y, area.height - handle.y)).toBeGreaterThanOrEqual(6);

  const rotation = () =>
    store.get(draftAtom).sticker[0][0].base.propertyKeyFrames[0].assetTransform.rotate ?? 0;
  const before = rotation();
  await userEvent.dragAndDrop(monitor, monitor, {
    sourcePosition: handle,
    targetPosition: { x: area.width / 2 + 40, y: area.height / 2 + 10 },
  });
  expect(Math.abs(rotation() - before)).toBeGreaterThan(5);
});

test("a text is written where it lies and as it looks, in one step", async () => {
  const draft = { ...EmptyModel, main: [[film]], text: [[text]] };
  await showMonitor(draft, { width: 300, height: 480 }, { num: 9, den: 16 }).ready;
  const before = await look();
  const field = page.getByRole("textbox", { name: "Text" });
  /** The field without its border, cursor and selection. */
  const lookAtField = () => {
    const element = field.element();
    if (!(element instanceof HTMLElement)) return expect.unreachable();
    element.style.caretColor = "transparent";
    element.parentElement?.style.setProperty("outline", "none");
    getSelection()?.collapseToEnd();
    return look();
  };
  await userEvent.dblClick(monitor, { position: { x: 150, y: 240 } });
  expect(getSelection()?.toString()).toBe(writtenText());
  // The page sets letters between the pixels. One pixel lower they differ by 2.5.
  await expect.poll(async () => difference(before, await lookAtField())).toBeLessThan(2);

  await field.fill("Überall 夏天");
  const written = await lookAtField();
  await userEvent.keyboard("{Enter}");
  await expect.poll(async () => difference(written, await look())).toBeLessThan(2);
  await userEvent.click(monitor, { position: { x: 5, y: 470 } });
  await expect.poll(isFenceOpen).toBe(false);
  await expect.poll(async () => difference(written, await look())).toBeLessThan(2);
  expect([writtenText(), steps()]).toEqual(["Überall 夏天", 1]);
});

test("Enter opens the selected text wherever the playhead is, and only a text that is kept changes it", async () => {
  const { player, ready } = showMonitor({ ...EmptyModel, main: [[film]], text: [[text]] });
  await ready;
  player.current?.seek(8);
  await expect.poll(() => store.get(currentTimeAtom)).toBe(8);
  const id = { trackType: "text", trackIndex: 0, clipIndex: 0, clipType: "text" } as const;
  store.set(selectedClipsAtom, [new ClipId(id)]);
  const write = (keys: string) => userEvent.keyboard(`{Enter}${keys}`);
  await write("One{Shift>}{Enter}{/Shift}two{Enter}");
  expect(writtenText()).toBe("One\ntwo");
  await expect.poll(() => store.get(currentTimeAtom)).toBe(0);
  await write("three{Escape}");
  await write("{Delete}{Enter}");
  expect([writtenText(), steps()]).toEqual(["One\ntwo", 1]);

  await write("four");
  keepOpenFields();
  expect([writtenText(), steps()]).toEqual(["four", 2]);
  await userEvent.keyboard(" five");
  await userEvent.click(monitor, { position: { x: 5, y: 5 } });
  expect([writtenText(), steps()]).toEqual(["four five", 3]);
});

test("a selected picture stops the film under the playhead, and playing lets it go", async () => {
  const { player, ready } = showMonitor({ ...EmptyModel, main: [[film]], ...overlays[0][1] });
  await ready;
  player.current?.play();
  await expect.poll(() => store.get(currentTimeAtom)).toBeGreaterThan(0.3);
  store.set(selectedClipsAtom, [stickerId]);
  await expect.poll(isFenceOpen).toBe(true);
  await expect.poll(() => store.get(playerStatusAtom)).toBe("paused");
  await expect.poll(() => store.get(hiddenClipAtom)).not.toBeNull();
  await look();

  const stoppedAt = store.get(currentTimeAtom);
  player.current?.play();
  await expect.poll(() => store.get(currentTimeAtom)).toBeGreaterThan(stoppedAt + 0.5);
  expect(isFenceOpen()).toBe(false);
  expect(steps()).toBe(0);
});

test("a clip moved before its copy has come is a step once the playhead leaves it", async () => {
  const lost = newStickerClip(material("none.png", "MATERIAL_TYPE_IMAGE"), 0);
  const { player, ready } = showMonitor({ ...EmptyModel, main: [[film]], sticker: [[lost]] });
  await ready;
  await userEvent.click(monitor, { position: { x: 172, y: 102 } });
  await expect.poll(isFenceOpen).toBe(true);
  await userEvent.dragAndDrop(monitor, monitor, {
    sourcePosition: { x: 172, y: 102 },
    targetPosition: { x: 200, y: 102 },
  });
  expect(steps()).toBe(0);
  await look();
  player.current?.seek(8);
  await expect.poll(steps).toBe(1);
});

test.each([
  ["key", () => userEvent.keyboard("{Delete}")],
  [
    "button",
    // As long as a finger takes; the preview draws meanwhile.
    () => userEvent.click(page.getByRole("button", { name: "Delete" }), { delay: 200 }),
  ],
])("the %s that deletes a clip takes its frame away", async (_name, press) => {
  const { player, ready } = showMonitor({ ...EmptyModel, main: [[film]], ...overlays[0][1] });
  show(
    <Provider store={store}>
      <TimelineToolbar playerRef={player} isCollapse={false} onCollapse={() => {}} />
    </Provider>,
  );
  await ready;
  await userEvent.click(monitor, { position: { x: 172, y: 102 } });
  await expect.poll(() => store.get(hiddenClipAtom)).not.toBeNull();
  await press();
  await expect.poll(() => store.get(draftAtom).sticker.flat()).toEqual([]);
  await expect.poll(isFenceOpen).toBe(false);
  expect(store.get(selectedClipsAtom)).toEqual([]);
  await expect.poll(() => store.get(hiddenClipAtom)).toBeNull();
});
