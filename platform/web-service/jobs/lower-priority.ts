import { constants, setPriority } from "node:os";

/** Leaves the processor to the page, unless `LUMORA_FULL_PRIORITY` says that nobody looks at one. */
export function lowerPriority(pid: number | undefined): void {
  if (pid === undefined || process.env.LUMORA_FULL_PRIORITY) return;
  try {
    setPriority(pid, constants.priority.PRIORITY_LOW);
  } catch {
    // It has ended already.
  }
}
