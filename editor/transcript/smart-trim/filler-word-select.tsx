import { useAtomValue } from "jotai";
import { type Dispatch, type SetStateAction, useState } from "react";
import { getErrorMsgFromServer, toast } from "#app";
import { useTranslation } from "#i18n";
import { Button, MultiSelect } from "#ui";
import { DictionaryDialog } from "./dictionary-dialog.tsx";
import {
  DICTIONARY_CAPACITY,
  fillerWordsAtom,
  saveFillerWords,
  WORD_MAX_LENGTH,
} from "./filler-words.ts";
import type { SmartTrimMatches } from "./find-smart-trim-matches.ts";
import type { PanelNotice } from "./panel-toast.tsx";

interface FillerWordSelectProps {
  found: SmartTrimMatches["fillers"];
  chosen: readonly string[];
  onChoose: Dispatch<SetStateAction<readonly string[]>>;
  onNotice: (notice: PanelNotice) => void;
}

/** Chooses which of the found filler words go, and adds others to the user's list. */
export function FillerWordSelect({ found, chosen, onChoose, onNotice }: FillerWordSelectProps) {
  const { t } = useTranslation();
  const fillerWords = useAtomValue(fillerWordsAtom);
  const [isListOpen, setListOpen] = useState(false);
  const [isDictionaryOpen, setDictionaryOpen] = useState(false);
  /** Offered even where the film doesn't have them; the newest first. */
  const [added, setAdded] = useState<readonly string[]>([]);
  const entries = [...new Set([...added, ...found.keys()])].filter((entry) =>
    fillerWords.includes(entry),
  );

  const add = async (text: string) => {
    const word = text.trim();
    const isFull = fillerWords.length >= DICTIONARY_CAPACITY;
    if (!word || word.length > WORD_MAX_LENGTH || isFull) return;
    if (fillerWords.includes(word)) {
      onNotice({ message: "Word already exists", type: "warning" });
      return;
    }
    try {
      await saveFillerWords((words) => [...new Set([...words, word])]);
      setAdded((others) => [word, ...others]);
      onChoose((entries) => [word, ...entries.filter((entry) => entry !== word)]);
    } catch (error) {
      toast.error(getErrorMsgFromServer(error));
    }
  };

  return (
    <>
      <MultiSelect
        open={isListOpen}
        onOpenChange={setListOpen}
        options={entries.map((entry) => ({ label: entry, value: entry }))}
        value={chosen}
        onChange={onChoose}
        itemsSuffix={(entry) => `(${found.get(entry)?.length ?? 0})`}
        placeholder={t("input text")}
        empty={t("No Filler words were detected")}
        allowAdd
        onAddOption={add}
        footer={
          <Button
            variant="link"
            size="text"
            onClick={() => {
              setListOpen(false);
              setDictionaryOpen(true);
            }}
          >
            {t("View All")}
          </Button>
        }
      />
      <DictionaryDialog
        open={isDictionaryOpen}
        onOpenChange={setDictionaryOpen}
        existingWords={fillerWords}
        onSave={(words) => saveFillerWords(() => words)}
        title={t("Add Filler Word")}
      />
    </>
  );
}
