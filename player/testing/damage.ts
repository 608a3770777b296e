/**
 * A copy of the bytes that is cut short, has bits turned over, sizes blown up, or parts wiped,
 * doubled or left out. A seed always gives the same damage.
 */
export function damagedCopy(bytes: Uint8Array, seed: number): Uint8Array<ArrayBuffer> {
  // Numerical Recipes' generator: its high bits are random enough.
  let state = (seed * 2654435761) >>> 0;
  const random = (limit: number) => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return Math.floor((state / 2 ** 32) * limit);
  };
  // Headers and tables lie at either end, and what they say leads furthest.
  const place = (length: number) => {
    const near = random(Math.min(length, 4096));
    return [near, length - 1 - near, random(length), random(length)][random(4)];
  };

  let copy = new Uint8Array(bytes);
  for (let damages = random(4); damages >= 0 && copy.length > 0; damages--) {
    const at = place(copy.length);
    const length = random(Math.min(copy.length - at, 2000));
    switch (random(7)) {
      case 0:
        copy = copy.slice(0, at);
        break;
      case 1:
        copy.fill(255 * random(2), at, at + length);
        break;
      case 2:
        copy.fill([0, 127, 255][random(3)], at, at + 4);
        break;
      case 3:
        copy.copyWithin(at, at + length);
        break;
      case 4:
        copy.copyWithin(at + length, at);
        break;
      default:
        for (let flips = random(8); flips >= 0; flips--) copy[place(copy.length)] ^= 1 << random(8);
    }
  }
  return copy;
}

/** So many damaged copies, the same on every run. */
export function* damagedCopies(bytes: Uint8Array, count: number): Generator<Uint8Array> {
  for (let seed = 0; seed < count; seed++) yield damagedCopy(bytes, seed);
}
