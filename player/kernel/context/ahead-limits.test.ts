import { expect, test } from "vitest";
import { aheadLimitsFor } from "./ahead-limits.ts";

/** It takes some seconds to notice that the network is back, and for the next media to come. */
const LONG_BREAK_SEC = 20 + 3;

test.each([
  ["media of unknown rate", 0, 30],
  ["a film", 4000, 30],
  ["a very large film", 40_000, 20],
  ["media that no buffer holds for long", 400_000, 16],
])("%s: loaded so far ahead", (_, kbits, sec) => {
  const { max, recover } = aheadLimitsFor(kbits);
  expect(max).toBe(sec);
  if (kbits <= 25_000) expect(recover).toBeGreaterThan(LONG_BREAK_SEC);
  // 100 MB, unless that were too little to play on.
  if (max > 16) expect((max * kbits) / 8).toBeLessThanOrEqual(100_000);
});
