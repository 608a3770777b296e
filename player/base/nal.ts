/** Byte patterns inside and between the NAL units of H.264, HEVC and VVC. */

/**
 * The position of the next start code 00 00 01 that lies wholly between `from` and `end`, or -1.
 * A zero byte in front of it belongs to the start code or to the unit before: the caller decides.
 */
export function findStartCode(bytes: Uint8Array, from = 0, end = bytes.length): number {
  // A byte above 1 at the place of the 01 rules out three positions at once.
  let i = from + 2;
  while (i < end) {
    // This loop alone walks over nearly all of a picture.
    while (i + 9 < end && bytes[i] > 1 && bytes[i + 3] > 1 && bytes[i + 6] > 1) i += 9;
    const byte = bytes[i];
    if (byte > 1) {
      i += 3;
    } else if (byte === 0) {
      i++;
    } else if (bytes[i - 1] === 0 && bytes[i - 2] === 0) {
      return i - 2;
    } else {
      i += 3;
    }
  }
  return -1;
}

/**
 * The unit without its emulation-prevention bytes: every 03 behind two zero bytes goes. Answers
 * the same array when there is none. The first byte, a header, starts no pattern.
 */
export function removeEmulationPrevention(unit: Uint8Array): Uint8Array {
  let at = nextEmulationPrevention(unit, 3);
  if (at < 0) return unit;
  const plain = new Uint8Array(unit.length - 1);
  let length = 0;
  let from = 0;
  while (at >= 0) {
    plain.set(unit.subarray(from, at), length);
    length += at - from;
    from = at + 1;
    at = nextEmulationPrevention(unit, from);
  }
  plain.set(unit.subarray(from), length);
  return plain.subarray(0, length + unit.length - from);
}

/** Undoes `removeEmulationPrevention`. Answers the same array when nothing needs protection. */
export function addEmulationPrevention(unit: Uint8Array): Uint8Array {
  const places: number[] = [];
  let zeros = 0;
  for (let i = 0; i < unit.length; i++) {
    if (zeros >= 2 && unit[i] <= 3) {
      places.push(i);
      zeros = 0;
    }
    zeros = unit[i] === 0 ? zeros + 1 : 0;
  }
  if (places.length === 0) return unit;
  const protectedUnit = new Uint8Array(unit.length + places.length).fill(3);
  let from = 0;
  places.push(unit.length);
  places.forEach((place, added) => {
    protectedUnit.set(unit.subarray(from, place), from + added);
    from = place;
  });
  return protectedUnit;
}

function nextEmulationPrevention(unit: Uint8Array, from: number): number {
  let at = unit.indexOf(3, from);
  while (at >= 0 && (unit[at - 1] !== 0 || unit[at - 2] !== 0)) at = unit.indexOf(3, at + 1);
  return at;
}
