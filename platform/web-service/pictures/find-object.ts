// Finds what pictures are about, one after the other. It computes for a moment, so it is the program of a worker
// thread.
import { parentPort } from "node:worker_threads";
import cv from "@techstark/opencv-js";
import { cutOffGround } from "./cut-off-ground.ts";
import { dropFloorShadows } from "./drop-floor-shadows.ts";
import { fillLetters } from "./fill-prints.ts";
import { guessGround } from "./guess-ground.ts";
import { bytesOf, freeAll, grainAt, hold, type Picture, partsOf, toMatrix } from "./open-cv.ts";
import { findPlainGround } from "./plain-ground.ts";

export interface FoundObject {
  /** How much of each pixel belongs to the object, 0 to 255. Absent for a picture that has been cut out already. */
  mask?: Uint8Array;
  /** Around the object, in pixels. Absent when no object stands out. */
  box?: { x: number; y: number; width: number; height: number };
}

const ROUNDS = 5;
/** `grabCut` sorts the pixels of either side into so many, and fails with fewer pixels. */
const COLOUR_GROUPS = 5;
/** Added to the colours of each pixel at most, of 255. */
const GRAIN = 16;
/** Of the largest part: smaller ones are specks. A plain ground has hardly any. */
const SMALLEST_PART = 0.05;
const SMALLEST_ON_PLAIN = 0.02;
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

  const ground = findPlainGround(picture);
  const found = ground ? toMatrix(cutOffGround(picture, ground), width) : cutOut(picture);
  if (!found) return {};

  const brush = hold(cv.getStructuringElement(cv.MORPH_ELLIPSE, new cv.Size(3, 3)));
  cv.morphologyEx(found, found, cv.MORPH_OPEN, brush);
  const box = dropSpecks(found, ground ? SMALLEST_ON_PLAIN : SMALLEST_PART);
  if (!ground) fillLetters(found);
  // Soft, but a little inside of the edge, where no ground shines through.
  cv.GaussianBlur(found, found, new cv.Size(5, 5), 0);
  found.convertTo(found, -1, 1.6, -130);
  return { mask: Uint8Array.from(bytesOf(found)), box };
}

/** Finds what stands out from any ground. Nothing in a picture that is too small. */
function cutOut({ pixels, width, height }: Picture): cv.Mat | undefined {
  const picture = hold(new cv.Mat(height, width, cv.CV_8UC4));
  bytesOf(picture).set(pixels);
  const colours = hold(new cv.Mat());
  cv.cvtColor(picture, colours, cv.COLOR_RGBA2RGB);
  // On a ground as even as a drawn one, the traces of compression would pass for an object.
  const shades = bytesOf(colours);
  for (const [index, shade] of shades.entries()) {
    shades[index] = (shade * (255 - GRAIN)) / 255 + GRAIN * grainAt(index);
  }
  const guess = guessGround(colours);
  const inside = guess.classes.filter((side) => side === cv.GC_PR_FGD).length;
  if (inside < COLOUR_GROUPS || width * height - inside < COLOUR_GROUPS) return undefined;
  const classes = toMatrix(guess.classes, width);
  const [ground, object] = [new cv.Mat(), new cv.Mat()].map(hold);
  // As for the first picture, or it would be cut otherwise than there.
  cv.setRNGSeed(0);
  const whole = new cv.Rect(0, 0, width, height);
  cv.grabCut(colours, classes, whole, ground, object, ROUNDS, cv.GC_INIT_WITH_MASK);
  // Odd classes are the object, surely or probably.
  const thing = Uint8Array.from(bytesOf(classes), (side) => (side % 2 === 1 ? 255 : 0));
  if (guess.hasFloor) dropFloorShadows(thing, colours);
  const found = toMatrix(thing, width);
  if (guess.hasFloor) dropWindows(found);
  return found;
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
