import cv from "@techstark/opencv-js";
import { bytesOf, hold } from "./open-cv.ts";

/**
 * The object is taken to keep this part of the picture's shorter side clear at the edges, but for the lower
 * one, which cuts most people off.
 */
const BORDER = 0.02;
/** What stands on a table or a floor has it at its sides: farther off its middle, in parts of the width, is ground. */
const HALF_WIDTH = 0.25;
/** Above it there is a wall, in parts of the height. */
const ABOVE = 0.05;
/** A floor goes on to both sides: so much of the lower edge has the colours of their lower parts. */
const LEAST_FLOOR = 0.7;
const LOWER_PART = 0.25;
/** How far colours of one floor may be off, of 255: it has a grain, and light falls on it. */
const SAME_FLOOR = 40;

interface Guess {
  /** The class of each pixel that `grabCut` starts from. */
  classes: Uint8Array;
  /** Whether a table or a floor is seen below the object. */
  hasFloor: boolean;
}

/** Guesses by its place alone where the ground of a picture is. */
export function guessGround(picture: cv.Mat): Guess {
  const { cols: width, rows: height } = picture;
  const edge = Math.max(1, Math.round(BORDER * Math.min(width, height)));
  const smooth = hold(new cv.Mat());
  cv.blur(picture, smooth, new cv.Size(edge, edge));
  const colours = { shades: bytesOf(smooth), width, height };
  const middle = goesOnBelow(colours) ? findMiddle(colours) : undefined;
  const classes = Uint8Array.from({ length: width * height }, (_, at) => {
    const [x, y] = [at % width, Math.floor(at / width)];
    if (Math.min(x, width - 1 - x, y) < edge) return cv.GC_BGD;
    if (middle === undefined) return cv.GC_PR_FGD;
    if (height - 1 - y < edge) return cv.GC_BGD;
    const isBeside = Math.abs(x - middle) > HALF_WIDTH * width || y < ABOVE * height;
    return isBeside ? cv.GC_PR_BGD : cv.GC_PR_FGD;
  });
  return { classes, hasFloor: middle !== undefined };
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

/** The column in which the thing stands: around it, the lower half has other colours than at its sides. */
function findMiddle(colours: Colours): number {
  const { width, height } = colours;
  const columns: number[] = [];
  for (let y = height >> 1; y < height; y++) {
    const row = y * width;
    for (let x = 0; x < width; x++) {
      const isGround = [row, row + width - 1].some((side) => isLike(colours, row + x, side));
      if (!isGround) columns.push(x);
    }
  }
  return columns.sort((a, b) => a - b)[columns.length >> 1] ?? width / 2;
}

function isLike({ shades }: Colours, at: number, other: number): boolean {
  return [0, 1, 2].every(
    (shade) => Math.abs(shades[3 * at + shade] - shades[3 * other + shade]) < SAME_FLOOR,
  );
}
