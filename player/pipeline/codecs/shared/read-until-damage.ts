/**
 * Runs the parser of a parameter set. Damaged data may hold a code that fits no number, or a count
 * beyond all limits: the parser ends there, and its record stays filled as far as it got.
 */
export function readUntilDamage(read: () => void): void {
  try {
    read();
  } catch (error) {
    if (!(error instanceof RangeError)) throw error;
  }
}
