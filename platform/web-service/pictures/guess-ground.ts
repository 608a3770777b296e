import cv from "@techstark/opencv-js";
import { bytesOf, hold } from "./open-cv.ts";

/**
 * The object is taken to keep this part of the picture's shorter side clear at the edges, but for the lower
 * one, which cuts most people off.
 */
const BORDER = 0.02;
/** What stands on a table or a floor is rather in the middle: beside it, so much of the width is mostly ground. */
const BESIDE = 0.25;
/** A floor goes on to both sides: so much of the lower edge has the colours of their lower parts. */
const LEAST_FLOOR = 0.7;
const LOWER_PART = 0.25;
/** How far colours of one floor may be off, of 255: it has a grain, and light falls on it. */
const SAME_FLOOR = 40;

/** Where the ground of a picture may be by its place alone: the classes that `grabCut` starts from. */
export function guessGround(colours: cv.Mat): Uint8Array {
  const { cols: width, rows: height } = colours;
  const edge = Math.max(1, Math.round(BORDER * Math.min(width, height)));
  const isOnFloor = hasFloor(colours, edge);
  return Uint8Array.from({ length: width * height }, (_, at) => {
    const [x, y] = [at % width, Math.floor(at / width)];
    const aside = Math.min(x, width - 1 - x);
    if (Math.min(aside, y) < edge) return cv.GC_BGD;
    if (!isOnFloor) return cv.GC_PR_FGD;
    if (height - 1 - y < edge) return cv.GC_BGD;
    return aside < BESIDE * width ? cv.GC_PR_BGD : cv.GC_PR_FGD;
  });
}

/** Whether a table or a floor is seen below the object, from one side to the other. */
function hasFloor(colours: cv.Mat, edge: number): boolean {
  const { cols: width, rows: height } = colours;
  const smooth = hold(new cv.Mat());
  cv.blur(colours, smooth, new cv.Size(edge, edge));
  const shades = bytesOf(smooth);
  const colourAt = (x: number, y: number) => {
    const start = 3 * (y * width + x);
    return shades.subarray(start, start + 3);
  };
  const lowerRows = Array.from({ length: height }, (_, y) => y).slice(-LOWER_PART * height);
  const sides = [0, width - 1].map((x) => lowerRows.map((y) => colourAt(x, y)));
  const floor = Array.from({ length: width }, (_, x) => colourAt(x, height - 1)).filter((colour) =>
    sides.every((side) => side.some((other) => isLike(colour, other))),
  );
  return floor.length >= LEAST_FLOOR * width;
}

const isLike = (colour: Uint8Array, other: Uint8Array) =>
  colour.every((shade, index) => Math.abs(shade - other[index]) < SAME_FLOOR);
