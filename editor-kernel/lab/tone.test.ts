import { expect, test } from "vitest";
import { clicksOf, silencesOf } from "./tone.ts";

const sampleRate = 48_000;
/** A second of the tone with changes, after a silence. */
const tone = (gain: (second: number) => number) => ({
  sampleRate,
  samples: Array.from({ length: sampleRate + 480 }, (_, index) => {
    const time = index / sampleRate - 0.01;
    return time < 0 ? 0 : 0.125 * gain(time) * Math.sin(2 * Math.PI * 440 * time);
  }),
});

test("a steady tone has no faults; a gap is a silence with two clicks", () => {
  const whole = tone(() => 1);
  expect([silencesOf(whole), clicksOf(whole)]).toEqual([[], []]);
  const cut = tone((second) => (second > 0.3003 && second < 0.3203 ? 0 : 1));
  expect(silencesOf(cut)).toEqual([
    { end: expect.closeTo(0.33), milliseconds: expect.closeTo(20, 0) },
  ]);
  expect(clicksOf(cut)).toEqual([expect.closeTo(0.31), expect.closeTo(0.33)]);
});

test("a volume that changes within milliseconds is no fault", () => {
  const faded = tone((second) => 1 - Math.min(0.8, Math.max(0, second - 0.5) * 200));
  expect([silencesOf(faded), clicksOf(faded)]).toEqual([[], []]);
});
