import type { MergedSegment } from "../model/transcript.ts";
import { hasLetters, isCaptionWord } from "../model/words.ts";
import { TranscriptViewMode } from "./transcript-view-mode.ts";

/** The rows as the list shows them: as captions without deleted words, silences and what is left empty. */
export function displayedRows(
  rows: MergedSegment[],
  viewMode: TranscriptViewMode,
): MergedSegment[] {
  if (viewMode === TranscriptViewMode.transcript) return rows;
  return rows.flatMap((row) => {
    const words = row.words.filter(isCaptionWord);
    return words.some(hasLetters) ? { ...row, words, wordCount: words.length } : [];
  });
}
