import cv from "@techstark/opencv-js";
import { bytesOf, hold, type Picture } from "./open-cv.ts";

/** A ground of one colour, as product pictures have it. In photographs it fades towards the edges. */
export interface PlainGround {
  /** Red, green and blue of each pixel, as they would be without the thing. */
  colours: Float32Array;
  /** How far the picture's own colours may be off there, of 255. */
  unevenness: number;
}

/** The margin that tells the ground, in parts of the picture's shorter side. */
const MARGIN = 0.02;
/** So much of the margin has to be plain, but for the lower one, where the thing may be cut off. */
const LEAST_PLAIN = 0.9;
/** How far colours may be off in a plain margin, of 255, but for its grain. */
const MOST_OFF = 12;
/** How often the ground is told anew, without what stood out the last time. */
const TRIES = 4;
const LEAST_UNEVENNESS = 4;

/** The colours of the ground are curved surfaces over the picture: sums of these, by factors of their own. */
const termsAt = (x: number, y: number) => [1, x, y, x * x, x * y, y * y];
const TERM_COUNT = 6;

/** Nothing when the ground isn't plain. */
export function findPlainGround(picture: Picture): PlainGround | undefined {
  const { pixels, width, height } = picture;
  const edge = Math.max(2, Math.round(MARGIN * Math.min(width, height)));
  const places = Array.from({ length: width * height }, (_, at) => at).filter((at) => {
    const [x, y] = [at % width, Math.floor(at / width)];
    return Math.min(x, y, width - 1 - x, height - 1 - y) < edge;
  });
  if (places.length < 2 * TERM_COUNT) return undefined;

  let colours: Float32Array = new Float32Array();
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
  const smooth = withoutGrain(picture, edge);
  const plain = upper.filter((at) => offAt(smooth, colours, at) <= MOST_OFF);
  if (usual > MOST_OFF || plain.length < LEAST_PLAIN * upper.length) return undefined;
  return { colours, unevenness: Math.max(LEAST_UNEVENNESS, 2 * usual) };
}

/** @param size of the areas whose pixels get one colour */
function withoutGrain({ pixels, width, height }: Picture, size: number): Picture {
  const source = hold(new cv.Mat(height, width, cv.CV_8UC4));
  bytesOf(source).set(pixels);
  const smooth = hold(new cv.Mat());
  cv.blur(source, smooth, new cv.Size(size, size));
  return { pixels: bytesOf(smooth), width, height };
}

/** @param factors of red, green and blue for each term */
function paintGround(factors: Float32Array, width: number, height: number): Float32Array {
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
 * @param colours of the ground
 */
export function offAt({ pixels }: Picture, colours: Float32Array, at: number): number {
  let most = 0;
  for (let colour = 0; colour < 3; colour++) {
    most = Math.max(most, Math.abs(pixels[4 * at + colour] - colours[3 * at + colour]));
  }
  return most;
}
