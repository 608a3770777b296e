import { spawn } from "node:child_process";
import { Readable, type Writable } from "node:stream";
import { endWithService } from "./end-with-service.ts";
import { lowerPriority } from "./lower-priority.ts";

interface Program {
  stdin: Writable;
  stdout: Readable;
  /** What it writes to its fourth file, "pipe:3" for ffmpeg. */
  notes: Readable;
  /** Rejects with a `ProgramFailure` when it ends badly. */
  ended: Promise<void>;
}

/** The end of a program that didn't do what it should. */
export class ProgramFailure extends Error {
  constructor(
    command: string,
    readonly exitCode: number | null,
    words: string,
  ) {
    super(`${command} ended with ${exitCode}: ${words}`);
    this.name = "ProgramFailure";
  }
}

/** Enough for the reason of a failure. */
const MOST_WORDS = 4000;

/**
 * Keeps from a program what the terminal sends to all: ended by Ctrl C before the service stops its job, it
 * would fail the job for good. On Windows it would get a window of its own.
 */
export const apartFromTerminal = { detached: process.platform !== "win32" };

/**
 * Starts a program that works in the background: at low priority, so that the page keeps its frames,
 * and ended by the signal, or with the service. Its output has to be read, or it waits.
 * @param settings for its environment
 */
export function startProgram(
  command: string,
  args: string[],
  signal?: AbortSignal,
  settings: Record<string, string> = {},
): Program {
  const child = spawn(command, args, {
    ...apartFromTerminal,
    signal,
    killSignal: "SIGKILL",
    env: { ...process.env, ...settings },
    stdio: ["pipe", "pipe", "pipe", "pipe"],
  });
  const notes = child.stdio[3];
  if (!(notes instanceof Readable)) throw new Error(`${command} has no fourth file`);
  endWithService(child);
  lowerPriority(child.pid);
  let words = "";
  child.stderr.setEncoding("utf8").on("data", (text) => {
    words = (words + text).slice(-MOST_WORDS);
  });
  // A program that ended early tells so by its end.
  child.stdin.on("error", () => {});
  let failure: Error | undefined;
  child.once("error", (error) => {
    failure = error;
  });
  const ended = new Promise<void>((resolve, reject) => {
    // Also follows an error, and only then has the program let go of its files.
    child.once("close", (code) => {
      if (code === 0 && !failure) resolve();
      else reject(failure ?? new ProgramFailure(command, code, words.trim()));
    });
  });
  // Who reads the output may fail first, and never gets to wait for the end.
  ended.catch(() => {});
  return { stdin: child.stdin, stdout: child.stdout, notes, ended };
}

/** In bytes. A small film may have much to tell. */
const LARGEST_ANSWER = 2 ** 26;

/** Runs a program to its end and answers what it writes. */
export async function askProgram(
  command: string,
  args: string[],
  signal?: AbortSignal,
): Promise<Buffer> {
  const program = startProgram(command, args, signal);
  program.stdin.end();
  const parts: Buffer[] = [];
  let size = 0;
  for await (const part of program.stdout) {
    size += part.length;
    if (size > LARGEST_ANSWER) throw new Error(`${command} tells too much`);
    parts.push(part);
  }
  await program.ended;
  return Buffer.concat(parts);
}

/** Runs a program to its end and answers nothing: for those that write files. */
export async function runProgram(command: string, args: string[], signal: AbortSignal) {
  const program = startProgram(command, args, signal);
  program.stdin.end();
  program.stdout.resume();
  await program.ended;
}
