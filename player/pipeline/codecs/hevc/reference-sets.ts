import type { BitReader } from "#player/base";

const MAX_SHORT_TERM_SETS = 64;

/**
 * Steps over the count of short-term reference picture sets and the sets: H.265, 7.3.7. Answers
 * whether they stay within the standard's limits.
 */
export function skipShortTermSets(reader: BitReader): boolean {
  const setCount = reader.readUe();
  if (setCount > MAX_SHORT_TERM_SETS) return false;
  let pictures = 0;
  for (let set = 0; set < setCount; set++) {
    if (set > 0 && reader.readFlag()) {
      pictures = skipPredictedSet(reader, pictures);
      continue;
    }
    pictures = reader.readUe() + reader.readUe(); // num_negative_pics, num_positive_pics
    if (2 * pictures > reader.bitsLeft()) return false;
    for (let i = 0; i < pictures; i++) {
      reader.readUe(); // delta_poc_minus1
      reader.skipBits(1); // used_by_curr_pic_flag
    }
  }
  return true;
}

/** A set that is told by its difference from the one before. Answers how many pictures it has. */
function skipPredictedSet(reader: BitReader, picturesBefore: number): number {
  reader.skipBits(1); // delta_rps_sign
  reader.readUe(); // abs_delta_rps_minus1
  let pictures = 0;
  for (let i = 0; i <= picturesBefore; i++) {
    const isUsed = reader.readFlag(); // used_by_curr_pic_flag
    if (isUsed || reader.readFlag()) pictures++; // use_delta_flag
  }
  return pictures;
}
