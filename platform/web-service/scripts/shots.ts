import type { Size } from "#draft";
import { takeInTurn } from "./take-in-turn.ts";

/** A film or a picture that is shown. */
export interface Material extends Size {
  address: string;
  /** In seconds; 0 for a picture. */
  duration: number;
}

interface Shot {
  material: Material;
  /** In seconds of the film, as the length. */
  start: number;
  length: number;
  /** Second of the material. */
  from: number;
}

/** The picture changes at least this often, and not faster than this, in seconds. */
const LONGEST = 4;
export const SHORTEST_SHOT = 1;
/** Sums of times may be off by this. */
const TIME_ERROR = 1e-6;

/**
 * Shows the materials in turn, each film going on where it was left. The picture changes with the
 * sentences, whose lengths are given, and within long ones.
 */
export function chooseShots(sentences: readonly number[], materials: readonly Material[]): Shot[] {
  const shots: Shot[] = [];
  const ends = new Map<Material, number>();
  const turns = takeInTurn(materials);
  let start = 0;
  for (const length of cutLongest(sentences, materials.length)) {
    const end = start + length;
    while (end - start > TIME_ERROR) {
      const material = turns.next().value;
      const { duration } = material;
      // A film shorter than the shot makes room for the next one.
      const shown = Math.min(end - start, duration || end - start);
      const last = ends.get(material) ?? 0;
      const from = last + shown > duration ? 0 : last;
      ends.set(material, from + shown);
      shots.push({ material, start, length: shown, from });
      start += shown;
    }
  }
  return shots;
}

/** Halves the longest part until none is too long and there is one for each material. */
function cutLongest(parts: readonly number[], count: number): readonly number[] {
  const most = Math.max(0, ...parts);
  const areEnough = parts.length >= count || most < 2 * SHORTEST_SHOT;
  if (most <= LONGEST && areEnough) return parts;
  const index = parts.indexOf(most);
  return cutLongest(parts.toSpliced(index, 1, most / 2, most / 2), count);
}
