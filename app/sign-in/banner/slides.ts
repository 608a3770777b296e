/** The slide that stands some steps after another one; the first follows the last. */
export function nextSlide(current: number, count: number, steps: number): number {
  return (current + steps + count) % count;
}

/** Steps to move when a drag from `start` ends at `end`, both in pixels. */
export function dragSteps(start: number, end: number): -1 | 0 | 1 {
  const distance = start - end;
  if (Math.abs(distance) <= 50) return 0;
  return distance > 0 ? 1 : -1;
}
