import cv from "@techstark/opencv-js";

export interface Picture {
  /** Red, green, blue and opacity of each. */
  pixels: Uint8Array | Uint8ClampedArray;
  width: number;
  height: number;
}

/**
 * What lies in the memory of OpenCV, which frees nothing itself. Each new matrix may move this memory: what was
 * read as `data` before is empty then.
 */
const held: cv.Mat[] = [];

export function hold(matrix: cv.Mat): cv.Mat {
  held.push(matrix);
  return matrix;
}

export function freeAll(): void {
  for (const one of held.splice(0)) one.delete();
}

/** Its own types leave open what a matrix holds. Each reading makes a new view. */
export const bytesOf = (matrix: cv.Mat): Uint8Array => matrix.data;

/** A mask as a matrix: a byte for each pixel, in rows of that width. */
export function toMatrix(mask: Uint8Array, width: number): cv.Mat {
  const matrix = hold(new cv.Mat(mask.length / width, width, cv.CV_8UC1));
  bytesOf(matrix).set(mask);
  return matrix;
}

/** A mask of so many pixels that is full, 255, wherever a rule holds. */
export function maskWhere(size: number, holds: (at: number) => boolean): Uint8Array {
  const mask = new Uint8Array(size);
  for (let at = 0; at < size; at++) if (holds(at)) mask[at] = 255;
  return mask;
}

/** How many pixels of a mask are full. */
export const sizeOf = (mask: Uint8Array) =>
  mask.reduce((size, side) => size + (side > 0 ? 1 : 0), 0);

/**
 * The parts of a mask that hang together, and for each pixel the number of its part; what is empty has 0. A part is
 * inside where it touches no edge of the picture.
 * @param ways 8 where parts also hang together by their corners
 */
export function partsOf(mask: cv.Mat, ways: 4 | 8 = 8) {
  const [labels, stats, centres] = [new cv.Mat(), new cv.Mat(), new cv.Mat()].map(hold);
  const count = cv.connectedComponentsWithStats(mask, labels, stats, centres, ways);
  const parts = Array.from({ length: count - 1 }, (_, index) => {
    const [x = 0, y = 0, width = 0, height = 0, area = 0] = stats.data32S.subarray(5 * (index + 1));
    const [right, bottom] = [x + width, y + height];
    const isInside = x > 0 && y > 0 && right < mask.cols && bottom < mask.rows;
    return { label: index + 1, x, y, right, bottom, area, isInside };
  });
  return { parts, labelAt: labels.data32S.slice() };
}

/** All that one gets to from where a mask of starts is full, through what is free. */
export function reach(free: Uint8Array, starts: Uint8Array, width: number): Uint8Array {
  const { parts, labelAt } = partsOf(toMatrix(free, width), 4);
  const isReached = new Uint8Array(parts.length + 1);
  for (let at = 0; at < labelAt.length; at++) if (starts[at] > 0) isReached[labelAt[at]] = 1;
  // What isn't free has no part.
  isReached[0] = 0;
  return maskWhere(labelAt.length, (at) => isReached[labelAt[at]] > 0);
}

/** `grabCut` sorts the pixels of either side into so many groups, and fails with fewer pixels. */
const COLOUR_GROUPS = 5;

/**
 * Tells by their colours which pixels belong to a thing: 255 there, else 0.
 * @param classes what is known or guessed of each pixel, for `grabCut`
 */
export function cutByColours(picture: cv.Mat, classes: Uint8Array, rounds: number): Uint8Array {
  const sides = toMatrix(classes, picture.cols);
  // Odd classes are the thing, surely or probably.
  const inside = classes.reduce((sum, side) => sum + (side % 2), 0);
  if (Math.min(inside, classes.length - inside) >= COLOUR_GROUPS) {
    const [ground, thing] = [new cv.Mat(), new cv.Mat()].map(hold);
    const whole = new cv.Rect(0, 0, picture.cols, picture.rows);
    // As for the first picture, or it would be cut otherwise than there.
    cv.setRNGSeed(0);
    cv.grabCut(picture, sides, whole, ground, thing, rounds, cv.GC_INIT_WITH_MASK);
  }
  const cut = bytesOf(sides);
  return maskWhere(cut.length, (at) => cut[at] % 2 === 1);
}
