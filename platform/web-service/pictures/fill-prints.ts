import cv from "@techstark/opencv-js";
import { bytesOf, hold, type Picture, partsOf, toMatrix } from "./open-cv.ts";
import type { PlainGround } from "./plain-ground.ts";

/** How far the colours of an opening are off those of the ground at most, on the average. */
const SAME_COLOUR = 3;
/** How thick a thing is beside an opening at most, in parts of its longer side: as thick as a handle. */
const THICKEST_HANDLE = 0.12;
/** On a ground without a colour of its own, smaller openings are letters. In parts of the largest thing. */
const LARGEST_LETTER = 0.03;

/**
 * Fills what a mask has left out inside of the thing, such as a white print, but for openings through which
 * the ground is seen.
 */
export function fillPrints(
  thing: Uint8Array,
  { pixels, width, height }: Picture,
  { colours }: PlainGround,
): void {
  const mask = toMatrix(thing, width);
  const { width: across, height: down } = cv.boundingRect(mask);
  cv.bitwise_not(mask, mask);
  const { parts, labelAt } = partsOf(mask, 4);
  const enclosed = new Map(
    parts
      .filter(({ x, y, right, bottom }) => x > 0 && y > 0 && right < width && bottom < height)
      .map(({ label, area }) => [label, { area, off: [0, 0, 0], wall: Number.POSITIVE_INFINITY }]),
  );
  if (enclosed.size === 0) return;

  const inside = Uint8Array.from(labelAt, (label) => (label === 0 || enclosed.has(label) ? 1 : 0));
  const distance = hold(new cv.Mat());
  cv.distanceTransform(toMatrix(inside, width), distance, cv.DIST_L2, 3);
  const toOutside = distance.data32F;
  for (const [at, label] of labelAt.entries()) {
    const part = enclosed.get(label);
    if (!part) continue;
    part.wall = Math.min(part.wall, toOutside[at]);
    for (const colour of part.off.keys()) {
      part.off[colour] += (pixels[4 * at + colour] - colours[3 * at + colour]) / part.area;
    }
  }
  const thickest = THICKEST_HANDLE * Math.max(across, down);
  for (const [at, label] of labelAt.entries()) {
    const part = enclosed.get(label);
    if (!part) continue;
    const isOpening =
      part.wall <= thickest && part.off.every((off) => Math.abs(off) <= SAME_COLOUR);
    if (!isOpening) thing[at] = 255;
  }
}

/** The same for things on any ground, where only the size tells a letter from an opening. */
export function fillLetters(thing: cv.Mat): void {
  const rest = hold(new cv.Mat());
  cv.bitwise_not(thing, rest);
  const { parts, labelAt } = partsOf(rest, 4);
  const size = Math.max(0, ...partsOf(thing).parts.map(({ area }) => area));
  const letters = new Set(
    parts
      .filter(
        ({ x, y, right, bottom }) => x > 0 && y > 0 && right < thing.cols && bottom < thing.rows,
      )
      .filter(({ area }) => area < LARGEST_LETTER * size)
      .map(({ label }) => label),
  );
  const filled = bytesOf(thing);
  for (const [at, label] of labelAt.entries()) if (letters.has(label)) filled[at] = 255;
}
