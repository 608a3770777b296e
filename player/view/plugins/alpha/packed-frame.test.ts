/*
 * Checks with worked numbers where a packed picture lands on a canvas and which parts of its frame
 * are then copied.
 */
import { expect, test } from "vitest";
import { cropFrame, placePicture } from "./packed-frame.ts";

const frame = { width: 1920, height: 1080 };
const canvas = { width: 800, height: 600 };

test("pictures are placed as the page asks", () => {
  const place = (objectFit: string) => placePicture("1:1", frame, objectFit, canvas);
  expect(place("fill")).toEqual({ x: 0, y: 0, width: 800, height: 600, scale: 1 });
  // The colours are 960 by 1080, a ratio of 8/9, so the height of 600 limits them and the scale is
  // 1080 / 600.
  const { x, width, ...contained } = place("contain");
  expect(width).toBeCloseTo((600 * 8) / 9);
  expect(x).toBeCloseTo((800 - width) / 2);
  expect(contained).toEqual({ y: 0, height: 600, scale: 1.8 });
  expect(place("cover")).toEqual({ x: 0, y: -150, width: 800, height: 900, scale: 1.2 });
});

test("a small second picture is cut where the first one is", () => {
  const wide = { width: 1280, height: 960 };
  const viewport = placePicture("2:1", frame, "cover", wide);
  // Colours of 1280 by 1080 overhang by 60 rows above and below; the half-size picture loses 30.
  const { colour, alpha, target } = cropFrame("2:1", frame, viewport, wide);
  expect(colour).toEqual({ x: 0, y: 60, width: 1280, height: 960 });
  expect(alpha).toEqual({ x: 1280, y: 30, width: 640, height: 480 });
  expect(target).toEqual({ x: 0, y: 0, ...wide });
});
