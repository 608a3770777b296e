import { existsSync } from "node:fs";
import { readFile, writeFile } from "node:fs/promises";
import { join, parse } from "node:path";
import { runProgram } from "../jobs/start-program.ts";
import { estimateTimes, type Times } from "./estimate-times.ts";
import { findPronunciations } from "./pronunciations.ts";
import { SAMPLE_RATE, type Sound, type Stretch } from "./sound.ts";
import type { SpokenPiece, SpokenWord } from "./spoken-word.ts";

const MODELS = "/usr/share/pocketsphinx/model/en-us";
/** The aligner's unit of time. */
const FRAME = 0.01;
/** How many ways it follows at a time. The second takes long, and is for what the first doesn't find. */
const beams = ["1e-120", "1e-300"];

/** A piece by its words, named by its place among the others. */
interface Sentence extends SpokenPiece {
  name: string;
  words: string[];
}

/** What a sentence's words are laid onto, and how well the sound fits them: 0 at best. */
interface Fit {
  times: Times[];
  fit: number;
}

/** That of words which can't be laid onto their sound at all. */
const NO_FIT = -80;

/**
 * Lays the known words onto the sound. Where the program for it is missing, their times are
 * estimated.
 */
export async function findWordTimes(
  sound: Sound,
  pieces: SpokenPiece[],
  folder: string,
  signal: AbortSignal,
): Promise<SpokenWord[]> {
  const sentences = pieces
    .map((piece, index) => ({
      ...piece,
      name: String(index),
      words: piece.text.split(/\s+/).filter(bare),
    }))
    .filter(({ words }) => words.length > 0);

  const found = new Map<string, Fit>();
  const isPossible = existsSync(MODELS);
  if (isPossible) {
    const said = new Set(sentences.flatMap(({ words }) => words.map(bare)));
    const spoken = await findPronunciations(said, join(MODELS, "cmudict-en-us.dict"), signal);
    await writeGrammars(sentences, spoken, folder);
    for (const beam of beams) {
      const missing = sentences.filter(({ name }) => !found.has(name));
      if (missing.length === 0) break;
      for (const [name, fit] of await align(sound, missing, beam, folder, signal)) {
        found.set(name, fit);
      }
    }
  }
  return sentences.flatMap((sentence) => {
    const { times, fit } = found.get(sentence.name) ?? {
      times: estimateTimes(sentence),
      fit: isPossible ? NO_FIT : undefined,
    };
    return times.map((time, index) => ({
      text: sentence.words[index] ?? "",
      ...leavePause(time, sentence.speech),
      fit,
    }));
  });
}

/** The dictionary of all words, and for each sentence a grammar that knows only this one. */
async function writeGrammars(
  sentences: Sentence[],
  spoken: ReadonlyMap<string, string[]>,
  folder: string,
) {
  // Names of our own, since a word may hold any character.
  const names = new Map([...spoken.keys()].map((word, index) => [word, `w${index}`]));
  const entries = [...spoken].flatMap(([word, ways]) =>
    ways.map((way, index) => `${names.get(word)}${index > 0 ? `(${index + 1})` : ""} ${way}`),
  );
  await writeLines(join(folder, "words.dict"), entries);
  for (const { name, words } of sentences) {
    await writeLines(join(folder, `${name}.fsg`), [
      "FSG_BEGIN sentence",
      `NUM_STATES ${words.length + 1}`,
      "START_STATE 0",
      `FINAL_STATE ${words.length}`,
      ...words.map((word, at) => `TRANSITION ${at} ${at + 1} 1.0 ${names.get(bare(word))}`),
      "FSG_END",
    ]);
  }
}

