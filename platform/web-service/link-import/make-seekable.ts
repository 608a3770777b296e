import { createReadStream } from "node:fs";
import { ProgramFailure, runProgram } from "../jobs/start-program.ts";
import { probe } from "../media/probe.ts";
import { safeFormats } from "../media/safe-formats.ts";
import type { FileStore, StoredFile } from "../object-storage/file-store.ts";

/** Containers without an index, in ffmpeg's words. */
const STREAMS = /^(flv|mpegts|mpeg)$/;

/**
 * Puts a recorded stream into a Matroska file, with its pictures and sound as they are: a seek in the
 * stream misses key pictures, and the sound behind the last picture. Answers any other film as it is,
 * and one that takes too long.
 */
export async function makeSeekable(
  film: StoredFile,
  files: FileStore,
  signal: AbortSignal,
): Promise<StoredFile> {
  const copy = `${film.name}.mkv`;
  try {
    if (!(await isStream(files.pathOf(film.name), signal))) return film;
    await runProgram(
      "ffmpeg",
      [
        "-v",
        "error",
        "-nostdin",
        ...safeFormats,
        "-fflags",
        "+genpts",
        "-i",
        files.pathOf(film.name),
        "-map",
        "0:V:0",
        "-map",
        "0:a:0?",
        "-c",
        "copy",
        files.pathOf(copy),
      ],
      signal,
    );
    const stored = await files.receive(createReadStream(files.pathOf(copy)));
    await files.remove([film.name]);
    return stored;
  } catch (error) {
    if (error instanceof ProgramFailure || signal.aborted) return film;
    await files.remove([film.name]);
    throw error;
  } finally {
    await files.remove([copy]);
  }
}

/** What a browser recorded is in Matroska, where only a finished film tells its length. */
async function isStream(path: string, signal: AbortSignal): Promise<boolean> {
  const { container, duration } = await probe(path, signal);
  return STREAMS.test(container) || (container.includes("matroska") && duration === 0);
}
