import { open, stat } from "node:fs/promises";
import { join } from "node:path";
import { runProgram } from "../jobs/start-program.ts";
import { LONGEST_FILM } from "../media/media-facts.ts";
import { type FilmFile, openFilm } from "../media/open-film.ts";
import { refusingUnreadable } from "../media/refusing-unreadable.ts";
import { SOUND_IN_STEP } from "../media/sound-in-step.ts";

/** What recogniser and word times expect: one channel, 16 bits for each sample. */
export const SAMPLE_RATE = 16_000;
const BYTES_PER_SAMPLE = 2;

/** The sound of a film as plain samples in a file, so that several programs can read parts of it. */
export interface Sound {
  path: string;
  /** In seconds. */
  duration: number;
}

/** Times are in seconds of the film. */
export interface Stretch {
  start: number;
  end: number;
}

/** @param part of the film; left out, the whole. The sound begins with it. */
export async function readSound(
  film: FilmFile,
  folder: string,
  signal: AbortSignal,
  { start, end }: Stretch = { start: 0, end: LONGEST_FILM },
): Promise<Sound> {
  const path = join(folder, "sound.raw");
  const reading = runProgram(
    "ffmpeg",
    [
      "-v",
      "error",
      "-nostdin",
      ...openFilm(film, start, end - start),
      "-t",
      String(end - start),
      "-map",
      "0:a:0",
      "-af",
      SOUND_IN_STEP,
      "-ac",
      "1",
      "-ar",
      String(SAMPLE_RATE),
      "-f",
      "s16le",
      path,
    ],
    signal,
  );
  await refusingUnreadable(reading);
  const { size } = await stat(path);
  return { path, duration: size / BYTES_PER_SAMPLE / SAMPLE_RATE };
}

/** How far from the even cut a quieter place is looked for, in seconds. */
const SEARCH_RANGE = 8;
const BLOCK_LENGTH = 0.02 * SAMPLE_RATE;
/** A pause between two words is longer than so many blocks. */
const PAUSE_BLOCKS = 10;

/** Cuts the sound into so many stretches of about the same length, each between two words. */
export async function cutSound({ path, duration }: Sound, count: number): Promise<Stretch[]> {
  const cuts = [0];
  const file = await open(path);
  try {
    for (let index = 1; index < count; index++) {
      const start = (duration * index) / count - SEARCH_RANGE;
      const samples = new Int16Array(2 * SEARCH_RANGE * SAMPLE_RATE);
      await file.read(
        samples,
        0,
        samples.byteLength,
        Math.round(start * SAMPLE_RATE) * BYTES_PER_SAMPLE,
      );
      cuts.push(start + quietestPlace(samples) / SAMPLE_RATE);
    }
  } finally {
    await file.close();
  }
  return cuts.map((start, index) => ({ start, end: cuts[index + 1] ?? duration }));
}

/** The middle of the quietest moment. */
function quietestPlace(samples: Int16Array): number {
  const blocks = Array.from({ length: samples.length / BLOCK_LENGTH }, (_, block) => {
    let loudness = 0;
    const end = (block + 1) * BLOCK_LENGTH;
    for (let at = block * BLOCK_LENGTH; at < end; at++) loudness += Math.abs(samples[at] ?? 0);
    return loudness;
  });
  let quietest = 0;
  let least = Number.POSITIVE_INFINITY;
  for (let start = 0; start + PAUSE_BLOCKS <= blocks.length; start++) {
    const loudness = blocks.slice(start, start + PAUSE_BLOCKS).reduce((sum, one) => sum + one);
    if (loudness >= least) continue;
    least = loudness;
    quietest = start;
  }
  return (quietest + PAUSE_BLOCKS / 2) * BLOCK_LENGTH;
}
