// Cuts things off a ground of one colour, as product pictures have it. In photographs it fades towards the
// edges, and things throw shadows on it.
import cv from "@techstark/opencv-js";
import { besides, grainAt, hold, partsOf, toMatrix } from "./open-cv.mjs";

/**
 * @typedef {object} Picture
 * @property {Uint8Array} pixels red, green, blue and opacity of each
 * @property {number} width
 * @property {number} height
 */

/**
 * @typedef {object} PlainGround
 * @property {Float32Array} colours red, green and blue of each pixel, as they would be without the thing
 * @property {number} unevenness how far the picture's own colours may be off there, of 255
 */

/** The margin that tells the ground, in parts of the picture's shorter side. */
const MARGIN = 0.02;
/** So much of the margin has to be plain, but for the lower one, where the thing may be cut off. */
const LEAST_PLAIN = 0.9;
/** How far colours may be off in a plain margin, of 255. */
const MOST_OFF = 12;
/** How often the ground is told anew, without what stood out the last time. */
const TRIES = 4;
const LEAST_UNEVENNESS = 4;

/** The colours of the ground are curved surfaces over the picture: sums of these, by factors of their own. */
const termsAt = (/** @type {number} */ x, /** @type {number} */ y) => [
  1,
  x,
  y,
  x * x,
  x * y,
  y * y,
];
const TERM_COUNT = 6;

/**
 * Nothing when the ground isn't plain.
 * @param {Picture} picture
 * @returns {PlainGround | undefined}
 */
export function findPlainGround(picture) {
  const { pixels, width, height } = picture;
  const edge = Math.max(2, Math.round(MARGIN * Math.min(width, height)));
  const places = Array.from({ length: width * height }, (_, at) => at).filter((at) => {
    const [x, y] = [at % width, Math.floor(at / width)];
    return Math.min(x, y, width - 1 - x, height - 1 - y) < edge;
  });
  if (places.length < 2 * TERM_COUNT) return undefined;

  let colours = new Float32Array();
  let usual = 0;
  let even = places;
  for (let round = 0; round < TRIES; round++) {
    const terms = even.map((at) => termsAt((at % width) / width, Math.floor(at / width) / height));
    const wanted = even.flatMap((at) => [...pixels.subarray(4 * at, 4 * at + 3)]);
    const factors = hold(new cv.Mat());
    cv.solve(
      hold(cv.matFromArray(even.length, TERM_COUNT, cv.CV_32F, terms.flat())),
      hold(cv.matFromArray(even.length, 3, cv.CV_32F, wanted)),
      factors,
      cv.DECOMP_SVD,
    );
    colours = paintGround(factors.data32F, width, height);
    const offs = places.map((at) => offAt(picture, colours, at));
    usual = offs.toSorted((a, b) => a - b)[offs.length >> 1];
    even = places.filter((_, index) => offs[index] <= Math.max(LEAST_UNEVENNESS, 3 * usual));
  }
  const upper = places.filter((at) => at < (height - edge) * width);
  const plain = upper.filter((at) => offAt(picture, colours, at) <= Math.max(MOST_OFF, 3 * usual));
  if (usual > MOST_OFF || plain.length < LEAST_PLAIN * upper.length) return undefined;
  return { colours, unevenness: Math.max(LEAST_UNEVENNESS, 2 * usual) };
}

/**
 * @param {Float32Array} factors of red, green and blue for each term
 * @param {number} width
 * @param {number} height
 */
function paintGround(factors, width, height) {
  const colours = new Float32Array(3 * width * height);
  for (let at = 0; at < width * height; at++) {
    const terms = termsAt((at % width) / width, Math.floor(at / width) / height);
    for (let colour = 0; colour < 3; colour++) {
      const shade = terms.reduce((sum, term, index) => sum + term * factors[3 * index + colour], 0);
      colours[3 * at + colour] = Math.min(255, Math.max(0, shade));
    }
  }
  return colours;
}

/**
 * How far a pixel is off the ground, in the colour that differs most.
 * @param {Picture} picture
 * @param {Float32Array} colours of the ground
 * @param {number} at
 */
function offAt({ pixels }, colours, at) {
  let most = 0;
  for (let colour = 0; colour < 3; colour++) {
    most = Math.max(most, Math.abs(pixels[4 * at + colour] - colours[3 * at + colour]));
  }
  return most;
}

