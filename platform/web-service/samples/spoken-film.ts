/*
 * Turns texts and landscapes into one film with speech. For each scene the sentences are spoken
 * first, because their measured lengths decide how long its picture lasts. The scenes are made at
 * the same time in a temporary folder, and ffmpeg then joins pictures and sounds into the target
 * file.
 */
import { mkdtemp, rm, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { runProgram } from "../jobs/start-program.ts";
import { views } from "../materials/stock/landscapes.ts";
import { writeVideo } from "../materials/stock/pictures.ts";
import { probe } from "../media/probe.ts";
import { together } from "../render/together.ts";
import { speak } from "../speech/speak.ts";

/** A landscape of the stock, and what is said about it in English. */
export interface SpokenScene {
  /**
   * The id of a landscape in views.
   */
  view: string;
  text: string;
}

/**
 * The same for all scenes, whose pictures are joined without being coded again.
 */
const size = { width: 1280, height: 720 };
const FRAME_RATE = 25;
/** After each sentence, in seconds. */
const PAUSE = 0.5;

interface SpokenSentence {
  path: string;
  /** With the pause after it. */
  length: number;
}

/** Makes a film out of scenes, each as long as its text takes. */
export async function writeSpokenFilm(
  path: string,
  scenes: readonly SpokenScene[],
  signal: AbortSignal,
): Promise<void> {
  // Lies beside the target, with the target's path as the start of its name.
  const folder = await mkdtemp(`${path}-`);
  try {
    const spoken: SpokenSentence[][] = [];
    // Returns or fails only when all scenes have ended, so none still writes into the folder when
    // it is removed below.
    await together(
      signal,
      scenes.map(({ view, text }, index) => async (signal) => {
        const sentences = await speakSentences(text, join(folder, String(index)), signal);
        const duration = sentences.reduce((sum, { length }) => sum + length, 0);
        const layers = views.find(({ id }) => id === view)?.layers;
        if (!layers) throw new Error(`The stock has no landscape "${view}"`);
        const video = { id: view, words: [], layers, ...size, duration };
        await writeVideo(join(folder, `${index}.mp4`), video, signal);
        // Scenes may finish in any order, so each goes to its own place instead of being pushed.
        spoken[index] = sentences;
      }),
    );
    await joinScenes(path, folder, spoken, signal);
  } finally {
    await rm(folder, { recursive: true });
  }
}

async function speakSentences(text: string, name: string, signal: AbortSignal) {
  const sentences: SpokenSentence[] = [];
  // The lookbehind leaves the punctuation mark with its sentence and drops only the space.
  for (const sentence of text.split(/(?<=[.?!]) /)) {
    // The number of sentences so far counts the files: scene 0 gives 0-0.wav, 0-1.wav and so on.
    const path = `${name}-${sentences.length}.wav`;
    await speak(sentence, "en", path, signal);
    // A sound of 2.03 s makes 2.53 s with its pause, or 63.25 pictures. Rounded up to 64, that is
    // 2.56 s.
    const { duration } = await probe(path, signal);
    // Pictures last as long, and their number is whole.
    sentences.push({ path, length: Math.ceil((duration + PAUSE) * FRAME_RATE) / FRAME_RATE });
  }
  return sentences;
}

async function joinScenes(
  path: string,
  folder: string,
  spoken: SpokenSentence[][],
  signal: AbortSignal,
): Promise<void> {
  const list = join(folder, "scenes.txt");
  // ffmpeg looks for these names beside the list, so they need no folder.
  await writeFile(list, spoken.map((_, index) => `file '${index}.mp4'`).join("\n"));
  const sentences = spoken.flat();
  // Input 0 is the list of pictures, so the sound at index 0 is input 1. Silence fills each up to
  // its length, which keeps speech and pictures in step across scenes.
  const filled = sentences.map(
    ({ length }, index) => `[${index + 1}]apad=whole_dur=${length}[a${index}]`,
  );
  const inOrder = sentences.map((_, index) => `[a${index}]`).join("");
  const joined = `${filled.join(";")};${inOrder}concat=n=${sentences.length}:v=0:a=1[sound]`;
  const sounds = sentences.flatMap(({ path }) => ["-i", path]);
  await runProgram(
    "ffmpeg",
    [
      "-v",
      "error",
      "-f",
      "concat",
      "-i",
      list,
      ...sounds,
      "-filter_complex",
      joined,
      "-map",
      "0:v",
      "-map",
      "[sound]",
      "-c:v",
      "copy",
      "-c:a",
      "aac",
      "-ar",
      "48000",
      "-movflags",
      "+faststart",
      path,
    ],
    signal,
  );
}
