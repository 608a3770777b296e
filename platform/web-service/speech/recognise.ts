import { mkdir } from "node:fs/promises";
import { availableParallelism } from "node:os";
import { join } from "node:path";
import { createInterface } from "node:readline";
import { fileURLToPath } from "node:url";
import { TaskErrorCode } from "#app/contract";
import { bundleProgram } from "../jobs/bundle-program.ts";
import { JobFailure } from "../jobs/job.ts";
import type { JobTools } from "../jobs/jobs.ts";
import { keepMemory } from "../jobs/keep-memory.ts";
import { ProgramFailure, startProgram } from "../jobs/start-program.ts";
import type { FilmFile } from "../media/open-film.ts";
import { cutSound, readSound, type Sound, type Stretch } from "./sound.ts";
import type { SpokenPiece, SpokenWord } from "./spoken-word.ts";
import { findWordTimes } from "./word-times.ts";

const program = new URL("read-speech.ts", import.meta.url);
/** Made when it is first needed. */
const VOCABULARY = fileURLToPath(new URL("../../../.cache/speech/tokens", import.meta.url));

/** A longer stretch would only take more memory. */
const LONGEST_STRETCH = 180;
/** In a shorter one, the start of the recogniser would take longest. */
const SHORTEST_STRETCH = 30;
/** The exit code of a system without recogniser. */
const NO_RECOGNISER = 3;
/** Of the whole work; the rest is recognising. */
const SOUND_SHARE = 0.05;

/**
 * English speech of a film that has a sound track, word by word.
 * @param part of the film; left out, the whole
 */
export async function recogniseSpeech(
  film: FilmFile,
  tools: JobTools,
  part?: Stretch,
): Promise<SpokenWord[]> {
  const { signal, folder, report } = tools;
  report(0, "ANALYZING");
  const sound = await readSound(film, folder, signal, part);
  report(SOUND_SHARE, "PROCESSING");

  // Some cores are left to the page.
  const processes = Math.max(1, Math.min(4, availableParallelism() - 2));
  const fewest = Math.ceil(sound.duration / LONGEST_STRETCH);
  const most = Math.floor(sound.duration / SHORTEST_STRETCH);
  const stretches = await cutSound(sound, Math.max(1, fewest, Math.min(processes, most)));

  const words: SpokenWord[][] = [];
  const done = stretches.map(() => 0);
  const waiting = stretches.entries();
  const work = async () => {
    for (const [index, stretch] of waiting) {
      const own = { signal, folder: join(folder, String(index)) };
      words[index] = await readStretch(sound, stretch, own, (seconds) => {
        done[index] = seconds;
        const share = done.reduce((sum, one) => sum + one, 0) / sound.duration;
        report(SOUND_SHARE + (1 - SOUND_SHARE) * share);
      });
    }
  };
  await Promise.all(Array.from({ length: processes }, work));
  const before = Math.round(1000 * (part?.start ?? 0));
  return words.flat().map((word) => ({
    ...word,
    begin_time: before + word.begin_time,
    end_time: before + word.end_time,
  }));
}

/**
 * English fits its sound with -8 to -30, and with -37 where somebody with a cold speaks over music. What is heard in
 * another language mostly fits with -43 to -70, but German often as well as English in noise. Names of products make
 * no difference.
 */
const WORST_FIT = -42;

export function soundsLikeEnglish(words: readonly SpokenWord[]): boolean {
  const sum = words.reduce((sum, { fit = 0 }) => sum + fit, 0);
  return sum >= WORST_FIT * words.length;
}

/** @param tell takes the seconds that are done */
async function readStretch(
  sound: Sound,
  { start, end }: Stretch,
  { signal, folder }: Pick<JobTools, "signal" | "folder">,
  tell: (seconds: number) => void,
): Promise<SpokenWord[]> {
  await mkdir(folder);
  const reader = startProgram(
    process.execPath,
    [await bundleProgram(program), sound.path, String(start), String(end), VOCABULARY],
    signal,
    keepMemory,
  );
  const pieces: SpokenPiece[] = [];
  for await (const line of createInterface(reader.stdout)) {
    const piece: SpokenPiece = JSON.parse(line);
    pieces.push(piece);
    tell(piece.end - start);
  }
  await reader.ended.catch((error) => {
    const isMissing = error instanceof ProgramFailure && error.exitCode === NO_RECOGNISER;
    if (!isMissing) throw error;
    console.error(error);
    throw new JobFailure(TaskErrorCode.SPEECH_UNSUPPORTED, "This system has no recogniser");
  });
  const words = await findWordTimes(sound, pieces, folder, signal);
  tell(end - start);
  return words;
}
