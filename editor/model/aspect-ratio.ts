import type { Rational } from "#draft";

export interface AspectRatio extends Rational {
  num: number;
  den: number;
}

/** The ratio of a frame in the smallest whole numbers: 16 and 9 for 1920 by 1080. */
export function getAspect(width: number, height: number): AspectRatio {
  const divisor = commonDivisor(Math.round(width), Math.round(height)) || 1;
  return { num: Math.round(width) / divisor, den: Math.round(height) / divisor };
}

function commonDivisor(a: number, b: number): number {
  return b === 0 ? a : commonDivisor(b, a % b);
}
