import type { Span } from "./spans.ts";

const LONGEST_TITLE = 60;

/** What is said in the clip, and its best sentence as the title. */
export function describeClip(spans: readonly Span[], number: number, filmTitle: string) {
  const moments = spans.flat();
  const [best] = moments.filter(({ text }) => text).sort((a, b) => b.rating - a.rating);
  return {
    title: best ? titleOf(best.text) : `${filmTitle} ${number}`,
    description: moments.flatMap(({ text }) => capitalise(text) || []).join(" "),
  };
}

/** As much of a sentence as a title holds: if possible, up to a comma. */
function titleOf(sentence: string): string {
  const start = sentence.slice(0, LONGEST_TITLE + 1);
  const end = Math.max(start.search(/[.?!;](?=\s|$)/), start.lastIndexOf(", "));
  const isWhole = sentence.length <= LONGEST_TITLE;
  const title = isWhole ? sentence : start.slice(0, end > 0 ? end + 1 : start.lastIndexOf(" "));
  return capitalise(title.replace(/[\s.,;:!…–-]+$/, "").replace(UNFINISHED, ""));
}

/** Words that something has to follow. */
const UNFINISHED = /( (a|an|and|as|at|but|by|for|from|in|is|my|of|on|or|our|the|to|with))+$/i;

const capitalise = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);
