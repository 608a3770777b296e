import { type Meaning, meaningOf, nearness } from "./related-words.ts";

interface Described {
  /** Those that say most about the item come first. */
  words: string[];
}

interface Found<Item> {
  item: Item;
  /** How well the query's words fit, 0 to 1. */
  similarity: number;
}

/**
 * What fits at least one word of a query, the best first. Where nothing does, what has something to do with
 * it, if anything has; and everything without a query.
 */
export function search<Item extends Described>(items: Item[], query = ""): Found<Item>[] {
  const named = findNamed(items, query);
  return named.length > 0 ? named : findRelated(items, query);
}

/** The same, but everything where nothing fits, so that a small stock can be looked through. */
export function searchOrOffer<Item extends Described>(items: Item[], query = ""): Found<Item>[] {
  const found = search(items, query);
  return found.length > 0 ? found : items.map((item) => ({ item, similarity: 0 }));
}

/**
 * For sounds, where a heartbeat is no answer to "coffee": what only has something to do with the query doesn't
 * count as found, but leads what is offered.
 */
export function searchSounds<Item extends Described>(items: Item[], query = ""): Found<Item>[] {
  const named = findNamed(items, query);
  if (named.length > 0) return named;
  const related = findRelated(items, query).map(({ item }) => item);
  return [...new Set([...related, ...items])].map((item) => ({ item, similarity: 0 }));
}

function findNamed<Item extends Described>(items: Item[], query: string): Found<Item>[] {
  const wanted = wantedIn(query);
  if (wanted.length === 0) return items.map((item) => ({ item, similarity: 1 }));
  const named = items.map((item) => {
    const known = item.words.flatMap((word) => [word.toLowerCase(), ...word.split("_")]);
    const likenesses = wanted.map((one) =>
      Math.max(...known.map((word, place) => likeness(word, one) / (1 + place / 100))),
    );
    return { item, similarity: likenesses.reduce((a, b) => a + b) / wanted.length };
  });
  return bestFirst(named.filter(({ similarity }) => similarity > 0));
}

const meanings = new WeakMap<Described, Meaning>();
/** Winter has more to do with skiing, and lights with a disco; mountains have less to do with friends. */
const LEAST_NEARNESS = 0.035;

function findRelated<Item extends Described>(items: Item[], query: string): Found<Item>[] {
  const wanted = meaningOf(wantedIn(query));
  const related = items.map((item) => {
    const meaning = meanings.get(item) ?? meaningOf(item.words);
    meanings.set(item, meaning);
    return { item, similarity: nearness(meaning, wanted) / 2 };
  });
  return bestFirst(related.filter(({ similarity }) => similarity >= LEAST_NEARNESS / 2));
}

const bestFirst = <Item>(found: Found<Item>[]) => found.sort((a, b) => b.similarity - a.similarity);

const HAN = /\p{Script=Han}/u;

/** The words of a query. "A", "is" and their like say nothing beside longer ones. */
function wantedIn(query: string): string[] {
  const words = query.toLowerCase().match(/[\p{L}\p{N}_]+/gu) ?? [];
  const longer = words.filter((word) => word.length > 2 || HAN.test(word));
  return longer.length > 0 ? longer : words;
}

/** Other endings fit too, and in scripts without blanks a word inside of the query. */
function likeness(word: string, wanted: string): number {
  if (word === wanted || (HAN.test(word) && wanted.includes(word))) return 1;
  const [shorter, longer] = word.length < wanted.length ? [word, wanted] : [wanted, word];
  if (shorter.length < 3 || !longer.startsWith(shorter)) return 0;
  const ending = longer.slice(shorter.length);
  // "Car" isn't in a "card", nor "hot" in a "hotel".
  const isOtherEnding = shorter.length > 3 ? ending.length <= 3 : /^(e?s|ed|ing|y)$/.test(ending);
  return isOtherEnding ? 0.9 : 0;
}

/** A page of a list, counted from 1, with the number of the next one, if any. */
export function pageOf<Item>(items: Item[], page: number, size: number) {
  const end = page * size;
  return {
    items: items.slice(end - size, end),
    next_page: end < items.length ? page + 1 : undefined,
  };
}
