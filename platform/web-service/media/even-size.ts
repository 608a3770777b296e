import type { Size } from "#draft";

/** A size at a scale, in the even numbers that encoders take. */
export function evenSize({ width, height }: Size, scale: number): Size {
  const even = (length: number) => Math.max(2, 2 * Math.round((length * scale) / 2));
  return { width: even(width), height: even(height) };
}
