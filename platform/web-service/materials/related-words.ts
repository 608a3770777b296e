import emojiWords from "emojilib";

/** How strongly a meaning has to do with words, by those words. Its length is 1. */
export type Meaning = ReadonlyMap<string, number>;

/**
 * The descriptions of emojis that each word stands in. Words that often stand together have to do with each
 * other.
 */
function readDescriptions() {
  const descriptions = Object.values(emojiWords).map((words) => [
    ...new Set(words.flatMap((word) => word.toLowerCase().match(/\p{L}{2,}/gu) ?? [])),
  ]);
  const places = new Map<string, string[][]>();
  for (const description of descriptions)
    for (const word of description) places.set(word, [...(places.get(word) ?? []), description]);
  return { count: descriptions.length, places };
}

let kept: ReturnType<typeof readDescriptions> | undefined;
/** Read by the first search, as the start of the service would wait for it. */
function descriptions() {
  kept ??= readDescriptions();
  return kept;
}

/** The rarer a word is, the more it says: "face" stands nearly everywhere. */
function weightOf(word: string): number {
  const { count, places } = descriptions();
  return Math.log(count / (places.get(word)?.length ?? 1));
}

const meanings = new Map<string, Meaning>();

function meaningOfWord(word: string): Meaning {
  const known = meanings.get(word);
  if (known) return known;
  const found = descriptions().places.get(word) ?? [];
  const weights = new Map([[word, weightOf(word) / 2]]);
  for (const description of found)
    for (const other of description) {
      const share = weightOf(other) / description.length / found.length;
      weights.set(other, (weights.get(other) ?? 0) + share);
    }
  const meaning = withLength1(weights);
  meanings.set(word, meaning);
  return meaning;
}

/** What some words mean together. The first counts most. */
export function meaningOf(words: readonly string[]): Meaning {
  const sum = new Map<string, number>();
  words.forEach((word, place) => {
    for (const [other, weight] of meaningOfWord(word.toLowerCase()))
      sum.set(other, (sum.get(other) ?? 0) + weight / (1 + place / 10));
  });
  return withLength1(sum);
}

/** From 0, nothing in common, to 1. */
export function nearness(one: Meaning, other: Meaning): number {
  const [shorter, longer] = one.size < other.size ? [one, other] : [other, one];
  let sum = 0;
  for (const [word, weight] of shorter) sum += weight * (longer.get(word) ?? 0);
  return sum;
}

function withLength1(weights: Map<string, number>): Meaning {
  const length = Math.hypot(...weights.values()) || 1;
  return new Map([...weights].map(([word, weight]) => [word, weight / length]));
}
