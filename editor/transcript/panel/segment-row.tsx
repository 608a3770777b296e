import { atom, useAtomValue } from "jotai";
import { type CSSProperties, Fragment, use, useLayoutEffect, useMemo, useRef } from "react";
import { LStorage, secondToTime } from "#app";
import { WordState } from "#app/contract";
import { useTranslation } from "#i18n";
import { Button, QIconComponent } from "#ui";
import { deleteLine } from "../../edits/edit-words.ts";
import { BrollIndicatorBadge } from "../../materials/broll-indicator-badge.tsx";
import { currentTimeAtom } from "../../state/playback.ts";
import { isBrollIndicator } from "../model/broll-indicator.ts";
import { type MergedSegment, type ValidWord, wordKey } from "../model/transcript.ts";
import { isShowedGapWord, wordsToSentence } from "../model/words.ts";
import { type RowMarks, RowMarksContext } from "./row-marks.ts";
import { TranscriptViewMode } from "./transcript-view-mode.ts";
import { WordItem, type WordLook } from "./word-item.tsx";

interface SegmentRowProps {
  segment: MergedSegment;
  rowIndex: number;
  style: CSSProperties;
  /** Gets the height that the row takes, in pixels, whenever it may be another one. */
  onMeasure: (height: number) => void;
}

/** One row of the transcript: its time and its words. */
export function SegmentRow({ segment, rowIndex, style, onMeasure }: SegmentRowProps) {
  const { t } = useTranslation();
  const marks = use(RowMarksContext);
  const { viewMode, editor } = marks;
  const { words, begin_time, end_time } = segment;
  const spoken = useSpokenWord(words);
  const looks = words.map((word, index) => lookOf(word, marks, index === spoken));
  const isEdited = words.some((word) => editor?.words.includes(word));

  const row = useRef<HTMLDivElement>(null);
  const measure = () => onMeasure(row.current?.offsetHeight ?? 0);
  useLayoutEffect(measure);

  return (
    // biome-ignore lint/a11y/useSemanticElements: the list around it is made of plain elements too
    <div ref={row} role="listitem" onInput={measure} style={style} className="group/row px-6 py-2">
      <div
        data-start-time={begin_time / 1000}
        className="mb-1 text-foreground-tertiary text-xs tabular-nums"
      >
        {secondToTime(begin_time / 1000)} - {secondToTime(end_time / 1000)}
        {LStorage.checkDebugMode() && ` (${wordsToSentence(words).length})`}
      </div>
      <div id={`allWordsView-${rowIndex}`} className="text-base leading-8">
        {words.map((word, index) => {
          if (isEdited && editor?.words.includes(word))
            return word === editor.words[0] && <Fragment key="editor">{editor.box}</Fragment>;
          const key = wordKey(word);
          // An element stays with its word: a press on it may end a correction that moves the keys.
          const isFirstThen = word.begin_time !== words[index - 1]?.begin_time;
          return (
            <Fragment key={isFirstThen ? word.begin_time : key}>
              {word.brolls?.filter(isBrollIndicator).map((indicator) => (
                <BrollIndicatorBadge
                  key={indicator.trackPosition.assetId}
                  indicator={indicator}
                  wordId={key}
                  canInteract
                />
              ))}
              <WordItem
                word={word}
                viewMode={viewMode}
                id={`wordIdInRow-${rowIndex}-${index}`}
                look={looks[index]}
                isFirst={looks[index] !== looks[index - 1]}
                isLast={looks[index] !== looks[index + 1]}
              />
            </Fragment>
          );
        })}
      </div>
      {viewMode === TranscriptViewMode.subtitle && (
        <Button
          variant="icon"
          size="chevron"
          aria-label={t("Delete")}
          // The second click of two would take the next line, which has moved up.
          onClick={({ detail }) => detail < 2 && deleteLine(words)}
          className="absolute top-1 right-4 opacity-0 focus-visible:opacity-100 group-hover/row:opacity-100"
        >
          <QIconComponent name="lumora_common_system_delete" size={14} />
        </Button>
      )}
    </div>
  );
}

/** Index of the word under the playhead. Only the row that holds it is drawn anew as the film plays. */
function useSpokenWord(words: readonly ValidWord[]): number {
  const spokenWordAtom = useMemo(
    () =>
      atom((get) => {
        const time = get(currentTimeAtom);
        return words.findIndex(
          ({ adjustedBegin, adjustedEnd }) => adjustedBegin <= time && time < adjustedEnd,
        );
      }),
    [words],
  );
  return useAtomValue(spokenWordAtom);
}

function lookOf(word: ValidWord, marks: RowMarks, isSpoken: boolean): WordLook {
  const key = wordKey(word);
  const isDeleted = word.state === WordState.DELETED;
  if (marks.highlightWords.has(key)) return "highlighted";
  if (marks.selectedWords.has(key)) return isDeleted ? "selected-deleted" : "selected";
  if (isDeleted) return "deleted";
  if (marks.matchedWords.has(key)) return "matched";
  if (isShowedGapWord(word)) return "silence";
  return isSpoken ? "spoken" : "plain";
}
