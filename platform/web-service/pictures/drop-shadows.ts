import cv from "@techstark/opencv-js";
import { besides, bytesOf, hold, type Picture, partsOf, toMatrix } from "./open-cv.ts";
import type { PlainGround } from "./plain-ground.ts";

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

/** Takes out of a mask where the ground only gets darker, little by little. */
export function dropShadows(
  thing: Uint8Array,
  { pixels, width, height }: Picture,
  { colours }: PlainGround,
): void {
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

/** Where one gets from the ground without meeting an edge, or anything lighter. */
function growShadow(
  thing: Uint8Array,
  lights: Float32Array,
  width: number,
  steepest: number,
): Uint8Array {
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
  return Uint8Array.from(bytesOf(closed), (opacity, at) => (thing[at] === 0 ? 0 : opacity));
}
