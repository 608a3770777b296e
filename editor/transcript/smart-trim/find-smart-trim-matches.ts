import { WordState } from "#app/contract";
import type { MergedSegment, ValidWord } from "../model/transcript.ts";
import { isFollowedByBlank, isGapWord, isShowedGapWord } from "../model/words.ts";

/** Silences are found from this length on, in seconds. */
export const SILENCE_SPEED_SECONDS = { slow: 2, medium: 1, fast: 0.5 };
export type SilenceSpeed = keyof typeof SILENCE_SPEED_SECONDS;

/** A silence, or the words of a filler with the short silence after them. */
export type MatchGroup = ValidWord[];

export interface SmartTrimMatches {
  silences: MatchGroup[];
  /** By their entry of the filler list, in the order in which entries were found. */
  fillers: Map<string, MatchGroup[]>;
}

interface SmartTrimSearch {
  /** Silences that are longer than this are found; nothing for none. */
  longerThan?: number;
  /** Words and phrases. */
  fillerWords: readonly string[];
}

/** The same each time, so that nobody has to look at it again. */
const nothing: SmartTrimMatches = { silences: [], fillers: new Map() };

/** Finds what is usually cut from a recording. */
export function findSmartTrimMatches(
  rows: readonly MergedSegment[],
  { longerThan, fillerWords }: SmartTrimSearch,
): SmartTrimMatches {
  if (longerThan === undefined && fillerWords.length === 0) return nothing;
  const silences: MatchGroup[] = [];
  const fillers = new Map<string, MatchGroup[]>();
  const entries = new Map<string, string>();
  for (const entry of fillerWords)
    if (!entries.has(entry.toLowerCase())) entries.set(entry.toLowerCase(), entry);
  const longest = Math.max(...fillerWords.map((entry) => entry.length), 0);

  /** Gives the list to which the group was added. */
  const file = (text: string, group: MatchGroup) => {
    const entry = entries.get(text);
    if (entry === undefined) return undefined;
    const groups = fillers.get(entry) ?? [];
    fillers.set(entry, groups);
    groups.push(group);
    return groups;
  };

  for (const { words } of rows) {
    const texts = words.map(({ text }) => text.trim().toLowerCase());
    words.forEach((word, start) => {
      if (word.state === WordState.DELETED) return;
      if (isGapWord(word)) {
        const length = (word.end_time - word.begin_time) / 1000;
        if (longerThan !== undefined && length > longerThan) silences.push([word]);
        return;
      }
      let filed = file(texts[start], [word]);

      // A phrase has the punctuation of its first word alone.
      let phrase = withBlank(texts[start] + word.punctuation, texts[start]);
      for (let end = start + 1; end < words.length; end++) {
        const next = words[end];
        const isOver = phrase.trimEnd().length > longest || isShowedGapWord(next);
        if (isOver || next.state === WordState.DELETED) break;
        phrase += withBlank(texts[end], texts[end]);
        const text = phrase.trim();
        if (!entries.has(text)) continue;
        // With the silence after it, it takes the place of itself without.
        if (isGapWord(next)) filed?.pop();
        filed = file(text, words.slice(start, end + 1));
      }
    });
  }
  return { silences, fillers };
}

function withBlank(text: string, word: string): string {
  return word !== "" && isFollowedByBlank(word) ? `${text} ` : text;
}
