import { expect, test } from "vitest";
import { exportProgress } from "./export-progress.ts";

test.each([
  [10_000, 10_000, 0],
  [10_000, 2500, 75],
  [10_000, -5, 99],
  [10_000, 12_000, 0],
  [0, 0, 0],
])("of %d ms, %d left are %d %%", (eta_init, eta, progress) => {
  expect(exportProgress({ eta_init, eta })).toBe(progress);
});