/** Compression leaves traces around whatever stands out strongly: so far off, and so wide, in pixels. */
const TRACES = 20;
const TRACE_REACH = 17;
const GRAIN = 4;
const CUTS = 4;
/** `grabCut` sorts the pixels of either side into so many groups, and fails with fewer pixels. */
const COLOUR_GROUPS = 5;

/**
 * Finds what stands out from a plain ground: 255 where the thing is, else 0.
 * @param {Picture} picture
 * @param {PlainGround} ground
 */
export function cutOffGround(picture, ground) {
  const { pixels, width, height } = picture;
  const { colours } = ground;
  const offs = Float32Array.from({ length: width * height }, (_, at) =>
    offAt(picture, colours, at),
  );
  const strong = toMatrix(
    Uint8Array.from(offs, (off) => (off > 3 * TRACES ? 1 : 0)),
    width,
  );
  cv.dilate(strong, strong, hold(cv.Mat.ones(TRACE_REACH, TRACE_REACH, cv.CV_8U)));
  const unevenness = Float32Array.from(strong.data, (isNear) =>
    Math.max(isNear ? TRACES : 0, ground.unevenness),
  );
  const stands = Array.from(offs, (off, at) => off > unevenness[at]);
  const standing = stands.filter(Boolean).length;
  if (standing < COLOUR_GROUPS || stands.length - standing < COLOUR_GROUPS) {
    return new Uint8Array(stands.length);
  }

  // The ground becomes an even grey, with a little grain for its colours to be told by.
  const flat = hold(new cv.Mat(height, width, cv.CV_8UC3));
  flat.data.set(
    Uint8Array.from({ length: 3 * stands.length }, (_, index) => {
      const at = Math.floor(index / 3);
      const off = pixels[4 * at + (index % 3)] - colours[index];
      const clear = Math.sign(off) * Math.max(0, Math.abs(off) - unevenness[at]);
      return 128 + clear / 2 + GRAIN * (grainAt(index) - 0.5);
    }),
  );
  const sides = toMatrix(
    Uint8Array.from(stands, (isThing) => (isThing ? cv.GC_PR_FGD : cv.GC_PR_BGD)),
    width,
  );
  const [groundModel, thingModel] = [new cv.Mat(), new cv.Mat()].map(hold);
  // As for the first picture, or it would be cut otherwise than there.
  cv.setRNGSeed(0);
  const whole = new cv.Rect(0, 0, width, height);
  cv.grabCut(flat, sides, whole, groundModel, thingModel, CUTS, cv.GC_INIT_WITH_MASK);
  // Odd classes are the thing, surely or probably.
  const thing = Uint8Array.from(sides.data, (side) => (side % 2 === 1 ? 255 : 0));
  dropShadows(thing, picture, ground);
  fillPrints(thing, picture, ground);
  return thing;
}

/** How much the colours of a shadow may differ in their light, which is 1 on the ground. */
const TINT = 0.07;
const DARKEST = 0.3;
/**
 * How fast it gets darker from one pixel to the next: a thing begins with a sharper edge. The second is for
 * things as grey as their shadow, whose edges are hardly sharper.
 */
const steepest = [0.03, 0.015];
const NOISE = 0.006;
/** More of what stands out can't be a shadow. */
const LARGEST_SHADOW = 0.7;
/** So much of its outline lies on the ground. Else it is the shaded side of a thing. */
const LEAST_ON_GROUND = 0.5;

/**
 * Takes out of a mask where the ground only gets darker, little by little.
 * @param {Uint8Array} thing
 * @param {Picture} picture
 * @param {PlainGround} ground
 */
