import { expect, test } from "vitest";
import { newOverlayClip, newStickerClip } from "../../model/new-clips.ts";
import { EmptyModel } from "../../model/track-model.ts";
import { sampleMaterial } from "../../testing/sample-project.ts";
import { clipRectOnMonitor, fenceRectToTransform, hitTestClip } from "./clip-geometry.ts";
import { isOutsideFence } from "./is-outside-fence.ts";

const wide = { width: 640, height: 360 };
const upright = { width: 180, height: 320 };
const material = sampleMaterial(5, "MATERIAL_TYPE_IMAGE");

test("a press finds the clip in front, while it is shown", () => {
  const film = newOverlayClip(material, 0);
  const sticker = newStickerClip(material, 2);
  const model = { ...EmptyModel, video: [[film]], sticker: [[sticker]] };
  const hit = (x: number, y: number, time: number) =>
    hitTestClip(x, y, model, time, wide)?.clip.base.base.id;
  expect(hit(320, 180, 3)).toBe(sticker.base.base.id);
  expect(hit(320, 180, 1)).toBe(film.base.base.id);
  expect(hit(20, 20, 3)).toBe(film.base.base.id);
  expect(hit(20, 20, 8)).toBeUndefined();
});

test("a turned box gives the placement that it came from, in every frame", () => {
  const clip = newStickerClip(material, 0);
  const placement = { positionX: 20, positionY: 70, scaleX: 40, scaleY: 40, rotate: 30 };
  clip.base.propertyKeyFrames[0].assetTransform = placement;
  for (const preview of [wide, upright]) {
    const transform = fenceRectToTransform(clipRectOnMonitor(clip, preview), clip, preview);
    for (const [name, value] of Object.entries(placement))
      expect(transform).toHaveProperty(name, expect.closeTo(value));
  }
});

test("a press belongs to the frame up to ten pixels from the box around it", () => {
  // A quarter turn about its corner takes it to the left: from 100 to 200, and from 100 to 300.
  const rect = { x: 200, y: 100, width: 200, height: 100, rotate: 90 };
  expect(isOutsideFence(rect, { x: 90.1, y: 309.9 })).toBe(false);
  expect(isOutsideFence(rect, { x: 89, y: 200 })).toBe(true);
  expect(isOutsideFence(rect, { x: 150, y: 311 })).toBe(true);
});
