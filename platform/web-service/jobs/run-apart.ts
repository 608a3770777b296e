import { fork, type Serializable } from "node:child_process";
import { once } from "node:events";
import { basename } from "node:path";
import { text } from "node:stream/consumers";
import { endWithService } from "./end-with-service.ts";
import { keepMemory } from "./keep-memory.ts";
import { lowerPriority } from "./lower-priority.ts";
import { apartFromTerminal } from "./start-program.ts";

/**
 * Does work in a process of its own, because the service couldn't answer meanwhile. Nothing of it runs any
 * more when this settles.
 * @param program a script that calls `workApart`, see `bundleProgram`
 * @param hear takes what the process tells, and may reply; where it fails, the process is stopped
 */
export async function runApart<News>(
  program: string,
  told: Serializable,
  signal: AbortSignal,
  hear: (news: News, reply: (answer: Serializable) => void) => void | Promise<void>,
): Promise<void> {
  signal.throwIfAborted();
  const child = fork(program, {
    ...apartFromTerminal,
    execArgv: [],
    env: { ...process.env, ...keepMemory },
    stdio: ["ignore", "ignore", "pipe", "ipc"],
  });
  endWithService(child);
  lowerPriority(child.pid);
  const words = child.stderr && text(child.stderr);
  const send = (message: Serializable) => {
    // A process that can't take it tells so by its end.
    if (child.connected) child.send(message, () => {});
  };
  const stop = () => child.connected && child.disconnect();
  const failures: unknown[] = [];
  child.on("message", async (news: News) => {
    try {
      await hear(news, send);
    } catch (error) {
      failures.push(error);
      stop();
    }
  });
  signal.addEventListener("abort", stop);
  try {
    send(told);
    // What it told last may be read after its end, but before the connection's.
    const [[code, killer]] = await Promise.all([once(child, "exit"), once(child, "disconnect")]);
    signal.throwIfAborted();
    if (failures.length > 0) throw failures[0];
    if (code !== 0) {
      throw new Error(`${basename(program)} ended with ${code ?? killer}: ${await words}`);
    }
  } finally {
    signal.removeEventListener("abort", stop);
  }
}