/** The times of the words, by the name of their sentence, of those that were found in the sound. */
async function align(
  sound: Sound,
  sentences: Sentence[],
  beam: string,
  folder: string,
  signal: AbortSignal,
): Promise<Map<string, Fit>> {
  const file = parse(sound.path);
  const frameAt = (seconds: number) => Math.round(seconds / FRAME);
  const parts = sentences.map(
    ({ name, start, end }) => `${file.name} ${frameAt(start)} ${frameAt(end)} ${name}`,
  );
  await writeLines(join(folder, "parts"), parts);
  await writeLines(
    join(folder, "grammars"),
    sentences.map(({ name }) => name),
  );
  await runProgram(
    "pocketsphinx_batch",
    [
      "-hmm",
      join(MODELS, "en-us"),
      "-dict",
      join(folder, "words.dict"),
      "-adcin",
      "yes",
      "-samprate",
      String(SAMPLE_RATE),
      "-cepdir",
      file.dir,
      "-cepext",
      file.ext,
      "-ctl",
      join(folder, "parts"),
      "-fsgctl",
      join(folder, "grammars"),
      "-fsgdir",
      folder,
      "-fsgext",
      ".fsg",
      "-beam",
      beam,
      "-pbeam",
      beam,
      "-wbeam",
      beam,
      "-bestpath",
      "no",
      // Nothing fits digital silence, as between the words of a machine. The noise is the same each time.
      "-dither",
      "yes",
      "-seed",
      "1",
      // It would count its times without the silences.
      "-remove_silence",
      "no",
      "-hypseg",
      join(folder, "times"),
      "-logfn",
      join(folder, "log"),
    ],
    signal,
  );

  const lines = (await readFile(join(folder, "times"), "utf8")).split("\n").map(readTimes);
  const found = new Map<string, Fit>();
  for (const { name, words, start } of sentences) {
    const line = lines.find((line) => line.name === name);
    if (line?.frames.length !== words.length) continue;
    const timeOf = (at: number) => Math.round(1000 * FRAME * (frameAt(start) + at));
    const times = line.frames.map(([begin, end]) => ({
      begin_time: timeOf(begin),
      end_time: timeOf(end),
    }));
    const length = line.frames.reduce((sum, [begin, end]) => sum + end - begin, 0);
    found.set(name, { times, fit: line.score / length });
  }
  return found;
}

interface TimesLine {
  name?: string;
  frames: [begin: number, end: number][];
  /** Of all words together. */
  score: number;
}

/** Of a line "NAME S n T n A n L n (START SCORE SCORE WORD)... END", with silences among the words. */
function readTimes(line: string): TimesLine {
  const fields = line.trim().split(/\s+/);
  const frames: TimesLine["frames"] = [];
  let score = 0;
  for (let at = fields.indexOf("L") + 2; at + 4 < fields.length; at += 4) {
    const isWord = /^w\d/.test(fields[at + 3] ?? "");
    if (!isWord) continue;
    frames.push([Number(fields[at]), Number(fields[at + 4])]);
    score += Number(fields[at + 1]);
  }
  return { name: fields[0], frames, score };
}

/** A longer part of a pause isn't part of a word, in seconds. */
const LONGEST_REST = 0.5;

/** Takes a pause with music from a word that was laid over it, too. */
export function leavePause(time: Times, speech: readonly Stretch[]): Times {
  const begin = time.begin_time / 1000;
  const end = time.end_time / 1000;
  const shared = (part: Stretch) => Math.min(end, part.end) - Math.max(begin, part.start);
  const [part] = speech.toSorted((one, other) => shared(other) - shared(one));
  if (!part || shared(part) <= 0) return time;
  return {
    begin_time: part.start - begin > LONGEST_REST ? Math.round(1000 * part.start) : time.begin_time,
    end_time: end - part.end > LONGEST_REST ? Math.round(1000 * part.end) : time.end_time,
  };
}

/** The word as a dictionary has it: in lower case, without punctuation around it. */
function bare(word: string): string {
  return word
    .toLowerCase()
    .replace(/’/g, "'")
    .replace(/^[^\p{L}\p{N}$£€]+|[^\p{L}\p{N}%]+$/gu, "");
}

const writeLines = (path: string, lines: string[]) => writeFile(path, `${lines.join("\n")}\n`);
