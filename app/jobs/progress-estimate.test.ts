/*
 * Checks the estimate as plain values: each function returns a new one, so the tests chain calls
 * and pass elapsed time as a number, without a clock. They cover the limits of the movement, its
 * pace against a steady job, and how the whole is shared out among steps.
 */
import { expect, test } from "vitest";
import { advance, correct, enterStep, progressOfSteps, start, stop } from "./progress-estimate.ts";

const steps = ["listen", "understand", "decide", "make"].map((name) => ({ name, percent: 25 }));
const read = (estimate: ReturnType<typeof start>) =>
  progressOfSteps(estimate, steps).all.map(({ progress }) => Math.round(progress.progress));

test("a job that is held moves on, but never to the end nor back", () => {
  let estimate = correct(start(60_000), 30_000);
  expect(estimate.whole).toBe(50);
  for (let answer = 0; answer < 200; answer++) {
    const before = estimate.whole;
    // 45 s left would mean 25 percent, which is below the 50 already reached, so only the pace
    // changes.
    estimate = correct(advance(estimate, 3000, 30_000), 45_000);
    expect(estimate.whole).toBeGreaterThan(before);
    expect(estimate.whole).toBeLessThan(99.5);
  }
  expect(stop(estimate, false).whole).toBe(estimate.whole);
  expect(stop(estimate, true)).toMatchObject({ whole: 100, residue: 0 });
});

test("a job of a minute is followed minute by second", () => {
  let estimate = start(60_000);
  for (let rest = 57_000; rest > 0; rest -= 3000) {
    estimate = advance(estimate, 3000, 30_000);
    // With 57 s of 60 left, 5 percent is done; the estimate reads about 4.8.
    const done = 100 - rest / 600;
    expect(Math.abs(estimate.whole - done)).toBeLessThan(5);
    estimate = correct(estimate, rest);
  }
});

test("a job without an estimate doesn't run to the end at once", () => {
  // Without a residue the 30 s count: 99 * (1 - exp(-0.1)) is about 9.4.
  expect(advance(correct(start(0), 0), 3000, 30_000).whole).toBeLessThan(15);
});

test("steps fill in their order, and a named one completes those before it", () => {
  expect(read(start(60_000))).toEqual([1, 0, 0, 0]);
  const inThird = enterStep(start(60_000), steps, "decide");
  // The third step begins at 50; it reads 1 rather than 0 because it is under way.
  expect(read(inThird)).toEqual([100, 100, 1, 0]);
  expect(progressOfSteps(inThird, steps).current?.config.name).toBe("decide");
  // The first begins at 0 and the others match no step, so the whole stays at 50.
  for (const name of ["listen", "unknown", undefined]) {
    expect(enterStep(inThird, steps, name)).toEqual(inThird);
  }
  expect(read(stop(inThird, true))).toEqual([100, 100, 100, 100]);
});
