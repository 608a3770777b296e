import { BLUR_REACH } from "#platform/render-engine/drawing";
import type { Pixels } from "./pixels.ts";

/** Blurs a picture across or down; its edges go on beyond it. The engine's shader does the same sum. */
export function blur(
  { width, height, data }: Pixels,
  direction: "across" | "down",
  deviation: number,
): Uint8ClampedArray {
  const weights = Array.from({ length: 2 * BLUR_REACH + 1 }, (_, index) =>
    Math.exp(-0.5 * ((index - BLUR_REACH) / deviation) ** 2),
  );
  const total = weights.reduce((sum, weight) => sum + weight, 0);
  const blurred = new Uint8ClampedArray(data.length);
  // Lines run in the direction of the blur.
  const [length, lines] = direction === "across" ? [width, height] : [height, width];
  const [step, lineStep] = direction === "across" ? [4, width * 4] : [width * 4, 4];
  for (let line = 0; line < lines; line++) {
    const start = line * lineStep;
    for (let at = 0; at < length; at++) {
      let [red, green, blue, opacity] = [0, 0, 0, 0];
      for (let index = 0; index < weights.length; index++) {
        const place = Math.min(length - 1, Math.max(0, at + index - BLUR_REACH));
        const from = start + place * step;
        // A see-through pixel has no colour to give.
        const weight = (weights[index] ?? 0) * (data[from + 3] ?? 0);
        red += weight * (data[from] ?? 0);
        green += weight * (data[from + 1] ?? 0);
        blue += weight * (data[from + 2] ?? 0);
        opacity += weight;
      }
      const to = start + at * step;
      if (opacity === 0) continue;
      blurred[to] = red / opacity;
      blurred[to + 1] = green / opacity;
      blurred[to + 2] = blue / opacity;
      blurred[to + 3] = opacity / total;
    }
  }
  return blurred;
}
