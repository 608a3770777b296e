import { constants, setPriority } from "node:os";

/**
 * Lets a program work in the background, so that the page keeps its frames. Tests, which wait for the
 * work, set `LUMORA_FULL_PRIORITY`.
 */
export function lowerPriority(pid: number | undefined): void {
  if (pid === undefined || process.env.LUMORA_FULL_PRIORITY) return;
  try {
    setPriority(pid, constants.priority.PRIORITY_LOW);
  } catch {
    // It has ended already.
  }
}
