import { memo } from "react";
import { cn } from "#ui";
import { type ValidWord, wordKey } from "../model/transcript.ts";
import { isFollowedByBlank, isInvisible, isShowedGapWord } from "../model/words.ts";
import { TranscriptViewMode } from "./transcript-view-mode.ts";

/** How a word is marked; the strongest mark shows. */
export type WordLook =
  | "highlighted"
  | "selected"
  | "selected-deleted"
  | "matched"
  | "deleted"
  | "silence"
  | "spoken"
  | "plain";

const looks: Record<WordLook, string> = {
  /** The match at which the user looks. */
  highlighted: "bg-brand text-brand-foreground",
  selected: "bg-brand/30",
  "selected-deleted": "bg-brand/30 text-foreground-tertiary line-through",
  matched: "bg-brand/15",
  deleted: "text-foreground-disabled line-through hover:bg-hover",
  silence: "",
  /** Under the playhead. */
  spoken: "text-brand",
  plain: "hover:bg-hover",
};

interface WordItemProps {
  word: ValidWord;
  viewMode: TranscriptViewMode;
  id: string;
  look: WordLook;
  /** Begins and ends a run of marked words. */
  isFirst: boolean;
  isLast: boolean;
}

/** One word, or a silence with its length. */
export const WordItem = memo(function WordItem({
  word,
  viewMode,
  id,
  look,
  isFirst,
  isLast,
}: WordItemProps) {
  const key = wordKey(word);
  if (isInvisible(word)) return <span data-word-id={key} />;

  const text = word.text.trim();
  const isCut = look === "deleted" || look === "selected-deleted";
  const punctuation = viewMode === TranscriptViewMode.subtitle ? "" : word.punctuation;
  return (
    <span
      id={id}
      data-word-id={key}
      className={cn(
        "inline-block max-w-full cursor-pointer select-none break-words",
        isFollowedByBlank(text) && "px-0.5",
        isFirst && "rounded-l",
        isLast && "rounded-r",
        looks[look],
      )}
    >
      {isShowedGapWord(word) ? (
        <span
          className={cn(
            "mx-0.5 rounded px-1.5 py-0.5 text-xs tabular-nums",
            !isCut && "bg-neutral-4 text-foreground-tertiary",
          )}
        >
          {((word.end_time - word.begin_time) / 1000).toFixed(1)}s
        </span>
      ) : (
        text + punctuation
      )}
    </span>
  );
});
