// Finds what pictures are about, one after the other. It computes for a moment, so it is the program of a worker
// thread.
import { parentPort } from "node:worker_threads";
import cv from "@techstark/opencv-js";
import { fillLetters } from "./fill-letters.ts";
import { cutOutPeople, lookForPeople, whereSure } from "./find-people.ts";
import { guessGround } from "./guess-ground.ts";
import {
  bytesOf,
  cutByColours,
  freeAll,
  grainAt,
  hold,
  type Picture,
  partsOf,
  toMatrix,
} from "./open-cv.ts";
import { cutOffPlainGround } from "./plain-ground.ts";

export interface FoundObject {
  /** How much of each pixel belongs to the object, 0 to 255. Absent for a picture that has been cut out already. */
  mask?: Uint8Array;
  /** Around the object, in pixels. Absent when no object stands out. */
  box?: { x: number; y: number; width: number; height: number };
}

const ROUNDS = 5;
/** Added to the colours of each pixel at most, of 255. */
const GRAIN = 16;
/** Of the largest part: smaller ones are specks. */
const SMALLEST_PART = 0.05;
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
  if (isCutOut) return { box: dropSpecks(mask, SMALLEST_PART) };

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

  const box = dropSpecks(found, SMALLEST_PART);
  fillLetters(found);
  // Soft, but a little inside of the edge, where no ground shines through.
  cv.GaussianBlur(found, found, new cv.Size(5, 5), 0);
  found.convertTo(found, -1, 1.6, -130);
  return { mask: Uint8Array.from(bytesOf(found)), box };
}

/** Cuts out what stands where a picture's thing does, before any ground: 255 there, else 0. */
function cutOutByPlace(picture: cv.Mat): Uint8Array {
  // On a ground as even as a drawn one, the traces of compression would pass for an object.
  const shades = bytesOf(picture);
  for (const [index, shade] of shades.entries()) {
    shades[index] = (shade * (255 - GRAIN)) / 255 + GRAIN * grainAt(index);
  }
  const guess = guessGround(picture);
  const thing = cutByColours(picture, guess.classes, ROUNDS);
  if (!guess.hasFloor) return thing;
  const found = toMatrix(thing, picture.cols);
  dropWindows(found);
  return Uint8Array.from(bytesOf(found));
}

/** Empties what hangs on the wall alone, such as a bright window, where something stands on the floor. */
function dropWindows(mask: cv.Mat): void {
  const { parts, labelAt } = partsOf(mask);
  const largest = Math.max(0, ...parts.map(({ area }) => area));
  const standing = parts.filter(({ bottom }) => bottom > mask.rows / 2);
  if (!standing.some(({ area }) => area >= SMALLEST_PART * largest)) return;
  const labels = new Set(standing.map(({ label }) => label));
  const masked = bytesOf(mask);
  for (const [at, label] of labelAt.entries()) if (!labels.has(label)) masked[at] = 0;
}

/**
 * Empties the small parts of a mask, and answers the box around what is left.
 * @param smallest of the largest part
 */
function dropSpecks(mask: cv.Mat, smallest: number): FoundObject["box"] {
  const { parts, labelAt } = partsOf(mask);
  const largest = Math.max(0, ...parts.map(({ area }) => area));
  const kept = parts.filter(({ area }) => area >= smallest * largest);
  const keptLabels = new Set(kept.map(({ label }) => label));
  const masked = bytesOf(mask);
  for (const [index, label] of labelAt.entries()) {
    if (!keptLabels.has(label)) masked[index] = 0;
  }
  if (kept.length === 0) return undefined;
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
