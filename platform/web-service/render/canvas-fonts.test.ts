import { createCanvas } from "@napi-rs/canvas";
import { expect, test } from "vitest";
import { registerFonts } from "./canvas-fonts.ts";

/** Where the ink of a sign lies across its square, 0 to 1. */
function middleOf(sign: string, font: string): number {
  const context = createCanvas(100, 100).getContext("2d");
  context.font = `100px ${font}`;
  context.fillText(sign, 0, 85);
  const { data } = context.getImageData(0, 0, 100, 100);
  let [ink, sum] = [0, 0];
  for (let at = 3; at < data.length; at += 4) {
    ink += data[at] ?? 0;
    sum += (data[at] ?? 0) * ((at >> 2) % 100);
  }
  return sum / ink / 100;
}

// The engine's own test finds the first one in the preview too.
test("an exclamation mark stands left in Chinese and in the middle in Japanese", () => {
  const fonts = registerFonts({});
  expect(middleOf("！", fonts.familyOf(undefined, false, "你好！"))).toBeLessThan(0.35);
  expect(middleOf("！", fonts.familyOf(undefined, false, "こんにちは！"))).toBeCloseTo(0.5, 1);
});
