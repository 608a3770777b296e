import { useSetAtom } from "jotai";
import { store } from "#app/store";
import { type SourceText, useTranslation } from "#i18n";
import { DropdownMenuItem, type IconName, QIconComponent } from "#ui";
import { brollPanelOpenAtom, onViewBroll } from "../state/material.ts";
import { transcriptAtom } from "../state/transcript.ts";
import type { BrollType } from "../transcript/model/broll-indicator.ts";
import { parseWordKey, type ValidWord } from "../transcript/model/transcript.ts";
import { wordsToSentence } from "../transcript/model/words.ts";

const items: { type: BrollType; label: SourceText; icon: IconName }[] = [
  { type: "audio", label: "Add Sound Effect", icon: "lumora_common_system_music_sound" },
  { type: "photo", label: "Add Image", icon: "lumora_common_system_picture_photo" },
  { type: "video", label: "Add B-roll", icon: "lumora_common_system_broll" },
  { type: "emoji", label: "Add Emoji", icon: "lumora_common_system_emoji" },
];

interface AddMenuProps {
  /** Key of the word that gets the material. */
  wordId: string;
  word: ValidWord;
  /** Keys; their words are what is searched for at first. */
  selectedWords: ReadonlySet<string>;
  /** Closes the operations bar. */
  close: () => void;
}

/** Entries of a menu: what to add to a word. A choice opens the search for it. */
export function AddMenu({ wordId, word, selectedWords, close }: AddMenuProps) {
  const { t } = useTranslation();
  const openPanel = useSetAtom(brollPanelOpenAtom);
  const request = useSetAtom(onViewBroll);

  const choose = (type: BrollType) => {
    const transcript = store.get(transcriptAtom);
    const selected = [...selectedWords].flatMap((key) => {
      const { segmentIndex, wordIndex } = parseWordKey(key);
      return transcript[segmentIndex]?.words[wordIndex] ?? [];
    });
    openPanel(true);
    request({
      type,
      word,
      wordId,
      segmentText: transcript[word.segmentIndex].words.map(({ text }) => text).join(""),
      selectedWordsText: wordsToSentence(selected),
    });
    close();
  };

  return items.map(({ type, label, icon }) => (
    <DropdownMenuItem key={type} onSelect={() => choose(type)}>
      <QIconComponent name={icon} size={16} />
      {t(label)}
    </DropdownMenuItem>
  ));
}
