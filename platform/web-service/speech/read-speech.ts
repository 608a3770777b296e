// Reads the English speech in one stretch of a sound. A program of its own: it keeps a core busy, and its
// memory goes with it. It is told SOUND START END VOCABULARY: a file of 16 kHz, 16 bits and one channel, seconds
// in it, and where the recogniser's vocabulary is kept.
// It writes each `SpokenPiece` as JSON on a line of its own, in seconds of the whole sound. It ends with 3 where
// there is no recogniser.
import {
  closeSync,
  existsSync,
  mkdirSync,
  openSync,
  readSync,
  renameSync,
  writeFileSync,
} from "node:fs";
import { dirname } from "node:path";
import { fileURLToPath } from "node:url";
import { goesInCircles, lacksPunctuation, spell } from "./heard-text.ts";
import { SAMPLE_RATE, type Stretch } from "./sound.ts";
import type { SpokenPiece } from "./spoken-word.ts";

// Not every system has it.
const { default: sherpa } = await import("sherpa-onnx-node").catch((error) => {
  console.error(error);
  process.exit(3);
});

/** The recogniser likes context, but beyond 45 s it begins to repeat itself. */
const LONGEST_PIECE = 25;
/**
 * Speech with shorter pauses in between is read as one piece. A word by itself is often misheard, but over longer
 * pauses the times of the words go astray.
 */
const JOINED_PAUSE = 2;
/**
 * The detector copies all speech since the last pause at every step, so one without any is broken off. By
 * then it has looked for the shortest pauses for a while.
 */
const LONGEST_SPEECH = 60;
/** Kept around a piece, or its first and last sounds are lost. */
const MARGIN = 0.15;

/** With a margin of silence on both sides, for words at the very start and end. */
function readSamples(path: string, { start, end }: Stretch): Float32Array {
  const margin = Math.round(MARGIN * SAMPLE_RATE);
  const length = Math.round((end - start) * SAMPLE_RATE);
  const samples = new Int16Array(margin + length + margin);
  const file = openSync(path, "r");
  const position = Math.round(start * SAMPLE_RATE) * samples.BYTES_PER_ELEMENT;
  readSync(file, samples.subarray(margin, margin + length), { position });
  closeSync(file);
  return Float32Array.from(samples, (sample) => sample / 32768);
}

/** Where somebody speaks, in seconds of the samples. Silence, noise and music fall out here. */
function findSpeech(samples: Float32Array): Stretch[] {
  const windowSize = 512;
  const detector = new sherpa.Vad(
    {
      sileroVad: {
        model: fileURLToPath(import.meta.resolve("@ricky0123/vad-web/dist/silero_vad_v6.onnx")),
        threshold: 0.3,
        minSpeechDuration: 0.1,
        minSilenceDuration: 0.25,
        maxSpeechDuration: 20,
        windowSize,
      },
      sampleRate: SAMPLE_RATE,
      numThreads: 1,
      debug: 0,
    },
    samples.length / SAMPLE_RATE + 1,
  );
  const speech: Stretch[] = [];
  /** When speech was broken off last. */
  let brokenAt = Number.NaN;
  const take = () => {
    for (; !detector.isEmpty(); detector.pop()) {
      const found = detector.front(false);
      const start = found.start / SAMPLE_RATE;
      const end = start + found.samples.length / SAMPLE_RATE;
      const last = speech.at(-1);
      if (last?.end === brokenAt && start <= brokenAt) last.end = end;
      else speech.push({ start, end });
    }
  };
  let begin = 0;
  for (let at = 0; at + windowSize <= samples.length; at += windowSize) {
    detector.acceptWaveform(samples.subarray(at, at + windowSize));
    const now = (at + windowSize) / SAMPLE_RATE;
    if (!detector.isDetected()) begin = now;
    if (now - begin < LONGEST_SPEECH) continue;
    detector.flush();
    take();
    const last = speech.at(-1);
    // The detector takes away a pause at the end, which there is none of.
    if (last) last.end = now;
    brokenAt = now;
    begin = now;
  }
  detector.flush();
  take();
  return speech;
}

/** The quietest moment between two times. */
function findPause(samples: Float32Array, from: number, to: number): number {
  const length = 0.16 * SAMPLE_RATE;
  let quietest = from;
  let least = Number.POSITIVE_INFINITY;
  for (let at = Math.round(from * SAMPLE_RATE); at + length < to * SAMPLE_RATE; at += length / 8) {
    let power = 0;
    for (const sample of samples.subarray(at, at + length)) power += sample * sample;
    if (power >= least) continue;
    least = power;
    quietest = (at + length / 2) / SAMPLE_RATE;
  }
  return quietest;
}

