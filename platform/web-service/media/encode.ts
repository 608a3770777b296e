import { pipeline } from "node:stream/promises";
import { startProgram } from "../jobs/start-program.ts";

/** Writes a file with ffmpeg out of raw frames or samples. The source goes on when ffmpeg has taken a part. */
export async function encode(
  source: AsyncIterable<Uint8Array> | Iterable<Uint8Array>,
  args: string[],
  signal: AbortSignal,
): Promise<void> {
  const { stdin, stdout, ended } = startProgram("ffmpeg", ["-v", "error", ...args], signal);
  stdout.resume();
  try {
    await pipeline(source, stdin);
  } catch (error) {
    await ended; // A program that failed says more about the reason.
    throw error;
  }
  await ended;
}
