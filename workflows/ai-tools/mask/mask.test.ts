/*
 * Checks the geometry and the history of the mask canvas as plain functions, without a browser.
 * Views and paintings are passed in and new ones come back, so each expectation follows from the
 * values before it.
 */
import { expect, test } from "vitest";
import { fitPicture, toLayer, turnWheel, type View } from "./geometry.ts";
import type { MaskLine } from "./mask-line.ts";
import { beginLine, extendLine, openPainting, record, redo, undo } from "./painting.ts";

const box = { width: 736, height: 360 };
const line = (x: number): MaskLine => ({
  points: [x, 0],
  color: "#ffffff",
  width: 20,
  opacity: 1,
  globalCompositeOperation: "source-over",
});

test("a picture fits into the middle of the canvas", () => {
  // The height limits here: the smaller of 0.736 and 0.72 gives 720 by 360, with 16 pixels of
  // width left to share. Below, the width limits at 0.2.
  expect(fitPicture({ width: 1000, height: 500 }, box)).toEqual({
    x: 8,
    y: 0,
    width: 720,
    height: 360,
  });
  expect(fitPicture({ width: 3680, height: 360 }, box)).toEqual({
    x: 0,
    y: 144,
    width: 736,
    height: 72,
  });
});

test("the wheel zooms at the pointer and leaves no gap at the edges", () => {
  const turn = (view: View, deltaY: number, ctrlKey = true, deltaX = 0) =>
    turnWheel(view, { deltaX, deltaY, ctrlKey }, { x: 500, y: 100 }, box);
  const whole: View = { zoom: 1, pan: { x: 0, y: 0 } };
  // A delta of 100 or more is ignored with Ctrl. The same object comes back, which lets React skip
  // a render.
  expect(turn(whole, 120)).toBe(whole);
  // Zooming out from 1 is held at 1.
  expect(turn(whole, 53)).toBe(whole);
  const closer = turn(whole, -53);
  expect(closer.zoom).toBeCloseTo(1.1);
  // The point under the pointer stays there: 500 - 500 * 1.1 gives a pan of -50.
  expect(toLayer({ x: 500, y: 100 }, closer).x).toBeCloseTo(500);
  const closest: View = { zoom: 5, pan: { x: -100, y: -100 } };
  expect(turn(closest, -53)).toBe(closest);

  const double: View = { zoom: 2, pan: { x: -300, y: -100 } };
  // The picture moves by half the delta, so 20 and 40 become 10 and 20.
  expect(turn(double, 40, false, 20).pan).toEqual({ x: -310, y: -120 });
  // At zoom 2 the pan may run from -736 to 0 across and from -360 to 0 down.
  expect(turn(double, 9000, false, 9000).pan).toEqual({ x: -736, y: -360 });
  expect(turn(double, -9000, false, -9000).pan).toEqual({ x: 0, y: 0 });
});

test("twenty steps can be undone, and come back until something else is painted", () => {
  let painting = openPainting([]);
  for (let x = 0; x < 20; x++) {
    const begun = beginLine(painting, line(x));
    painting = record(begun, extendLine(begun, { x, y: 9 }).lines);
  }
  // The opening step and twenty strokes make 21, so the empty opening step has dropped out.
  expect(painting.history).toHaveLength(20);
  expect(painting.lines.at(-1)?.points).toEqual([19, 0, 19, 9]);

  for (let step = 0; step < 19; step++) painting = undo(painting);
  expect([painting.step, painting.lines.length]).toEqual([0, 1]);
  // The second undo stays at -1.
  painting = undo(undo(painting));
  expect([painting.step, painting.lines.length]).toEqual([-1, 0]);
  painting = redo(redo(painting));
  expect([painting.step, painting.lines.length]).toEqual([1, 2]);

  // Recorded at step 1, this drops the steps after it and becomes step 2, with nothing left to
  // redo.
  painting = record(painting, []);
  expect(redo(painting)).toEqual(painting);
  expect(undo(painting).lines).toHaveLength(2);
});
