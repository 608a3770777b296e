import cv from "@techstark/opencv-js";

/**
 * What lies in the memory of OpenCV, which frees nothing itself. Each new matrix may move this memory: what was
 * read as `data` before is empty then.
 * @type {cv.Mat[]}
 */
const held = [];

/** @param {cv.Mat} matrix */
export function hold(matrix) {
  held.push(matrix);
  return matrix;
}

export function freeAll() {
  for (const one of held.splice(0)) one.delete();
}

/**
 * A mask as a matrix: a byte for each pixel, in rows of that width.
 * @param {Uint8Array} mask
 * @param {number} width
 */
export function toMatrix(mask, width) {
  const matrix = hold(new cv.Mat(mask.length / width, width, cv.CV_8UC1));
  matrix.data.set(mask);
  return matrix;
}

/** The same noise each time, from 0 to 1, so that a picture is always cut alike. @param {number} index */
export const grainAt = (index) => ((Math.imul(index + 1, 2654435761) >>> 8) % 256) / 256;

/**
 * The parts of a mask that hang together, and for each pixel the number of its part; what is empty has 0.
 * @param {cv.Mat} mask
 * @param {4 | 8} [ways] 8 where parts also hang together by their corners
 */
export function partsOf(mask, ways = 8) {
  const [labels, stats, centres] = [new cv.Mat(), new cv.Mat(), new cv.Mat()].map(hold);
  const count = cv.connectedComponentsWithStats(mask, labels, stats, centres, ways);
  const parts = Array.from({ length: count - 1 }, (_, index) => {
    const [x = 0, y = 0, width = 0, height = 0, area = 0] = stats.data32S.subarray(5 * (index + 1));
    return { label: index + 1, x, y, right: x + width, bottom: y + height, area };
  });
  return { parts, labelAt: Int32Array.from(labels.data32S) };
}

/**
 * The pixels beside one.
 * @param {number} at
 * @param {number} width
 * @param {number} height
 */
export function besides(at, width, height) {
  const found = [];
  if (at >= width) found.push(at - width);
  if (at < width * (height - 1)) found.push(at + width);
  if (at % width > 0) found.push(at - 1);
  if (at % width < width - 1) found.push(at + 1);
  return found;
}
