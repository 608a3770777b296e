import type { Moment } from "./moments.ts";
import { tellingWords, tellsPrice, type Wishes } from "./words.ts";

/** By what the sentences of a film are chosen. */
export interface Taste {
  wishes: Wishes;
  /** Words that tell the chosen kinds of clips, and those of the scene. */
  kinds: ReadonlySet<string>;
  scene: ReadonlySet<string>;
  prices: "wanted" | "kept" | "left out";
}

export interface RatedMoment extends Moment {
  /** What it is about. */
  words: ReadonlySet<string>;
  /** How much it is worth showing. */
  rating: number;
}

/** What users ask for in their own words goes before everything else. */
const worthOf = { wish: 5, kind: 1.5, scene: 0.3 };
/** More words of one sentence tell no more. */
const MOST_CUES = 2;

export const countCommon = (words: ReadonlySet<string>, others: ReadonlySet<string>): number =>
  [...words].filter((word) => others.has(word)).length;

/** Rates the moments by the taste, and by how much each has of what the film is about. */
export function rateMoments(
  moments: readonly Moment[],
  { wishes, kinds, scene, prices }: Taste,
): RatedMoment[] {
  const told = moments.map(({ text }) => tellingWords(text));
  const uses = new Map<string, number>();
  for (const word of told.flatMap((words) => [...words])) uses.set(word, (uses.get(word) ?? 0) + 1);
  const topics = told.map((words) => {
    const repeated = [...words].map((word) => Math.log(uses.get(word) ?? 1));
    return repeated.reduce((sum, one) => sum + one, 0) / Math.sqrt(words.size + 3);
  });
  const mostTopics = Math.max(...topics) || 1;
  const mostMotion = Math.max(...moments.map(({ motion = 0 }) => motion)) || 1;
  return moments.map((moment, index) => {
    const words = told[index] ?? new Set();
    const tellsWantedPrice = prices === "wanted" && tellsPrice(moment.text);
    const rating =
      (topics[index] ?? 0) / mostTopics +
      // Scenes are worth showing for themselves.
      (moment.motion === undefined ? 0 : 1 + moment.motion / mostMotion) +
      worthOf.scene * Math.min(MOST_CUES, countCommon(words, scene)) +
      worthOf.kind * Math.min(MOST_CUES, countCommon(words, kinds)) +
      worthOf.wish * (countCommon(words, wishes.wanted) + Number(tellsWantedPrice));
    return { ...moment, words, rating };
  });
}

/** Whether the user doesn't want to see the moment. */
export const isUnwanted = ({ text, words }: RatedMoment, { wishes, prices }: Taste) =>
  countCommon(words, wishes.unwanted) > 0 || (prices === "left out" && tellsPrice(text));
