import { WordState } from "#app/contract";
import type { MergedSegment, ValidWord } from "../model/transcript.ts";
import { isGapWord, isInvisible } from "../model/words.ts";
import { TranscriptViewMode } from "./transcript-view-mode.ts";

export const WordOperation = {
  Correct: "correct",
  Delete: "delete",
  Restore: "restore",
  Split: "split",
  MergeDown: "merge-down",
} as const;
export type WordOperation = (typeof WordOperation)[keyof typeof WordOperation];

/** "add" opens a menu of its own. */
export type OfferedOperation = WordOperation | "add";

/** What can be done with the selected words. `word` is the one where the selection ended. */
export function offeredOperations(
  rows: readonly MergedSegment[],
  selected: readonly ValidWord[],
  word: ValidWord,
  viewMode: TranscriptViewMode,
): OfferedOperation[] {
  const shown = selected.filter((other) => !isInvisible(other));
  const deleted = shown.filter(({ state }) => state === WordState.DELETED);
  if (deleted.length === shown.length) return [WordOperation.Restore];

  const isCaption = viewMode === TranscriptViewMode.subtitle;
  const row = rows.findIndex(({ words }) => words.includes(word));
  const ends = [selected[0], selected[selected.length - 1]];
  const isInRow = ends.every((end) => rows[row]?.words.includes(end));
  const isText = deleted.length === 0 && isInRow && !isGapWord(word);
  const offers: [operation: OfferedOperation, isOffered: boolean][] = [
    ["add", isText],
    [WordOperation.Correct, isText],
    [WordOperation.Split, isText && isCaption && word !== rows[row].words[0]],
    [WordOperation.MergeDown, isText && isCaption && row < rows.length - 1],
    [WordOperation.Delete, !isCaption],
  ];
  return offers.flatMap(([operation, isOffered]) => (isOffered ? operation : []));
}
