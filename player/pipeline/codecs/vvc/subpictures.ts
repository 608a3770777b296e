import type { BitReader } from "#player/base";

/** Of the highest level: Rec. ITU-T H.266, Table A.2. */
const MAX_SUBPICTURES = 1000;

/** How the picture is divided into independent ones, from sps_num_subpics_minus1 on: 7.3.2.4. */
export function skipSubpictures(
  reader: BitReader,
  width: number,
  height: number,
  ctbSize: number,
): void {
  const count = reader.readUe() + 1;
  if (count > MAX_SUBPICTURES) throw new RangeError(`Too many sub-pictures: ${count}`);
  if (count > 1)
    skipLayout(reader, count, positionBits(width, ctbSize), positionBits(height, ctbSize));
  const idBits = reader.readUe() + 1;
  const hasExplicitIds = reader.readFlag() && reader.readFlag();
  if (hasExplicitIds) reader.skipBits(count * idBits);
}

function skipLayout(reader: BitReader, count: number, xBits: number, yBits: number): void {
  const areIndependent = reader.readFlag();
  const haveSameSize = reader.readFlag();
  for (let i = 0; i < count; i++) {
    if (i === 0 || !haveSameSize) {
      if (i > 0) reader.skipBits(xBits + yBits); // Position
      if (i < count - 1) reader.skipBits(xBits + yBits); // Size
    }
    if (!areIndependent) reader.skipBits(2); // Treated as a picture, filtered across its borders
  }
}

/** A picture that is not wider than one block needs no position, so no bits. */
function positionBits(size: number, ctbSize: number): number {
  return size > ctbSize ? Math.ceil(Math.log2(Math.ceil(size / ctbSize))) : 0;
}
