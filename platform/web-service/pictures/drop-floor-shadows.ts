import cv from "@techstark/opencv-js";
import { bytesOf, hold } from "./open-cv.ts";

/** How light a shadow is where the floor has 1 at the side of the picture. */
const DARKEST = 0.25;
const LIGHTEST = 0.9;
/** How much red, green and blue may differ in that. */
const TINT = 0.12;
/** A shadow lies flat: what is higher, in parts of the picture's height, is a thing of the floor's colour. */
const HIGHEST = 0.08;
/** Pixels across that are seen as one colour: the floor has a grain. */
const AREA = 5;

/** Takes out of a mask what lies at the foot of the thing and is its table or floor, only darker. */
export function dropFloorShadows(thing: Uint8Array, picture: cv.Mat): void {
  const { cols: width, rows: height } = picture;
  const smooth = hold(new cv.Mat());
  cv.blur(picture, smooth, new cv.Size(AREA, AREA));
  const shades = bytesOf(smooth);
  const isShadow = (at: number) => {
    const row = at - (at % width);
    return [row, row + width - 1].some((side) => {
      const lights = [0, 1, 2].map((shade) => shades[3 * at + shade] / shades[3 * side + shade]);
      const [least, most] = [Math.min(...lights), Math.max(...lights)];
      return least > DARKEST && most < LIGHTEST && most - least < TINT;
    });
  };
  for (let x = 0; x < width; x++) {
    let foot = (height - 1) * width + x;
    while (foot >= 0 && thing[foot] === 0) foot -= width;
    let top = foot;
    // The edge of a shadow is nearly as light as the floor.
    while (top >= 0 && thing[top] > 0 && (isShadow(top) || isShadow(top - AREA * width))) {
      top -= width;
    }
    if (foot - top > HIGHEST * height * width) continue;
    for (let at = foot; at > top; at -= width) thing[at] = 0;
  }
}
