import { existsSync } from "node:fs";
import { readFile, writeFile } from "node:fs/promises";
import { join, parse } from "node:path";
import { runProgram } from "../jobs/start-program.ts";
import { findPronunciations } from "./pronunciations.ts";
import type { SpokenPiece, SpokenWord } from "./recognise.ts";
import { type Sound, sampleRate } from "./sound.ts";

const models = "/usr/share/pocketsphinx/model/en-us";
/** The aligner's unit of time. */
const framesPerSecond = 100;
/** How many thoughts it follows at a time. The second takes long, and finds nearly every word. */
const beams = ["1e-120", "1e-300"];

type Times = Pick<SpokenWord, "begin_time" | "end_time">;

/**
 * Lays the known words onto the sound: for each piece a grammar that knows one sentence only. Where the
 * program for it is missing, the times are spread over the piece.
 */
export async function findWordTimes(
  sound: Sound,
  pieces: SpokenPiece[],
  folder: string,
  signal: AbortSignal,
): Promise<SpokenWord[]> {
  const sentences = pieces.map(({ text }) => text.split(/\s+/).filter(bare));
  const isPossible = existsSync(models);
  const found = isPossible ? await align(sound, pieces, sentences, folder, signal) : new Map();
  return pieces.flatMap((piece, index) => {
    const words = sentences[index] ?? [];
    const times: Times[] = found.get(index) ?? spread(piece, words);
    const isDoubtful = isPossible && !found.has(index);
    return times.map((time, place) => ({ text: words[place] ?? "", ...time, isDoubtful }));
  });
}

/** The times of the words of each piece whose words were found, by the piece's place. */
async function align(
  sound: Sound,
  pieces: SpokenPiece[],
  sentences: string[][],
  folder: string,
  signal: AbortSignal,
): Promise<Map<number, Times[]>> {
  const dictionary = join(models, "cmudict-en-us.dict");
  const spoken = await findPronunciations(new Set(sentences.flat().map(bare)), dictionary, signal);
  // Names of our own, since a word may hold any character.
  const names = new Map([...spoken.keys()].map((word, index) => [word, `w${index}`]));
  const entries = [...spoken].flatMap(([word, ways]) =>
    ways.map((way, index) => `${names.get(word)}${index > 0 ? `(${index + 1})` : ""} ${way}\n`),
  );
  await writeFile(join(folder, "words.dict"), entries.join(""));
  for (const [index, words] of sentences.entries()) {
    const steps = words.map(
      (word, at) => `TRANSITION ${at} ${at + 1} 1.0 ${names.get(bare(word))}\n`,
    );
    await writeFile(
      join(folder, `${index}.fsg`),
      `FSG_BEGIN piece\nNUM_STATES ${words.length + 1}\nSTART_STATE 0\nFINAL_STATE ${words.length}\n${steps.join("")}FSG_END\n`,
    );
  }

  const file = parse(sound.path);
  const found = new Map<number, Times[]>();
  for (const beam of beams) {
    const missing = [...pieces.entries()].filter(([index]) => !found.has(index));
    if (missing.length === 0) break;
    const parts = missing.map(
      ([index, { start, end }]) => `${file.name} ${frameAt(start)} ${frameAt(end)} ${index}\n`,
    );
    await writeFile(join(folder, "pieces"), parts.join(""));
    await writeFile(join(folder, "grammars"), missing.map(([index]) => `${index}\n`).join(""));
    await runProgram(
      "pocketsphinx_batch",
      [
        ...["-hmm", join(models, "en-us"), "-dict", join(folder, "words.dict")],
        ...["-adcin", "yes", "-samprate", String(sampleRate), "-cepdir", file.dir],
        ...["-cepext", file.ext, "-ctl", join(folder, "pieces")],
        ...["-fsgctl", join(folder, "grammars"), "-fsgdir", folder, "-fsgext", ".fsg"],
        ...["-beam", beam, "-pbeam", beam, "-wbeam", beam, "-bestpath", "no"],
        // It would count its times without the silences.
        ...["-remove_silence", "no"],
        ...["-hypseg", join(folder, "times"), "-logfn", join(folder, "log")],
      ],
      signal,
    );
    for (const line of (await readFile(join(folder, "times"), "utf8")).split("\n")) {
      const { index, frames } = readTimes(line);
      const piece = pieces[index];
      if (!piece || frames.length !== sentences[index]?.length) continue;
      const timeOf = (frame: number) => (frameAt(piece.start) + frame) * (1000 / framesPerSecond);
      const times = frames.map(([begin, end]) => ({
        begin_time: timeOf(begin),
        end_time: timeOf(end),
      }));
      found.set(index, times);
    }
  }
  return found;
}

const frameAt = (seconds: number) => Math.round(seconds * framesPerSecond);

/** Of a line "NAME S n T n A n L n (START SCORE SCORE WORD)... END", with silences among the words. */
function readTimes(line: string): { index: number; frames: [number, number][] } {
  const fields = line.trim().split(/\s+/);
  const frames: [number, number][] = [];
  for (let at = fields.indexOf("L") + 2; at + 4 < fields.length; at += 4) {
    if (/^w\d/.test(fields[at + 3] ?? ""))
      frames.push([Number(fields[at]), Number(fields[at + 4])]);
  }
  return { index: Number(fields[0]), frames };
}

/** Gives each word the time that its letters take. */
function spread({ start, end }: SpokenPiece, words: string[]): Times[] {
  const letters = words.reduce((sum, word) => sum + word.length + 1, 0);
  const timeOf = (share: number) => Math.round(1000 * (start + (end - start) * share));
  let before = 0;
  return words.map((word) => {
    const begin_time = timeOf(before / letters);
    before += word.length + 1;
    return { begin_time, end_time: timeOf(before / letters) };
  });
}

/** The word as a dictionary has it: in lower case, without punctuation around it. */
function bare(word: string): string {
  return word
    .toLowerCase()
    .replace(/’/g, "'")
    .replace(/^[^\p{L}\p{N}$£€]+|[^\p{L}\p{N}%]+$/gu, "");
}