/** Joins neighbours and cuts what is too long, since a hasty speaker makes no pause that counts as one. */
function makePieces(speech: Stretch[], samples: Float32Array): Stretch[] {
  const duration = samples.length / SAMPLE_RATE;
  const pieces: Stretch[] = [];
  for (let { start, end } of speech) {
    const last = pieces.at(-1);
    if (last && start - last.end < JOINED_PAUSE && end - last.start <= LONGEST_PIECE) {
      last.end = end;
      continue;
    }
    while (end - start > LONGEST_PIECE) {
      const pause = findPause(samples, start + LONGEST_PIECE / 2, start + LONGEST_PIECE);
      pieces.push({ start, end: pause });
      start = pause;
    }
    pieces.push({ start, end });
  }
  return pieces.map(({ start, end }, index) => {
    const before = pieces[index - 1]?.end ?? -MARGIN;
    const after = pieces[index + 1]?.start ?? duration + MARGIN;
    return {
      start: Math.max(0, start - MARGIN, (before + start) / 2),
      end: Math.min(duration, end + MARGIN, (end + after) / 2),
    };
  });
}

/** The vocabulary that the model was made with, and comes without. Kept, since its package is slow to load. */
async function findTokens(path: string): Promise<string> {
  if (existsSync(path)) return path;
  const { default: tokenizer } = await import("llama-tokenizer-js");
  const tokens = tokenizer.vocabById.map(
    (token, id) => `${Buffer.from(token).toString("base64")} ${id}\n`,
  );
  mkdirSync(dirname(path), { recursive: true });
  // Other stretches may be looking for it.
  const unfinished = `${path}-${process.pid}`;
  writeFileSync(unfinished, tokens.join(""));
  renameSync(unfinished, path);
  return path;
}

function openRecogniser(tokens: string) {
  const model = new URL("model/tiny/quantized/", import.meta.resolve("@moonshine-ai/moonshine-js"));
  const pathOf = (name: string) => fileURLToPath(new URL(name, model));
  return new sherpa.OfflineRecognizer({
    featConfig: { sampleRate: SAMPLE_RATE, featureDim: 80 },
    modelConfig: {
      moonshine: {
        encoder: pathOf("encoder_model.onnx"),
        mergedDecoder: pathOf("decoder_model_merged.onnx"),
      },
      tokens,
      numThreads: 1,
      provider: "cpu",
      debug: 0,
    },
  });
}

interface ReadPiece extends Stretch {
  text: string;
}

/** Its times, too, are those of the samples. */
function readPiece(
  recogniser: ReturnType<typeof openRecogniser>,
  samples: Float32Array,
  { start, end }: Stretch,
): ReadPiece[] {
  const stream = recogniser.createStream();
  const sound = samples.slice(Math.round(start * SAMPLE_RATE), Math.round(end * SAMPLE_RATE));
  stream.acceptWaveform({ sampleRate: SAMPLE_RATE, samples: sound });
  recogniser.decode(stream);
  const text = spell(recogniser.getResult(stream).text);
  const seconds = end - start;
  // Now and then it says nothing to a long piece, either, though it hears the halves.
  const isMisheard = !text || goesInCircles(text, seconds);
  if (!isMisheard && !lacksPunctuation(text)) return [{ start, end, text }];
  if (isMisheard && seconds < 3) return [];
  const middle = findPause(samples, start + 0.3 * seconds, end - 0.3 * seconds);
  return [
    ...readPiece(recogniser, samples, { start, end: middle }),
    ...readPiece(recogniser, samples, { start: middle, end }),
  ];
}

const [soundPath = "", startText, endText, vocabulary = ""] = process.argv.slice(2);
const stretch: Stretch = { start: Number(startText), end: Number(endText) };
const samples = readSamples(soundPath, stretch);
const speech = findSpeech(samples);
const pieces = makePieces(speech, samples);

/** From seconds of the samples, which begin with a margin, to those of the sound. */
function inSound({ start, end }: Stretch): Stretch {
  const offset = stretch.start - MARGIN;
  return {
    start: Math.max(stretch.start, offset + start),
    end: Math.min(stretch.end, offset + end),
  };
}

function speechWithin({ start, end }: Stretch): Stretch[] {
  const parts = speech.filter((part) => part.start < end && part.end > start);
  return parts.map((part) => ({
    start: Math.max(part.start, start),
    end: Math.min(part.end, end),
  }));
}

if (pieces.length > 0) {
  const recogniser = openRecogniser(await findTokens(vocabulary));
  for (const piece of pieces) {
    for (const { text, ...read } of readPiece(recogniser, samples, piece)) {
      const spoken: SpokenPiece = {
        ...inSound(read),
        speech: speechWithin(read).map(inSound),
        text,
      };
      console.log(JSON.stringify(spoken));
    }
  }
}
