/*
 * Checks the margins for a picture wider than its layer, a taller one and one of the same shape.
 */
import { expect, test } from "vitest";
import { pictureMargins } from "./picture-margins.ts";

// Wide: 1080 / 1920 * 640 = 360, and (480 - 360) / 2 = 60. Tall: 1080 / 1920 * 360 = 202.5, and
// (640 - 202.5) / 2 = 218.75.
test.each([
  ["wide", [640, 480], [1920, 1080], { x: 0, y: 60 }],
  ["tall", [640, 360], [1080, 1920], { x: 218.75, y: 0 }],
  ["like the layer", [640, 360], [1920, 1080], { x: 0, y: 0 }],
] as const)(
  "a picture that is %s",
  (_, [width, height], [pictureWidth, pictureHeight], margins) => {
    const picture = { width: pictureWidth, height: pictureHeight };
    expect(pictureMargins({ width, height }, picture)).toEqual(margins);
  },
);
