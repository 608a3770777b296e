import { beforeEach, expect, test } from "vitest";
import { store } from "#app/store";
import { ClipId } from "../../model/clip-id.ts";
import { newMainClip, newStickerClip } from "../../model/new-clips.ts";
import { EmptyModel } from "../../model/track-model.ts";
import { previewDraftAtom } from "../../state/hidden-clip.ts";
import { historyAtom, initHistory, undo } from "../../state/history.ts";
import { draftAtom, modelAtom, selectedClipsAtom } from "../../state/model.ts";
import { sampleMaterial } from "../../testing/sample-project.ts";
import { clipRectOnMonitor } from "./clip-geometry.ts";
import {
  fenceTargetAtom,
  hideHeldClip,
  holdClip,
  moveHeldClip,
  onPreviewDrawn,
  releaseClip,
} from "./fence-state.ts";

const preview = { width: 640, height: 360 };
const film = newMainClip({ url: "https://host/film.mp4", ...preview, duration: 10 });
const stickers = [0, 0].map((start) =>
  newStickerClip(sampleMaterial(10, "MATERIAL_TYPE_IMAGE"), start),
);
const [first, second] = stickers.map(({ base }) => base.base.id);
const addressOf = (trackIndex: number) =>
  new ClipId({ trackType: "sticker", trackIndex, clipIndex: 0, clipType: "image" });

const steps = () => store.get(historyAtom).past.length;
const transform = () => store.get(draftAtom).sticker[0][0].base.propertyKeyFrames[0].assetTransform;
const shownTransform = () =>
  store.get(previewDraftAtom).sticker[0][0].base.propertyKeyFrames[0].assetTransform;

function moveFirst(pixels: number) {
  const rect = clipRectOnMonitor(store.get(draftAtom).sticker[0][0], preview);
  moveHeldClip({ ...rect, x: rect.x + pixels }, preview);
}

beforeEach(() => {
  const draft = { ...EmptyModel, main: [[film]], sticker: stickers.map((clip) => [clip]) };
  store.set(modelAtom, { draft, aspectRatio: { num: 16, den: 9 }, maximumWords: 32 });
  initHistory();
  store.set(selectedClipsAtom, [addressOf(0)]);
  holdClip(first);
  hideHeldClip();
});

test("only the preview leaves the clip out, and a move is one step once it is drawn", () => {
  const before = store.get(previewDraftAtom);
  moveFirst(64);
  expect(shownTransform().transparent).toBe(100);
  expect(transform()).toMatchObject({ positionX: 60, positionY: 50, scaleX: 30 });
  expect(transform().transparent).not.toBe(100);

  releaseClip();
  onPreviewDrawn(before);
  expect(steps()).toBe(0);
  expect(store.get(fenceTargetAtom)?.clip.base.base.id).toBe(first);
  onPreviewDrawn(store.get(previewDraftAtom));
  expect(steps()).toBe(1);
  expect(store.get(fenceTargetAtom)).toBeUndefined();
  expect(store.get(selectedClipsAtom)).toEqual([]);
});

test("who takes another clip meanwhile keeps it", () => {
  moveFirst(64);
  releaseClip();
  holdClip(second);
  store.set(selectedClipsAtom, [addressOf(1)]);
  onPreviewDrawn(store.get(previewDraftAtom));
  expect(store.get(fenceTargetAtom)?.clip.base.base.id).toBe(second);
  expect(store.get(selectedClipsAtom)).toEqual([addressOf(1)]);
  expect(steps()).toBe(1);
});

test("an Undo takes back the move of a clip that is still held; a mere press is no step", () => {
  moveFirst(64);
  undo();
  expect(transform().positionX).toBe(50);
  releaseClip();
  onPreviewDrawn(store.get(previewDraftAtom));
  expect(steps()).toBe(0);
  expect(store.get(historyAtom).future).toHaveLength(1);
});
