/** English words that lead into what follows them, so that no line of a caption should end with them. */

const words = (text: string) => new Set(text.split(/\s+/));

const conjunctions = words(
  `and or but nor because if unless whether although though while when whenever where wherever than
  as until till which who whom what how why`,
);
const prepositions = words(
  `of to at from with for into onto upon without during between among against toward towards beside
  besides beneath behind beyond within despite via per`,
);
/** These also end a thought: "get up", "the day before", "do that". */
const oftenAdverbs = words(
  `in on by up down out off over under about around through across along near inside outside above
  below before after since like so that`,
);
const determiners = words("a an the my your our their its every whose");
/** And these, too: "saw her", "have some". */
const oftenPronouns = words("her his this these those some any no each");

/** A line may end with them, but it reads badly: "she | told", "should | take", "the other | side". */
const leaning = words(
  `i you he she it we they there is are am was were be been do does did have has had will would can
  could shall should may might must not very too more most other one two three`,
);

/** One with a comma or a full stop behind it isn't found in any list: there its phrase ends. */
const bare = (word: string) =>
  word
    .toLowerCase()
    .replace(/’/g, "'")
    .replace(/^[^\p{L}]+/u, "");

/** Whether a word belongs to the one that follows it. */
export function leadsOn(word: string, next: string): boolean {
  const [own, following] = [bare(word), bare(next)];
  if (determiners.has(own) || conjunctions.has(own)) return true;
  // "What I look for and find".
  if (conjunctions.has(following)) return false;
  if (prepositions.has(own)) return true;
  return (oftenAdverbs.has(own) || oftenPronouns.has(own)) && !prepositions.has(following);
}

/** How badly a line break reads between two words of a clause, from 0 before a new phrase to 1. */
export function closeness(word: string, next: string, following = ""): number {
  const own = bare(next);
  const isNoun = determiners.has(own) || oftenPronouns.has(own);
  if (!isNoun && leadsOn(next, following)) return 0;
  return leaning.has(bare(word)) ? 1 : 0.5;
}
