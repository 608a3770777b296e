import { expect, test } from "vitest";
import { samplesToSeconds } from "./samples.ts";

test("turns sample times into seconds, none below zero", () => {
  const sample = { dts: -30, cts: 90, pts: 60, originDTS: 45, originPTS: 135 };
  const samples = [{ ...sample, units: [], key: true, size: 0 }];
  expect(samplesToSeconds(samples, 90)).toBe(samples);
  expect(samples[0]).toMatchObject({ dts: 0, cts: 1, pts: 1, originDTS: 0.5, originPTS: 135 });
});
