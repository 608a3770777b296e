/** Copies of the bytes that are cut short, or have some bits turned over: the same on every run. */
export function* damagedCopies(bytes: Uint8Array, count: number): Generator<Uint8Array> {
  let seed = 1;
  const random = (limit: number) => {
    seed = (seed * 48271) % 0x7fffffff;
    return seed % limit;
  };
  for (let length = 0; length < bytes.length; length++) yield bytes.slice(0, length);
  for (let i = 0; i < count; i++) {
    const copy = bytes.slice();
    for (let flips = random(8); flips >= 0; flips--) copy[random(copy.length)] ^= 1 << random(8);
    // A run of zeros makes codes of any length.
    if (i % 4 === 0) copy.fill(0, random(copy.length), random(copy.length));
    yield copy;
  }
}
