import { type PointerEvent, useMemo, useRef } from "react";
import type { ListImperativeAPI } from "react-virtualized";
import { WordState } from "#app/contract";
import { useTranslation } from "#i18n";
import { lazily } from "../../model/lazily.ts";
import { useSize } from "../../shared/use-size.ts";
import { type MergedSegment, type ValidWord, wordKey } from "../model/transcript.ts";
import { isInvisible } from "../model/words.ts";
import { displayedRows } from "./displayed-rows.ts";
import type { FoundWords } from "./found-words.ts";
import { findWordElement } from "./nearest-word.ts";
import { offeredOperations, WordOperation } from "./offered-operations.ts";
import { type RowMarks, RowMarksContext } from "./row-marks.ts";
import { selectByKeys } from "./select-by-keys.ts";
import { TranscriptViewMode } from "./transcript-view-mode.ts";
import { useDoublePressedWord } from "./use-double-pressed-word.ts";
import { useFollowPlayhead } from "./use-follow-playhead.ts";
import { usePointerSelection } from "./use-pointer-selection.ts";
import { useReachedByTab } from "./use-reached-by-tab.ts";
import { useShownMatch } from "./use-shown-match.ts";
import { useWordEdits } from "./use-word-edits.tsx";
import { useWordSelection } from "./use-word-selection.ts";
import { VirtualRows } from "./virtual-rows.tsx";
import { WordOperations } from "./word-operations.tsx";

interface TranscriptListProps extends FoundWords {
  mergedTranscript: MergedSegment[];
  viewMode: TranscriptViewMode;
  /** Words can be changed from here. */
  showMenu: boolean;
  onSelect?: (words: readonly ValidWord[]) => void;
  onWordClick: (word: ValidWord) => void;
  /** The user wants this text wherever the words are said. */
  onViewMatches: (text: string, words: readonly ValidWord[]) => void;
}

/** The words of the film, to select and to edit. */
export function TranscriptList(props: TranscriptListProps) {
  const box = useRef<HTMLDivElement>(null);
  const size = useSize(box);
  return (
    <div ref={box} className="min-h-0 flex-1">
      {props.mergedTranscript.length === 0 && <NoWords />}
      {size && props.mergedTranscript.length > 0 && (
        <WordList key={props.viewMode} {...props} {...size} />
      )}
    </div>
  );
}

function NoWords() {
  const { t } = useTranslation();
  return (
    <p className="px-6 pt-14 text-center text-foreground-tertiary text-sm">
      {t("This film has no transcript. You can cut it on the timeline.")}
    </p>
  );
}

function WordList({
  mergedTranscript,
  viewMode,
  showMenu,
  matchedWords,
  highlightWords,
  onSelect,
  onWordClick,
  onViewMatches,
  width,
  height,
}: TranscriptListProps & { width: number; height: number }) {
  const list = useRef<ListImperativeAPI>(null);
  const element = useRef<HTMLDivElement>(null);
  const bar = useRef<HTMLDivElement>(null);
  const rows = useMemo(
    () => displayedRows(mergedTranscript, viewMode),
    [mergedTranscript, viewMode],
  );
  const shownWords = useMemo(() => lazily(() => rows.flatMap((row) => row.words)), [rows]);
  const placeOf = (key: string) => shownWords().findIndex((word) => wordKey(word) === key);
  const rowOf = (word: ValidWord) => rows.findIndex((row) => row.words.includes(word));
  const rest = useFollowPlayhead(list, rows);

  const reveal = (word: ValidWord) => {
    rest();
    const shown = element.current && findWordElement(element.current, wordKey(word));
    if (shown) shown.scrollIntoView({ block: "nearest" });
    else list.current?.scrollToRow({ index: rowOf(word) });
  };

  const selection = useWordSelection(shownWords, (selected, last) => {
    reveal(last);
    onSelect?.(selected);
    if (selected[0].state === WordState.NORMAL) onWordClick(selected[0]);
  });
  usePointerSelection(element, placeOf, selection);
  const { operatorWord, selectedWords } = selection;

  /** Ends the selection with an edit; the keyboard is in the list again. */
  const finish = (edit: () => void) => {
    rest();
    edit();
    selection.clear();
    element.current?.focus({ preventScroll: true });
  };
  const { operations, editor } = useWordEdits({ selection, finish, onWordClick, onViewMatches });

  useShownMatch(highlightWords, (word) => {
    const index = rowOf(word);
    if (index < 0) return;
    rest();
    list.current?.scrollToRow({ index, align: "center" });
  });

  const matchedKeys = useMemo(() => new Set(matchedWords.map(wordKey)), [matchedWords]);
  const marks: RowMarks = {
    viewMode,
    selectedWords,
    matchedWords: matchedKeys,
    highlightWords: new Set(highlightWords.map(wordKey)),
    editor,
  };

  const keys = selectByKeys({
    list: element,
    shownWords,
    selection,
    placeOf,
    onMove: reveal,
    onDelete: () => {
      const isKept = selection.words.some(({ state }) => state === WordState.NORMAL);
      if (showMenu && isKept && viewMode === TranscriptViewMode.transcript) operations.delete();
    },
    onEnter: () => {
      if (operatorWord) bar.current?.querySelector("button")?.focus();
      else if (selection.focus !== undefined) selection.finish(selection.focus);
    },
  });

  const offered =
    showMenu && operatorWord && !isInvisible(operatorWord)
      ? offeredOperations(rows, selection.words, operatorWord, viewMode)
      : [];
  /** Material that words are marked with has a menu of its own, in the place of the bar. */
  const noteButton = ({ target }: PointerEvent) => {
    rest();
    if (target instanceof Element && target.closest("button")) selection.closeOperator();
  };
  const reachedByTab = useReachedByTab();
  const doublePresses = useDoublePressedWord(() => {
    if (offered.includes(WordOperation.Correct)) operations.correct();
  });

  return (
    <RowMarksContext value={marks}>
      <div
        {...keys}
        {...reachedByTab.listeners}
        {...doublePresses}
        onWheel={rest}
        onPointerDown={noteButton}
        onPointerUp={rest}
      >
        <VirtualRows
          ref={list}
          elementRef={element}
          rows={rows}
          width={width}
          height={height}
          isFramed={reachedByTab.isReached}
        />
      </div>
      {operatorWord && offered.length > 0 && (
        <WordOperations
          ref={bar}
          list={element}
          operations={offered}
          onClick={(operation) => operations[operation](operatorWord)}
          closePopup={selection.closeOperator}
          onLeave={() => element.current?.focus()}
          word={operatorWord}
          wordId={wordKey(operatorWord)}
          selectedWords={selectedWords}
        />
      )}
    </RowMarksContext>
  );
}