function dropShadows(thing, { pixels, width, height }, { colours }) {
  const lights = new Float32Array(thing.length);
  const isGrey = new Uint8Array(thing.length);
  for (const at of thing.keys()) {
    // Beside black, noise would be strong.
    const [red, green, blue] = [0, 1, 2].map(
      (colour) => (pixels[4 * at + colour] + 4) / (colours[3 * at + colour] + 4),
    );
    lights[at] = (red + green + blue) / 3;
    isGrey[at] = Math.max(red, green, blue) - Math.min(red, green, blue) < TINT ? 1 : 0;
  }
  const light = hold(new cv.Mat(height, width, cv.CV_32F));
  light.data32F.set(lights);
  cv.blur(light, light, new cv.Size(3, 3));
  /** Light beside that of the ground, or 0 where the colour is another one. */
  const smooth = Float32Array.from(light.data32F, (value, at) => (isGrey[at] ? value : 0));

  const size = thing.filter((opacity) => opacity > 0).length;
  const box = cv.boundingRect(toMatrix(thing, width));
  for (const step of steepest) {
    const shadow = growShadow(thing, smooth, width, step);
    const { parts, labelAt } = partsOf(toMatrix(shadow, width), 4);
    // It has run into the thing.
    if (parts.some(({ area }) => area > LARGEST_SHADOW * size)) continue;
    const outlines = [0, ...parts].map(() => ({ onGround: 0, onThing: 0 }));
    for (const [at, label] of labelAt.entries()) {
      if (label === 0) continue;
      for (const next of besides(at, width, height)) {
        if (shadow[next] === 0) outlines[label][thing[next] === 0 ? "onGround" : "onThing"]++;
      }
    }
    const shadows = parts.filter(({ label, y }) => {
      const { onGround, onThing } = outlines[label];
      const isAtFoot = y > box.y + box.height / 2;
      return isAtFoot && onGround > LEAST_ON_GROUND * (onGround + onThing);
    });
    const labels = new Set(shadows.map(({ label }) => label));
    for (const [at, label] of labelAt.entries()) if (labels.has(label)) thing[at] = 0;
    return;
  }
}

/**
 * Where one gets from the ground without meeting an edge, or anything lighter.
 * @param {Uint8Array} thing
 * @param {Float32Array} lights
 * @param {number} width
 * @param {number} steepest
 */
function growShadow(thing, lights, width, steepest) {
  const height = thing.length / width;
  const shadow = new Uint8Array(thing.length);
  const reached = [...thing.keys()].filter((at) => thing[at] === 0);
  // It grows while it is walked through.
  for (const at of reached) {
    for (const next of besides(at, width, height)) {
      // Downwards, it would take the light top of a thing for the ground, and its side for a shadow.
      if (next === at + width || thing[next] === 0 || shadow[next] > 0) continue;
      const step = lights[at] - lights[next];
      if (step < -NOISE || step > steepest || lights[next] < DARKEST) continue;
      shadow[next] = 255;
      reached.push(next);
    }
  }
  // Grain leaves gaps.
  const closed = toMatrix(shadow, width);
  const brush = hold(cv.getStructuringElement(cv.MORPH_ELLIPSE, new cv.Size(5, 5)));
  cv.morphologyEx(closed, closed, cv.MORPH_CLOSE, brush);
  return Uint8Array.from(closed.data, (opacity, at) => (thing[at] === 0 ? 0 : opacity));
}

/** How far the colours of an opening are off those of the ground at most, on the average. */
const SAME_COLOUR = 3;
/** How thick a thing is beside an opening at most, in parts of its longer side: as thick as a handle. */
const THICKEST_HANDLE = 0.12;

/**
 * Fills what a mask has left out inside of the thing, such as a white print, but for openings through which
 * the ground is seen.
 * @param {Uint8Array} thing
 * @param {Picture} picture
 * @param {PlainGround} ground
 */
function fillPrints(thing, { pixels, width, height }, { colours }) {
  const mask = toMatrix(thing, width);
  const { width: across, height: down } = cv.boundingRect(mask);
  cv.bitwise_not(mask, mask);
  const { parts, labelAt } = partsOf(mask, 4);
  const enclosed = new Map(
    parts
      .filter(({ x, y, right, bottom }) => x > 0 && y > 0 && right < width && bottom < height)
      .map(({ label, area }) => [label, { area, off: [0, 0, 0], wall: Number.POSITIVE_INFINITY }]),
  );
  if (enclosed.size === 0) return;

  const inside = Uint8Array.from(labelAt, (label) => (label === 0 || enclosed.has(label) ? 1 : 0));
  const distance = hold(new cv.Mat());
  cv.distanceTransform(toMatrix(inside, width), distance, cv.DIST_L2, 3);
  const toOutside = distance.data32F;
  for (const [at, label] of labelAt.entries()) {
    const part = enclosed.get(label);
    if (!part) continue;
    part.wall = Math.min(part.wall, toOutside[at]);
    for (const colour of part.off.keys()) {
      part.off[colour] += (pixels[4 * at + colour] - colours[3 * at + colour]) / part.area;
    }
  }
  const thickest = THICKEST_HANDLE * Math.max(across, down);
  for (const [at, label] of labelAt.entries()) {
    const part = enclosed.get(label);
    if (!part) continue;
    const isOpening =
      part.wall <= thickest && part.off.every((off) => Math.abs(off) <= SAME_COLOUR);
    if (!isOpening) thing[at] = 255;
  }
}
