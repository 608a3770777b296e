import cv from "@techstark/opencv-js";
import { bytesOf, cutByColours, hold, partsOf, toMatrix } from "./open-cv.ts";

/**
 * The object is taken to keep this part of the picture's shorter side clear at the edges, but for the lower
 * one, which cuts most people off.
 */
const BORDER = 0.02;
/**
 * What stands on a table or a floor has it at its sides: farther off its middle, in parts of the width, is ground,
 * unless more things stand there.
 */
const HALF_WIDTH = 0.25;
/** So few of the pixels that differ from a floor are its grain, or a shadow's end. */
const STRAY = 0.06;
/** A floor goes on to both sides: so much of the lower edge has the colours of their lower parts. */
const LEAST_FLOOR = 0.7;
const LOWER_PART = 0.25;
/** How far colours of one floor may be off, of 255: it has a grain, and light falls on it. */
const SAME_FLOOR = 40;
/** Of the largest thing: less of it on the floor doesn't stand there. */
const SMALLEST_PART = 0.05;
/** Added to the colours of each pixel at most, of 255. */
const GRAIN = 16;
const ROUNDS = 5;

interface Guess {
  /** The class of each pixel that `grabCut` starts from. */
  classes: Uint8Array;
  /** Whether a table or a floor is seen below the object. */
  hasFloor: boolean;
}

/** Cuts out what stands where a picture's thing does, before any ground: 255 there, else 0. */
export function cutOutByPlace(picture: cv.Mat): Uint8Array {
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

/** The same noise each time, from 0 to 1, so that a picture is always cut alike. */
const grainAt = (index: number) => ((Math.imul(index + 1, 2654435761) >>> 8) % 256) / 256;

/** Guesses by its place alone where the ground of a picture is. */
function guessGround(picture: cv.Mat): Guess {
  const { cols: width, rows: height } = picture;
  const edge = Math.max(1, Math.round(BORDER * Math.min(width, height)));
  const smooth = hold(new cv.Mat());
  cv.blur(picture, smooth, new cv.Size(edge, edge));
  const colours = { shades: bytesOf(smooth), width, height };
  const things = goesOnBelow(colours) ? findThings(colours) : undefined;
  const classes = Uint8Array.from({ length: width * height }, (_, at) => {
    const [x, y] = [at % width, Math.floor(at / width)];
    if (Math.min(x, width - 1 - x, y) < edge) return cv.GC_BGD;
    if (!things) return cv.GC_PR_FGD;
    if (height - 1 - y < edge) return cv.GC_BGD;
    const isBeside = x < things.left || x > things.right;
    return isBeside ? cv.GC_PR_BGD : cv.GC_PR_FGD;
  });
  return { classes, hasFloor: things !== undefined };
}

interface Colours {
  /** Red, green and blue of each pixel. */
  shades: Uint8Array;
  width: number;
  height: number;
}

/** Whether one floor goes on below the object, from one side to the other. */
function goesOnBelow(colours: Colours): boolean {
  const { width, height } = colours;
  const lowerRows = Array.from({ length: height }, (_, y) => y).slice(-LOWER_PART * height);
  const floor = Array.from({ length: width }, (_, x) => x + (height - 1) * width).filter((at) =>
    [0, width - 1].every((side) => lowerRows.some((y) => isLike(colours, at, side + y * width))),
  );
  return floor.length >= LEAST_FLOOR * width;
}

/** The columns between which things stand: around them, the lower half has other colours than at its sides. */
function findThings(colours: Colours): { left: number; right: number } {
  const { width, height } = colours;
  const columns: number[] = [];
  for (let y = height >> 1; y < height; y++) {
    const row = y * width;
    for (let x = 0; x < width; x++) {
      const isGround = [row, row + width - 1].some((side) => isLike(colours, row + x, side));
      if (!isGround) columns.push(x);
    }
  }
  columns.sort((a, b) => a - b);
  const columnAt = (part: number) => columns[Math.floor(part * columns.length)] ?? width / 2;
  const [middle, reach] = [columnAt(0.5), HALF_WIDTH * width];
  return {
    left: Math.min(columnAt(STRAY), middle - reach),
    right: Math.max(columnAt(1 - STRAY), middle + reach),
  };
}

function isLike({ shades }: Colours, at: number, other: number): boolean {
  return [0, 1, 2].every(
    (shade) => Math.abs(shades[3 * at + shade] - shades[3 * other + shade]) < SAME_FLOOR,
  );
}
