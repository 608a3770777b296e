/** Said in every film, and in every wish for one. They tell nothing. */
const commonWords = new Set(
  `a about after again all also am an and any are as at be because been before being but by can could
  did do does doing down each few for from get go going got had has have having he her here hers him his
  how i if in into is it its just know let like made make me more most my no nor not now of off on once
  one only or other our out over own really right said same say see she should so some such than that
  the their them then there these they thing things this those through to too under until up us very was
  way we well were what when where which while who why will with would yes you your
  clip clips cut film footage keep only part parts please remove scene scenes section sections segment
  segments sentence sentences show shot shots video videos want find leave delete skip drop without
  moment moments silent silence silences quiet pause pauses`.split(/\s+/),
);

/** Enough of the word to find "batteries" by "battery". */
const stemOf = (word: string) =>
  word.replace(/(?<=\w{2})ies$/, "y").replace(/(?<=\w{3})(ing|ed|es|ly|e|(?<!s)s)$/, "");

/** What a text is about: the stems of its words, without those that tell nothing. */
export function tellingWords(text: string): Set<string> {
  const words =
    text
      .toLowerCase()
      .replaceAll("’", "'")
      .match(/[a-z0-9][a-z0-9'-]*/g) ?? [];
  const telling = words
    .filter((word) => !word.endsWith("n't"))
    .map((word) => word.replace(/'\w*$/, ""))
    .filter((word) => word.length > 1 && !commonWords.has(word));
  return new Set(telling.map(stemOf));
}

const [removing, keeping] = [
  /\b(don'?t|do not|no|not|without|remove|delete|cut|skip|drop|leave out|exclude|avoid|except|não|sem|remov[ae]r?|tir[ae]r?)\b|不|别|去掉|删/i,
  /\b(keep|find|show|want|only|include|manter|mantenha|mostr[ae]r?|quero)\b|保留|想|找/i,
];

/** What the user wants to see and what not, in words as they may be said in the film. */
export interface Wishes {
  wanted: Set<string>;
  unwanted: Set<string>;
}

/** Reads "Keep the part about the battery, remove the greeting and the price." */
export function readWishes(text: string): Wishes {
  const wishes: Wishes = { wanted: new Set(), unwanted: new Set() };
  const plain = text
    .replaceAll("’", "'")
    .replace(/\b(don't|do not|never) (remove|delete|cut|skip|drop)\b/gi, "keep");
  for (const sentence of plain.split(/[.;!?\n。；！？]+|\bbut\b/i)) {
    let list = wishes.wanted;
    for (const clause of sentence.split(/[,，、]|\band\b/i)) {
      // A clause without a verb goes on with the one before.
      if (removing.test(clause)) list = wishes.unwanted;
      else if (keeping.test(clause)) list = wishes.wanted;
      for (const word of tellingWords(clause)) list.add(word);
    }
  }
  return wishes;
}

const prices =
  /[$€£¥]\s?\d|\d\s?[$€£¥]|\d\s?% off|\b(dollars?|bucks?|euros?|cents?|yuan|pesos?|reais|rupees?|prices?|priced|discounts?|percent off|half off|on sale)\b|\bcosts? (only |just |about )?\d/i;

/** Whether a sentence tells what something costs. */
export const tellsPrice = (text: string): boolean => prices.test(text);

/** Whether somebody who writes these words means prices. */
export const meansPrices = (words: ReadonlySet<string>): boolean =>
  [...tellingWords("price cost discount")].some((word) => words.has(word));
