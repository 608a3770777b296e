import { writeFileSync } from "node:fs";
import { writeFile } from "node:fs/promises";
import { constants, setPriority } from "node:os";
import { setTimeout as pause } from "node:timers/promises";

const { PRIORITY_LOW, PRIORITY_BELOW_NORMAL } = constants.priority;

/**
 * Lets a program work in the background, so that the page keeps its frames and the service answers. Where memory
 * runs out, it ends before they do. Tests, which wait for the work, set `LUMORA_FULL_PRIORITY`.
 */
export function lowerPriority(pid: number | undefined): void {
  if (pid === undefined || process.env.LUMORA_FULL_PRIORITY) return;
  void lowerSession(pid);
  try {
    setPriority(pid, PRIORITY_LOW);
    writeFileSync(`/proc/${pid}/oom_score_adj`, "1000");
  } catch {
    // It has ended already, or this isn't Linux.
  }
}

/**
 * Linux shares the processors among sessions first, and the priority of a program counts in its own only. The
 * program has to lead one, see `apartFromTerminal`. With the lowest priority it would stand still beside busy ones.
 */
async function lowerSession(pid: number): Promise<void> {
  try {
    await writeFile(`/proc/${pid}/autogroup`, String(PRIORITY_BELOW_NORMAL));
  } catch (error) {
    // The system takes one in a tenth of a second. Elsewhere there are no such groups.
    if (!(error instanceof Error && "code" in error && error.code === "EAGAIN")) return;
    await pause(100, undefined, { ref: false });
    await lowerSession(pid);
  }
}
