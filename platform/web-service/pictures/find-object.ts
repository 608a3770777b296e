// Finds what pictures are about, one after the other. It computes for a moment, so it is the program of a worker
// thread.
import { parentPort } from "node:worker_threads";
import cv from "@techstark/opencv-js";
import { fillLetters } from "./fill-letters.ts";
import { cutOutPeople, lookForPeople, whereSure } from "./find-people.ts";
import { cutOutByPlace } from "./guess-ground.ts";
import { bytesOf, freeAll, hold, type Picture, partsOf, toMatrix } from "./open-cv.ts";
import { cutOffPlainGround } from "./plain-ground.ts";

export interface FoundObject {
  /** How much of each pixel belongs to the object, 0 to 255. Absent for a picture that has been cut out already. */
  mask?: Uint8Array;
  /** Around the object, in pixels. Absent when no object stands out. */
  box?: { x: number; y: number; width: number; height: number };
}

/** Of the largest part: smaller ones are specks. */
const SMALLEST_PART = 0.05;
/** Of all pixels: nothing stands out where no part is larger. */
const SMALLEST_THING = 0.002;
/** Of all pixels: a picture with more see-through ones has been cut out. */
const LEAST_SEE_THROUGH = 0.02;

function findObject(picture: Picture): FoundObject {
  const { pixels, width, height } = picture;
  const mask = hold(new cv.Mat(height, width, cv.CV_8UC1));
  const masked = bytesOf(mask);
  for (let index = 0; index < masked.length; index++) {
    masked[index] = (pixels[4 * index + 3] ?? 0) < 128 ? 0 : 255;
  }
  const isCutOut = cv.countNonZero(mask) < (1 - LEAST_SEE_THROUGH) * width * height;
  if (isCutOut) return { box: dropSpecks(mask) };

  const colours = hold(new cv.Mat(height, width, cv.CV_8UC4));
  bytesOf(colours).set(pixels);
  cv.cvtColor(colours, colours, cv.COLOR_RGBA2RGB);
  const people = lookForPeople(colours);
  const found = toMatrix(
    cutOffPlainGround(colours, whereSure(people, colours), people.isClear) ??
      cutOutPeople(colours, people) ??
      cutOutByPlace(colours),
    width,
  );

  const box = dropSpecks(found);
  fillLetters(found);
  // Soft, but a little inside of the edge, where no ground shines through.
  cv.GaussianBlur(found, found, new cv.Size(5, 5), 0);
  found.convertTo(found, -1, 1.6, -130);
  return { mask: Uint8Array.from(bytesOf(found)), box };
}

/** Empties the small parts of a mask, and answers the box around what is left. */
function dropSpecks(mask: cv.Mat): FoundObject["box"] {
  const { parts, labelAt } = partsOf(mask);
  const largest = Math.max(0, ...parts.map(({ area }) => area));
  if (largest < SMALLEST_THING * mask.rows * mask.cols) return undefined;
  const kept = parts.filter(({ area }) => area >= SMALLEST_PART * largest);
  const keptLabels = new Set(kept.map(({ label }) => label));
  const masked = bytesOf(mask);
  for (const [index, label] of labelAt.entries()) {
    if (!keptLabels.has(label)) masked[index] = 0;
  }
  const x = Math.min(...kept.map((part) => part.x));
  const y = Math.min(...kept.map((part) => part.y));
  return {
    x,
    y,
    width: Math.max(...kept.map(({ right }) => right)) - x,
    height: Math.max(...kept.map(({ bottom }) => bottom)) - y,
  };
}

cv.onRuntimeInitialized = () => {
  parentPort?.on("message", (picture: Picture) => {
    const found = findObject(picture);
    freeAll();
    parentPort?.postMessage(found);
  });
};
