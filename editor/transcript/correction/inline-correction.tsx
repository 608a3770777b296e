import {
  type FocusEvent,
  type KeyboardEvent,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
} from "react";
import { useTranslation } from "#i18n";
import { Button, Popover, PopoverAnchor, PopoverContent, QIconComponent } from "#ui";
import { useOpenField } from "../../shared/open-fields.ts";
import { useClickOutside } from "../../shared/use-click-outside.ts";
import { mergeWords } from "../model/merge-words.ts";
import type { TranscriptWord, ValidWord } from "../model/transcript.ts";
import { wordsToSentence } from "../model/words.ts";

interface InlineCorrectionProps {
  words: ValidWord[];
  onCorrect: (newWords: TranscriptWord[]) => void;
  onCancel: () => void;
  /** The user wants this text wherever the words are said. */
  onViewMatches: (text: string) => void;
}

/** Words of the transcript, as a text to correct in its place. */
export function InlineCorrection({
  words,
  onCorrect,
  onCancel,
  onViewMatches,
}: InlineCorrectionProps) {
  const { t } = useTranslation();
  const box = useRef<HTMLSpanElement>(null);
  const bar = useRef<HTMLDivElement>(null);
  const isDone = useRef(false);
  const text = () => box.current?.textContent ?? "";
  const end = (how: () => void) => {
    isDone.current = true;
    how();
  };
  const cancel = () => end(onCancel);
  const confirm = (written = text()) => {
    if (isDone.current) return;
    const newWords = mergeWords(words, written);
    if (newWords === words) cancel();
    else end(() => onCorrect(newWords));
  };

  // At once: in the list, a Backspace that comes before would delete the words.
  useLayoutEffect(() => {
    box.current?.focus();
    if (box.current) getSelection()?.selectAllChildren(box.current);
    getSelection()?.collapseToEnd();
  }, []);
  // What was written also counts when the list is scrolled so far that the box goes.
  const keep = useEffectEvent(confirm);
  useEffect(() => {
    const element = box.current;
    return () => keep(element?.textContent ?? "");
  }, []);
  useClickOutside(box, ({ target }) => {
    if (!(target instanceof Node && bar.current?.contains(target))) confirm();
  });

  useOpenField(() => confirm());

  // Once the keyboard is elsewhere, an Undo may change the words that the box stands for.
  const leave = ({ relatedTarget }: FocusEvent) => {
    const isWithin = [box, bar].some(({ current }) => current?.contains(relatedTarget));
    if (relatedTarget && !isWithin) confirm();
  };

  const takeKey = (press: KeyboardEvent) => {
    press.stopPropagation();
    // Of a word that is still being composed, as in Chinese, these keys belong to the input method.
    if (press.nativeEvent.isComposing) return;
    if (press.key === "Enter") {
      press.preventDefault();
      confirm();
    } else if (press.key === "Escape") cancel();
  };

  return (
    <Popover open>
      <PopoverAnchor asChild>
        {/* biome-ignore lint/a11y/useSemanticElements: a text field can't flow with the line */}
        <span
          ref={box}
          role="textbox"
          tabIndex={0}
          aria-label={t("Correct")}
          contentEditable="plaintext-only"
          suppressContentEditableWarning
          data-immune_to_use_word_selection
          onBlur={leave}
          onKeyDown={takeKey}
          onDoubleClick={(press) => press.stopPropagation()}
          className="whitespace-pre-wrap rounded bg-neutral-3 px-1 py-0.5 outline-2 outline-brand"
        >
          {wordsToSentence(words)}
        </span>
      </PopoverAnchor>
      <PopoverContent
        ref={bar}
        sideOffset={8}
        className="flex items-center gap-1 p-1"
        onOpenAutoFocus={(event) => event.preventDefault()}
        onInteractOutside={(event) => event.preventDefault()}
        onMouseDown={(press) => press.preventDefault()}
        onBlur={leave}
        onKeyDown={(press) => press.stopPropagation()}
        onEscapeKeyDown={cancel}
      >
        <Button variant="ghost" size="sm" onClick={() => confirm()}>
          <QIconComponent name="lumora_common_system_tick" size={14} />
          {t("Correct")}
        </Button>
        <Button variant="ghost" size="sm" onClick={() => end(() => onViewMatches(text()))}>
          <QIconComponent name="lumora_common_system_doubletick" size={14} />
          {t("Correct All")}
        </Button>
        <span className="h-4 w-px bg-border" />
        <Button variant="ghost" size="sm" onClick={cancel}>
          {t("Cancel")}
        </Button>
      </PopoverContent>
    </Popover>
  );
}
