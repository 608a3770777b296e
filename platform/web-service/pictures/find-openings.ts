import cv from "@techstark/opencv-js";
import { LARGEST_LETTER } from "./fill-letters.ts";
import { hold, maskWhere, partsOf, reach, sizeOf, toMatrix } from "./open-cv.ts";

/** How far the colours of an opening may be off those of the ground around the thing, of 255: on even ground less. */
const SAME_COLOUR = 8;
const SAME_EVEN_COLOUR = 4;
/** Between them it's so many times what this part of the ground itself is off at most. */
const UNEVEN = 1.5;
const MOST_GROUND = 0.8;
/** Smaller ones are specks. In pixels. */
const SMALLEST_PRINT = 30;
/** The colours of the ground go on behind the thing as a soft picture of so few pixels. */
const SHRUNK = 8;
const SOFTNESS = 5;

/** What a thing encloses in the colours of the ground around it: masks of its pixels. */
interface Openings {
  /** Where the ground is seen through the thing, as inside of a handle. */
  openings: Uint8Array;
  /** Labels, screens and dials: something is on them, and in the air of an opening nothing hangs. */
  printed: Uint8Array;
}

/**
 * Tells openings from what only has the colour of the ground.
 * @param smooth the picture without its grain
 * @param lit ground without shadows
 * @param ground all that is reached around the thing
 * @param isSoft where no outline is
 */
export function findOpenings(
  smooth: cv.Mat,
  lit: Uint8Array,
  ground: Uint8Array,
  isSoft: Uint8Array,
): Openings {
  const enclosed = findEnclosed(smooth, lit, ground, isSoft);
  const printed = findPrinted(enclosed, smooth.cols);
  const openings = maskWhere(enclosed.length, (at) => enclosed[at] > 0 && printed[at] === 0);
  return { openings, printed };
}

/** What is cut off from the ground, and has its colours. */
function findEnclosed(
  smooth: cv.Mat,
  lit: Uint8Array,
  ground: Uint8Array,
  isSoft: Uint8Array,
): Uint8Array {
  const width = smooth.cols;
  const colours = continueGround(smooth, lit);
  const seen = smooth.data32F;
  const offBy = Float32Array.from(ground, (_, at) => {
    const [red, green, blue] = [3 * at, 3 * at + 1, 3 * at + 2];
    return Math.max(
      Math.abs(seen[red] - colours[red]),
      Math.abs(seen[green] - colours[green]),
      Math.abs(seen[blue] - colours[blue]),
    );
  });
  const ofGround = offBy.filter((_, at) => lit[at] > 0).sort();
  const unevenness = ofGround[Math.floor(MOST_GROUND * ofGround.length)];
  const limit = Math.min(SAME_COLOUR, Math.max(SAME_EVEN_COLOUR, UNEVEN * unevenness));
  const isLikeGround = maskWhere(ground.length, (at) => ground[at] === 0 && offBy[at] <= limit);
  const inside = toMatrix(isLikeGround, width);
  cv.erode(inside, inside, hold(cv.Mat.ones(3, 3, cv.CV_8U)));
  const size = ground.length - sizeOf(ground);
  const { parts, labelAt } = partsOf(inside, 4);
  const large = new Set(
    parts.filter(({ area }) => area >= LARGEST_LETTER * size).map(({ label }) => label),
  );
  const openings = maskWhere(labelAt.length, (at) => large.has(labelAt[at]));
  const free = maskWhere(
    labelAt.length,
    (at) => ground[at] === 0 && (isSoft[at] > 0 || openings[at] > 0),
  );
  return reach(free, openings, width);
}

function findPrinted(enclosed: Uint8Array, width: number): Uint8Array {
  const mask = toMatrix(enclosed, width);
  const { labelAt } = partsOf(mask, 4);
  cv.bitwise_not(mask, mask);
  const rest = partsOf(mask);
  const prints = new Set(
    rest.parts
      .filter(({ isInside, area }) => isInside && area >= SMALLEST_PRINT)
      .map(({ label }) => label),
  );
  const printed = new Set<number>();
  for (let at = width; at < labelAt.length; at++) {
    const above = labelAt[at - width];
    if (above > 0 && prints.has(rest.labelAt[at])) printed.add(above);
  }
  return maskWhere(labelAt.length, (at) => printed.has(labelAt[at]));
}

/** Red, green and blue of each pixel as they would be without the thing. */
function continueGround(smooth: cv.Mat, ground: Uint8Array): Float32Array {
  const { cols: width, rows: height } = smooth;
  const mask = toMatrix(ground, width);
  cv.erode(mask, mask, hold(cv.Mat.ones(3, 3, cv.CV_8U)));
  const seen = hold(new cv.Mat(height, width, cv.CV_32FC3, new cv.Scalar(0, 0, 0)));
  smooth.copyTo(seen, mask);
  const share = hold(new cv.Mat());
  mask.convertTo(share, cv.CV_32F, 1 / 255);
  const small = new cv.Size(Math.ceil(width / SHRUNK), Math.ceil(height / SHRUNK));
  for (const part of [seen, share]) {
    cv.resize(part, part, small, 0, 0, cv.INTER_AREA);
    cv.GaussianBlur(part, part, new cv.Size(0, 0), SOFTNESS);
  }
  const shares = share.data32F;
  const sums = seen.data32F;
  for (const index of sums.keys()) sums[index] /= Math.max(shares[Math.floor(index / 3)], 1e-9);
  cv.resize(seen, seen, new cv.Size(width, height), 0, 0, cv.INTER_LINEAR);
  return seen.data32F.slice();
}
