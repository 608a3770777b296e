import type { Stretch } from "../speech/sound.ts";
import type { SpokenWord } from "../speech/spoken-word.ts";

/** A part of a film between two places where it may be cut, in seconds. */
export interface Moment extends Stretch {
  /** What is said in it. */
  text: string;
  /** Its sentence goes on in the next moment. */
  isUnfinished?: boolean;
  /** How much the picture changes. Only known of films in which nobody speaks. */
  motion?: number;
}

/** A sentence ends with a pause of this length, or the cut would be heard. */
const PAUSE_AFTER_SENTENCE = 0.12;
/** A longer pause ends it too, since punctuation is only heard. */
const PAUSE_AFTER_COMMA = 0.4;
const LONG_PAUSE = 0.7;
/** A silence of this length is a moment of its own. */
const SILENCE = 2;
/** Longer moments leave too little choice. */
const LONGEST = 8;
/** Of the pauses around it, a sentence keeps so much. */
const MARGIN = 0.25;

/** The sentences of a part of a film, and the silences between them. */
export function cutSpeech(words: readonly SpokenWord[], { start, end }: Stretch): Moment[] {
  const moments: Moment[] = [];
  let before = start;
  const sentences = splitIntoSentences(words).flatMap(splitLongSentence);
  for (const [index, sentence] of sentences.entries()) {
    const begin = beginOf(sentence);
    const after = sentences[index + 1];
    const next = after ? beginOf(after) : end;
    const spoken = {
      start: Math.max(begin - MARGIN, (before + begin) / 2),
      end: Math.min(endOf(sentence) + MARGIN, (endOf(sentence) + next) / 2),
    };
    moments.push(...cutSilence({ start: moments.at(-1)?.end ?? start, end: spoken.start }));
    const text = sentence.map(({ text }) => text).join(" ");
    moments.push({ ...spoken, text, isUnfinished: after && !/[.?!…]["'”’)]*$/.test(text) });
    before = endOf(sentence);
  }
  return [...moments, ...cutSilence({ start: moments.at(-1)?.end ?? start, end })];
}

type Words = readonly SpokenWord[];

const beginOf = (words: Words) => (words[0]?.begin_time ?? 0) / 1000;
const endOf = (words: Words) => (words.at(-1)?.end_time ?? 0) / 1000;
const pauseAfter = (words: Words, index: number) => {
  const [word, next] = [words[index], words[index + 1]];
  return word && next ? (next.begin_time - word.end_time) / 1000 : Number.POSITIVE_INFINITY;
};

/** How much longer the pause after a word is than the end of a sentence needs it. */
function sparePause(words: Words, index: number): number {
  const { text = "" } = words[index] ?? {};
  const [mark] = /[.?!…,;:](?=["'”’)]*$)/.exec(text) ?? [];
  const needed = !mark ? LONG_PAUSE : /[,;:]/.test(mark) ? PAUSE_AFTER_COMMA : PAUSE_AFTER_SENTENCE;
  return pauseAfter(words, index) - needed;
}

function splitIntoSentences(words: Words): Words[] {
  const parts: Words[] = [];
  let first = 0;
  for (const index of words.keys()) {
    if (sparePause(words, index) < 0) continue;
    parts.push(words.slice(first, index + 1));
    first = index + 1;
  }
  return parts;
}

/** Hasty speakers make long sentences: these are cut where they pause most. */
function splitLongSentence(words: Words): Words[] {
  if (endOf(words) - beginOf(words) <= LONGEST || words.length < 4) return [words];
  // Neither half is to be a scrap.
  const fewest = Math.ceil(words.length / 4);
  let best = fewest - 1;
  for (let index = fewest; index < words.length - fewest; index++) {
    if (sparePause(words, index) > sparePause(words, best)) best = index;
  }
  return [words.slice(0, best + 1), words.slice(best + 1)].flatMap(splitLongSentence);
}

const cutSilence = (stretch: Stretch) =>
  stretch.end - stretch.start < SILENCE ? [] : cutEvenly({ ...stretch, text: "" });

/** Where nobody speaks, a film may be cut anywhere. */
function cutEvenly(moment: Moment): Moment[] {
  const { start, end } = moment;
  const count = Math.ceil((end - start) / LONGEST);
  const length = (end - start) / count;
  return Array.from({ length: count }, (_, index) => ({
    ...moment,
    start: start + index * length,
    end: start + (index + 1) * length,
  }));
}

/** How much a picture differs from the one before, from 0 to 1. */
export interface PictureChange {
  time: number;
  change: number;
}

/** So much changes only from one scene to the next. */
const SCENE_CHANGE = 0.3;

/** The scenes of a part of a film in which nobody speaks. */
export function cutScenes(changes: readonly PictureChange[], { start, end }: Stretch): Moment[] {
  const scenes = [{ start, motion: 0, pictures: 0 }];
  for (const { time, change } of changes) {
    const scene = scenes.at(-1);
    // The first picture has none before it.
    if (time <= start) continue;
    if (!scene || change >= SCENE_CHANGE) {
      scenes.push({ start: time, motion: 0, pictures: 0 });
    } else {
      scene.motion += change;
      scene.pictures++;
    }
  }
  return scenes.flatMap(({ start, motion, pictures }, index) =>
    cutEvenly({
      start,
      end: scenes[index + 1]?.start ?? end,
      text: "",
      motion: motion / Math.max(1, pictures),
    }),
  );
}
