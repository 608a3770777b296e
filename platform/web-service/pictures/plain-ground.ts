import cv from "@techstark/opencv-js";
import { bytesOf, cutByColours, hold, maskWhere, partsOf, reach, toMatrix } from "./open-cv.ts";

/** Smooths the grain of a photograph away, in pixels. */
const GRAIN_SIZE = 5;
/**
 * How much colours change from one pixel to the next, of 255: by more where a thing begins, by less where light
 * falls on the ground. Shadows are between them, and lie beside the ground.
 */
const LIGHT = 2.5;
const SHADOW = 5;
/** More of what stands out can't be a shadow. */
const LARGEST_SHADOW = 0.7;
/** Outlines have gaps: no narrower one is passed, in pixels. */
const GAP = 7;
/** So much of the upper and outer edges has to be ground. Below, the thing may be cut off. */
const LEAST_PLAIN = 0.8;
/** How far the colours of an opening may be off those of the ground around the thing, of 255. */
const SAME_COLOUR = 4;
/** On unevenly lit ground it's more: so many times what this part of the ground itself is off at most. */
const UNEVEN = 1.5;
const MOST_GROUND = 0.8;
/** Smaller openings are letters. In parts of the thing. */
const LARGEST_LETTER = 0.01;
/** Smaller ones are specks. In pixels. */
const SMALLEST_PRINT = 30;
/** The colours of the ground go on behind the thing as a soft picture of so few pixels. */
const SHRUNK = 8;
const SOFTNESS = 5;
const ROUNDS = 3;

/**
 * Cuts out what stands before a plain ground, however light falls on it: 255 where the thing is, else 0. Nothing
 * where the ground isn't plain, nor where somebody stands before it who is better told by the model.
 * @param isPerson what is no ground, though its colours may be the same
 * @param isClear whether the model has no doubt of that
 */
export function cutOffPlainGround(
  picture: cv.Mat,
  isPerson: Uint8Array,
  isClear: boolean,
): Uint8Array | undefined {
  const width = picture.cols;
  const smooth = hold(new cv.Mat());
  picture.convertTo(smooth, cv.CV_32F);
  cv.GaussianBlur(smooth, smooth, new cv.Size(GRAIN_SIZE, GRAIN_SIZE), 0);
  const steps = stepsOf(smooth);

  const even = findEvenGround(steps, width);
  const lit = maskWhere(even.length, (at) => even[at] > 0 && isPerson[at] === 0);
  const edge = maskWhere(lit.length, (at) => isOuterEdge(at, width));
  const plain = maskWhere(lit.length, (at) => edge[at] > 0 && lit[at] > 0);
  if (sizeOf(plain) < LEAST_PLAIN * sizeOf(edge)) return undefined;

  const isSoft = maskWhere(steps.length, (at) => steps[at] < SHADOW);
  const free = maskWhere(
    steps.length,
    (at) => lit[at] > 0 || (isSoft[at] > 0 && isPerson[at] === 0),
  );
  const shaded = reach(free, lit, width);
  const standing = lit.length - sizeOf(lit);
  const hasRunOver = sizeOf(shaded) - sizeOf(lit) > LARGEST_SHADOW * standing;
  const ground = hasRunOver ? lit : shaded;
  const likeGround = findOpenings(smooth, lit, ground, isSoft);
  const printed = findPrinted(likeGround, width);
  const openings = maskWhere(lit.length, (at) => likeGround[at] > 0 && printed[at] === 0);
  // Of a thing with openings, the model sees no more than the outline.
  const isSolid = openings.every((side) => side === 0);
  if (isSolid && isClear) return undefined;
  const classes = ground.map((side, at) => {
    if (lit[at] > 0 || openings[at] > 0) return cv.GC_BGD;
    if (printed[at] > 0 || (isPerson[at] > 0 && isSolid)) return cv.GC_FGD;
    return side > 0 ? cv.GC_PR_BGD : cv.GC_PR_FGD;
  });
  return cutByColours(picture, classes, ROUNDS);
}

const sizeOf = (mask: Uint8Array) => mask.reduce((size, side) => size + (side > 0 ? 1 : 0), 0);

/** How much the colour that changes most does so from each pixel to those beside and below it. */
function stepsOf(smooth: cv.Mat): Float32Array {
  const { cols: width, rows: height } = smooth;
  const colours = smooth.data32F;
  const steps = new Float32Array(width * height);
  for (const at of steps.keys()) {
    const beside = at % width < width - 1 ? at + 1 : at;
    const below = at + width < steps.length ? at + width : at;
    for (let colour = 0; colour < 3; colour++) {
      const own = colours[3 * at + colour];
      steps[at] = Math.max(
        steps[at],
        Math.abs(own - colours[3 * beside + colour]),
        Math.abs(own - colours[3 * below + colour]),
      );
    }
  }
  return steps;
}

const isOuterEdge = (at: number, width: number) =>
  at < width || at % width === 0 || at % width === width - 1;

/** All that one reaches from the upper and outer edges without crossing an outline. */
function findEvenGround(steps: Float32Array, width: number): Uint8Array {
  const brush = hold(cv.getStructuringElement(cv.MORPH_ELLIPSE, new cv.Size(GAP, GAP)));
  const outlines = maskWhere(steps.length, (at) => steps[at] > LIGHT);
  const walls = toMatrix(outlines, width);
  cv.dilate(walls, walls, brush);
  const isWall = bytesOf(walls).slice();
  const free = maskWhere(steps.length, (at) => isWall[at] === 0);
  const edges = maskWhere(steps.length, (at) => isWall[at] === 0 && isOuterEdge(at, width));
  const ground = toMatrix(reach(free, edges, width), width);
  cv.dilate(ground, ground, brush);
  const isGround = bytesOf(ground);
  return maskWhere(steps.length, (at) => isGround[at] > 0 && outlines[at] === 0);
}

/** Where the ground seems to be seen through the thing, as inside of a handle. */
function findOpenings(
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
  const limit = Math.max(SAME_COLOUR, UNEVEN * unevenness);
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

/** Which openings are a label, a screen or a dial in the colour of the ground: in the air of others nothing hangs. */
function findPrinted(openings: Uint8Array, width: number): Uint8Array {
  const mask = toMatrix(openings, width);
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
