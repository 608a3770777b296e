import { useState } from "react";
import { getErrorMsgFromServer, toast, useLatest } from "#app";
import { useTranslation } from "#i18n";
import {
  Button,
  Dialog,
  DialogContent,
  DialogFooter,
  DialogHeader,
  DialogTitle,
  InputWithButton,
  QIconComponent,
} from "#ui";
import { WordInput } from "../../shared/word-input.tsx";
import { DICTIONARY_CAPACITY, WORD_MAX_LENGTH } from "./filler-words.ts";

interface DictionaryDialogProps {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  title: string;
  existingWords: readonly string[];
  /** Rejects when the words weren't stored. */
  onSave: (words: string[]) => Promise<void>;
}

/** Edits a list of words. Nothing counts before it is saved. */
export function DictionaryDialog({
  open,
  onOpenChange,
  title,
  existingWords,
  onSave,
}: DictionaryDialogProps) {
  const { t } = useTranslation();
  const [words, setWords] = useState<readonly string[]>([]);
  const shownWords = useLatest(words);
  const [edited, setEdited] = useState<string>();
  const [editedLength, setEditedLength] = useState(0);
  const [isSaving, setSaving] = useState(false);
  const [wasOpen, setWasOpen] = useState(false);
  if (open !== wasOpen) {
    setWasOpen(open);
    setWords(existingWords);
    setEdited(undefined);
  }
  const isFull = words.length >= DICTIONARY_CAPACITY;

  /** The word as it may stand in the list; nothing for one that may not. */
  const check = (text: string) => {
    const word = text.trim();
    if (!word || word.length > WORD_MAX_LENGTH) return undefined;
    if (!words.includes(word)) return word;
    toast.error(t("Word already exists"));
    return undefined;
  };
  const add = (text: string) => {
    const word = isFull ? undefined : check(text);
    if (word) setWords([word, ...words]);
  };
  const edit = (word: string) => {
    setEdited(word);
    setEditedLength(word.length);
  };
  const replace = (old: string, text: string) => {
    const word = text.trim() === old ? old : check(text);
    if (!word) return;
    setWords(words.map((other) => (other === old ? word : other)));
    setEdited(undefined);
  };
  const save = async () => {
    setSaving(true);
    try {
      await onSave([...words]);
      // What was changed meanwhile is still to be saved.
      if (shownWords.current === words) onOpenChange(false);
    } catch (error) {
      toast.error(getErrorMsgFromServer(error));
    } finally {
      setSaving(false);
    }
  };

  return (
    <Dialog open={open} onOpenChange={onOpenChange}>
      <DialogContent
        aria-describedby={undefined}
        onInteractOutside={(press) => press.preventDefault()}
        // It ends the edit of a word first.
        onEscapeKeyDown={(press) => {
          if (edited !== undefined) press.preventDefault();
        }}
      >
        <DialogHeader>
          <DialogTitle>{title}</DialogTitle>
        </DialogHeader>
        <InputWithButton
          variant="add"
          maxLength={WORD_MAX_LENGTH}
          placeholder={t("Enter word")}
          aria-label={t("Enter word")}
          onClick={add}
        />
        <ul className="flex max-h-80 flex-wrap gap-2 overflow-y-auto">
          {words.map((word) => (
            <li key={word}>
              {word === edited ? (
                <WordInput
                  defaultValue={word}
                  maxLength={WORD_MAX_LENGTH}
                  onInputChange={(text) => setEditedLength(text.length)}
                  onConfirm={(text) => replace(word, text)}
                  onCancel={() => setEdited(undefined)}
                />
              ) : (
                <Chip
                  word={word}
                  onEdit={() => edit(word)}
                  onRemove={() => setWords(words.filter((other) => other !== word))}
                />
              )}
            </li>
          ))}
        </ul>
        <p role="status" className="text-sm text-warning empty:hidden">
          {edited !== undefined &&
            editedLength >= WORD_MAX_LENGTH &&
            t({
              text: "Word length cannot exceed {count} characters",
              params: { count: WORD_MAX_LENGTH },
            })}
          {isFull && t("Dictionary capacity reached")}
        </p>
        <DialogFooter>
          <Button onClick={() => onOpenChange(false)}>{t("Cancel")}</Button>
          <Button variant="primary" loading={isSaving} onClick={save}>
            {t("Save")}
          </Button>
        </DialogFooter>
      </DialogContent>
    </Dialog>
  );
}

interface ChipProps {
  word: string;
  onEdit: () => void;
  onRemove: () => void;
}

function Chip({ word, onEdit, onRemove }: ChipProps) {
  const { t } = useTranslation();
  return (
    <span className="flex items-center gap-1 rounded-md bg-neutral-4 py-1 pr-1 pl-3 text-sm">
      <button type="button" onClick={onEdit} className="cursor-pointer">
        {word}
      </button>
      <Button
        variant="close"
        size="none"
        aria-label={`${t("Remove")} ${word}`}
        className="size-5"
        onClick={onRemove}
      >
        <QIconComponent name="lumora_common_system_close" size={12} />
      </Button>
    </span>
  );
}
