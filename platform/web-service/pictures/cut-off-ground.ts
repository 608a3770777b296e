import cv from "@techstark/opencv-js";
import { dropShadows } from "./drop-shadows.ts";
import { fillPrints } from "./fill-prints.ts";
import { bytesOf, grainAt, hold, type Picture, toMatrix } from "./open-cv.ts";
import { offAt, type PlainGround } from "./plain-ground.ts";

/** Compression leaves traces around whatever stands out strongly: so far off, and so wide, in pixels. */
const TRACES = 20;
const TRACE_REACH = 17;
const GRAIN = 4;
const CUTS = 4;
/** `grabCut` sorts the pixels of either side into so many groups, and fails with fewer pixels. */
const COLOUR_GROUPS = 5;

/** Finds what stands out from a plain ground: 255 where the thing is, else 0. */
export function cutOffGround(picture: Picture, ground: PlainGround): Uint8Array {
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
  const unevenness = Float32Array.from(bytesOf(strong), (isNear) =>
    Math.max(isNear ? TRACES : 0, ground.unevenness),
  );
  const stands = Array.from(offs, (off, at) => off > unevenness[at]);
  const standing = stands.filter(Boolean).length;
  if (standing < COLOUR_GROUPS || stands.length - standing < COLOUR_GROUPS) {
    return new Uint8Array(stands.length);
  }

  // The ground becomes an even grey, with a little grain for its colours to be told by.
  const flat = hold(new cv.Mat(height, width, cv.CV_8UC3));
  bytesOf(flat).set(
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
  const thing = Uint8Array.from(bytesOf(sides), (side) => (side % 2 === 1 ? 255 : 0));
  dropShadows(thing, picture, ground);
  fillPrints(thing, picture, ground);
  return thing;
}
