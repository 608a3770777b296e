import { EPSILON } from "../vocabulary/tolerances.ts";

/** Keeps numbers that are exactly `EPSILON` apart unequal: in doubles 1.001 - 1 is a little less. */
const ROUNDING = 1e-9;

export function isNumberEqual(a: number, b: number): boolean {
  return Math.abs(a - b) < EPSILON - ROUNDING;
}

/** The upper bound wins when the bounds cross. */
export function clamp(value: number, lower: number, upper: number): number {
  return Math.min(Math.max(value, lower), upper);
}

/** A whole number drawn uniformly from -(2^53 - 1) to 2^53 - 1. */
export function generateRandomId(): number {
  for (;;) {
    const [high = 0, low = 0] = crypto.getRandomValues(new Uint32Array(2));
    const size = (high % 2 ** 21) * 2 ** 32 + low;
    const isNegative = high >= 2 ** 31;
    // Zero has two signs; counting one of them keeps it as likely as any other number.
    if (!isNegative) return size;
    if (size > 0) return -size;
  }
}
