import cv from "@techstark/opencv-js";
import { bytesOf, hold, partsOf } from "./open-cv.ts";

/** Smaller openings are letters. In parts of the thing. */
export const LARGEST_LETTER = 0.01;

/** Fills the letters that a mask has left out inside of the thing. Only their size tells them from openings. */
export function fillLetters(thing: cv.Mat): void {
  const rest = hold(new cv.Mat());
  cv.bitwise_not(thing, rest);
  const { parts, labelAt } = partsOf(rest, 4);
  const size = Math.max(0, ...partsOf(thing).parts.map(({ area }) => area));
  const letters = new Set(
    parts
      .filter(({ isInside, area }) => isInside && area < LARGEST_LETTER * size)
      .map(({ label }) => label),
  );
  const filled = bytesOf(thing);
  for (const [at, label] of labelAt.entries()) if (letters.has(label)) filled[at] = 255;
}
