import type { BitReader } from "#player/base";

/** Reads num_units_in_tick and time_scale. Answers the ticks a second, which are the pictures. */
export function readTickRate(reader: BitReader): number {
  const unitsInTick = reader.readBits(32);
  const timeScale = reader.readBits(32);
  return unitsInTick > 0 ? timeScale / unitsInTick : 0;
}
