import { expect, test } from "vitest";
import { dragSteps, nextSlide } from "./slides.ts";

test.each([
  [0, 51, 2],
  [0, 50, 0],
  [51, 0, 1],
  [50, 0, 0],
])("a drag from %i to %i on the first of three slides shows slide %i", (start, end, slide) => {
  expect(nextSlide(0, 3, dragSteps(start, end))).toBe(slide);
});
