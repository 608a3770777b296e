import cv from "@techstark/opencv-js";
import { findOpenings } from "./find-openings.ts";
import {
  bytesOf,
  cutByColours,
  hold,
  maskWhere,
  partsOf,
  reach,
  sizeOf,
  toMatrix,
} from "./open-cv.ts";

/** Smooths the grain of a photograph away, in pixels. */
const GRAIN_SIZE = 5;
/**
 * How much colours change from one pixel to the next, of 255: by more where a thing begins, by less where light
 * falls on the ground. Shadows are between them, and lie beside the ground.
 */
const LIGHT = 2.5;
const SHADOW = 5;
/** Where pale things begin they change by less, but by more than the grain of the ground does nearly everywhere. */
const FAINT = 0.7;
const MOST_GRAIN = 0.985;
/** Of what stands out. More of it, floors aside, is pale parts of a thing. */
const LARGEST_SHADOW = 0.15;
/** Outlines have gaps: no narrower one is passed, in pixels. */
const GAP = 7;
/** So much of the upper and outer edges has to be ground. Below, the thing may be cut off. */
const LEAST_PLAIN = 0.8;
const ROUNDS = 3;
/** Of what is outlined. Where its colours leave less, they are those of the ground, and don't tell. */
const LEAST_LEFT = 0.25;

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
  const reached = reach(free, lit, width);
  const standing = lit.length - sizeOf(lit);
  const shaded = maskWhere(lit.length, (at) => reached[at] > 0 && lit[at] === 0);
  const { parts } = partsOf(toMatrix(shaded, width), 4);
  // A floor, or the sea, goes on to both sides, but not above.
  const shadows = parts.filter(({ x, y, right }) => x > 0 || right < width || y === 0);
  const shadowSize = shadows.reduce((size, { area }) => size + area, 0);
  const hasRunOver = shadowSize > LARGEST_SHADOW * standing;
  const ground = hasRunOver ? lit : reached;
  const { openings, printed } = findOpenings(smooth, lit, ground, isSoft);
  // Of a thing with openings, the model sees no more than the outline.
  const isSolid = openings.every((side) => side === 0);
  if (isSolid && isClear) return undefined;
  const classes = ground.map((side, at) => {
    if (lit[at] > 0 || openings[at] > 0) return cv.GC_BGD;
    if (printed[at] > 0 || (isPerson[at] > 0 && isSolid)) return cv.GC_FGD;
    return side > 0 ? cv.GC_PR_BGD : cv.GC_PR_FGD;
  });
  const thing = cutByColours(picture, classes, ROUNDS);
  const outlined = maskWhere(
    classes.length,
    (at) => classes[at] === cv.GC_FGD || classes[at] === cv.GC_PR_FGD,
  );
  return sizeOf(thing) < LEAST_LEFT * sizeOf(outlined) ? outlined : thing;
}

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
  const outlines = findOutlines(steps, width, brush);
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

function findOutlines(steps: Float32Array, width: number, brush: cv.Mat): Uint8Array {
  const grain = steps.filter((_, at) => isOuterEdge(at, width)).sort();
  const faint = Math.max(FAINT, grain[Math.floor(MOST_GRAIN * grain.length)]);
  // Outlines are narrow. Wider changes are light and shadows, and are taken away.
  const narrow = hold(new cv.Mat(steps.length / width, width, cv.CV_32F));
  narrow.data32F.set(steps);
  cv.morphologyEx(narrow, narrow, cv.MORPH_TOPHAT, brush);
  const narrowSteps = narrow.data32F;
  return maskWhere(steps.length, (at) => steps[at] > LIGHT || narrowSteps[at] > faint);
}
