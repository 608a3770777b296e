import { fork } from "node:child_process";
import { once } from "node:events";
import { createRequire } from "node:module";
import { text } from "node:stream/consumers";
import { fileURLToPath, pathToFileURL } from "node:url";
import { keepMemory } from "../jobs/keep-memory.ts";
import { lowerPriority } from "../jobs/lower-priority.ts";
import { apartFromTerminal } from "../jobs/start-program.ts";
import type { Stretch } from "./draw-stretch.ts";

const program = fileURLToPath(new URL("stretch-program.ts", import.meta.url));
const typeScriptLoader = pathToFileURL(createRequire(import.meta.url).resolve("tsx")).href;

/**
 * Draws a stretch in a process of its own, because the service couldn't answer meanwhile. Nothing of it
 * runs any more when this settles.
 * @param report the frames that are drawn
 */
export async function runStretch(
  stretch: Stretch,
  signal: AbortSignal,
  report: (frames: number) => void,
): Promise<void> {
  signal.throwIfAborted();
  const child = fork(program, {
    ...apartFromTerminal,
    execArgv: ["--import", typeScriptLoader],
    env: { ...process.env, ...keepMemory },
    stdio: ["ignore", "ignore", "pipe", "ipc"],
  });
  lowerPriority(child.pid);
  const words = child.stderr && text(child.stderr);
  child.on("message", (frames) => report(Number(frames)));
  const stop = () => child.connected && child.disconnect();
  signal.addEventListener("abort", stop);
  try {
    child.send(stretch);
    // A process that was disconnected never tells that it is closed.
    const [code] = await once(child, "exit");
    signal.throwIfAborted();
    if (code !== 0) throw new Error(`A stretch of the film can't be drawn: ${await words}`);
  } finally {
    signal.removeEventListener("abort", stop);
  }
}
