import {
  type MouseEvent,
  type PointerEvent,
  useEffect,
  useEffectEvent,
  useMemo,
  useRef,
  useState,
} from "react";
import type { ListImperativeAPI } from "react-virtualized";
import { WordState } from "#app/contract";
import { useTranslation } from "#i18n";
import { breakLine, changeWords, correctWords, mergeDown } from "../../edits/edit-words.ts";
import { lazily } from "../../model/lazily.ts";
import { useSize } from "../../shared/use-size.ts";
import { InlineCorrection } from "../correction/inline-correction.tsx";
import { type MergedSegment, type ValidWord, wordKey } from "../model/transcript.ts";
import { isHiddenGapWord } from "../model/words.ts";
import { displayedRows } from "./displayed-rows.ts";
import type { FoundWords } from "./found-words.ts";
import { findWordElement } from "./nearest-word.ts";
import { offeredOperations, WordOperation } from "./offered-operations.ts";
import { type RowMarks, RowMarksContext } from "./row-marks.ts";
import { selectByKeys } from "./select-by-keys.ts";
import { TranscriptViewMode } from "./transcript-view-mode.ts";
import { useFollowPlayhead } from "./use-follow-playhead.ts";
import { usePointerSelection } from "./use-pointer-selection.ts";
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

  const [corrected, setCorrected] = useState<ValidWord[]>();
  const isCorrecting = corrected === selection.words;

  /** Ends the selection with an edit; the keyboard is in the list again. */
  const finish = (edit: () => void) => {
    rest();
    edit();
    selection.clear();
    element.current?.focus({ preventScroll: true });
  };
  const changeSelected = (newState: WordState) =>
    finish(() => {
      changeWords(selection.words, newState);
      if (selection.words.length === 1) onWordClick(selection.words[0]);
    });
  const operations = {
    correct: () => {
      selection.closeOperator();
      setCorrected(selection.words);
    },
    delete: () => changeSelected(WordState.DELETED),
    restore: () => changeSelected(WordState.NORMAL),
    split: (word: ValidWord) => finish(() => breakLine(word)),
    "merge-down": (word: ValidWord) => finish(() => mergeDown(word)),
  };

  /** Begin of the match that was last brought into view; an edit elsewhere leaves the list alone. */
  const shownMatch = useRef<number>(undefined);
  const showHighlight = useEffectEvent(([word]: readonly ValidWord[]) => {
    const index = word ? rowOf(word) : -1;
    const isShown = word?.begin_time === shownMatch.current;
    shownMatch.current = word?.begin_time;
    if (index < 0 || isShown) return;
    rest();
    list.current?.scrollToRow({ index, align: "center" });
  });
  useEffect(() => showHighlight(highlightWords), [highlightWords]);

  const matchedKeys = useMemo(() => new Set(matchedWords.map(wordKey)), [matchedWords]);
  const marks: RowMarks = {
    viewMode,
    selectedWords,
    matchedWords: matchedKeys,
    highlightWords: new Set(highlightWords.map(wordKey)),
    editor: isCorrecting
      ? {
          words: corrected,
          box: (
            <InlineCorrection
              words={corrected}
              onCorrect={(newWords) => finish(() => correctWords(newWords, corrected))}
              onCancel={() => finish(() => {})}
              onViewMatches={(text) => finish(() => onViewMatches(text, corrected))}
            />
          ),
        }
      : undefined,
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
    showMenu && operatorWord && !isHiddenGapWord(operatorWord)
      ? offeredOperations(rows, selection.words, operatorWord, viewMode)
      : [];
  /** Material that words are marked with has a menu of its own, in the place of the bar. */
  const noteButton = ({ target }: PointerEvent) => {
    rest();
    if (target instanceof Element && target.closest("button")) selection.closeOperator();
  };
  /** The first press of two may have been on the operations bar, which was over the word. */
  const firstPressed = useRef<Element>(null);
  const notePress = ({ target, detail }: MouseEvent) => {
    if (detail === 1) firstPressed.current = wordElementOf(target);
  };
  const correctAtOnce = ({ target }: MouseEvent) => {
    const word = wordElementOf(target);
    const isMeant = word !== null && word === firstPressed.current;
    if (isMeant && offered.includes(WordOperation.Correct)) operations.correct();
  };

  return (
    <RowMarksContext value={marks}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the list inside takes the keys, and Enter leads to the same */}
      <div
        {...keys}
        onWheel={rest}
        onPointerDown={noteButton}
        onPointerUp={rest}
        onMouseDown={notePress}
        onDoubleClick={correctAtOnce}
      >
        <VirtualRows ref={list} elementRef={element} rows={rows} width={width} height={height} />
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

function wordElementOf(target: EventTarget): Element | null {
  return target instanceof Element ? target.closest("[data-word-id]") : null;
}
