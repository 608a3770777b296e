import { expect, test } from "vitest";
import { gainAt, gainCurve, silentFrom, silentUntil } from "./gain-curve.ts";

/** Gains of a span that begins at 100 s, at times after that. */
function gains(duration: number, fadeIn: number, fadeOut: number, times: number[]) {
  const effects = { volume: 0.5, fadeInDuration: fadeIn, fadeOutDuration: fadeOut };
  const curve = gainCurve([{ refId: "1", start: 100, end: 100 + duration }], () => effects);
  return times.map((time) => Number(gainAt(curve, 100 + time).toFixed(2)));
}

test("a sound rises and falls as long as the draft says", () => {
  expect(gains(10, 2, 3, [0, 1, 2, 7, 8.5, 9.999])).toEqual([0, 0.25, 0.5, 0.5, 0.25, 0]);
  expect(gains(3, 2, 2, [0.75, 1.5, 2.25])).toEqual([0.25, 0.5, 0.25]);
  expect(gains(10, 0, 0, [-0.1, 0.01, 9.99, 10.01])).toEqual([0, 0.5, 0.5, 0]);
  expect(gains(10, 60, 0, [5, 9.99])).toEqual([0.25, 0.5]);
});

test("spans that follow each other keep their own volumes, and change over without a click", () => {
  const volumes: Record<string, number> = { a: 1, b: 1, c: 0.2 };
  const spans = [..."abc"].map((refId, index) => ({ refId, start: index, end: index + 1 }));
  const curve = gainCurve(spans, (refId) => ({
    volume: volumes[refId] ?? 0,
    fadeInDuration: 0,
    fadeOutDuration: 0,
  }));
  expect(curve.map(({ time, gain }) => [time, gain])).toEqual([
    [0, 0],
    [0.005, 1],
    [2, 1],
    [2.005, 0.2],
    [3, 0.2],
    [3.005, 0],
  ]);
  const late = silentUntil(curve, 1.5);
  expect([1.4, 1.51, 2.5].map((time) => gainAt(late, time))).toEqual([0, 1, 0.2]);
  const short = silentFrom(curve, 1.5);
  expect([1.4, 1.51, 2.5].map((time) => gainAt(short, time))).toEqual([1, 0, 0]);
});
