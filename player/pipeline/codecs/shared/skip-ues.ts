import type { BitReader } from "#player/base";

/** Steps over exp-Golomb codes. The count may come from damaged data. */
export function skipUes(reader: BitReader, count: number): void {
  for (let i = 0; i < count && reader.bitsLeft() > 0; i++) reader.readUe();
}
