import {
  type KeyboardEvent,
  useEffect,
  useEffectEvent,
  useId,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from "react";
import { useTranslation } from "#i18n";
import { Button, Input, type InputProps, QIconComponent } from "#ui";
import { changeTranscript } from "../../edits/edit-words.ts";
import { FoldOut } from "../../shared/fold-out.tsx";
import { MatchStepper } from "../../shared/match-stepper.tsx";
import { correctAllGroups } from "../model/text-edits.ts";
import type { MergedSegment, ValidWord } from "../model/transcript.ts";
import { wordsToSentence } from "../model/words.ts";
import type { FoundWords } from "../panel/found-words.ts";
import { findPhraseMatches, type PhraseMatches } from "./find-phrase-matches.ts";

interface CorrectAllPanelProps {
  open: boolean;
  mergedTranscript: MergedSegment[];
  /** What to correct wherever it is said. */
  selectedWords: readonly ValidWord[];
  /** The replacement, as far as it has been written in the list. */
  correctionValue: string;
  onFound: (found: FoundWords) => void;
  onCancel: () => void;
}

const nothing: PhraseMatches = { matchedGroups: [], currentMatchIndex: 0 };

/** Replaces some words wherever they are said. */
export function CorrectAllPanel({
  open,
  mergedTranscript,
  selectedWords,
  correctionValue,
  onFound,
  onCancel,
}: CorrectAllPanelProps) {
  const { t } = useTranslation();
  const field = useRef<HTMLInputElement>(null);
  const matches = useMemo(
    () => (open ? findPhraseMatches(mergedTranscript, selectedWords) : nothing),
    [open, mergedTranscript, selectedWords],
  );
  const { matchedGroups } = matches;
  const existing = matchedGroups.length > 0 ? wordsToSentence(selectedWords) : "";

  const [current, setCurrent] = useState(0);
  const [replacement, setReplacement] = useState("");
  const [lastMatches, setLastMatches] = useState(nothing);
  if (matches !== lastMatches) {
    setLastMatches(matches);
    setCurrent(matches.currentMatchIndex);
    setReplacement(existing && (correctionValue || existing));
  }

  const report = useEffectEvent(onFound);
  useEffect(() => {
    report({ matchedWords: matchedGroups.flat(), highlightWords: matchedGroups[current] ?? [] });
  }, [matchedGroups, current]);

  useLayoutEffect(() => {
    if (!open) return;
    field.current?.focus();
    field.current?.select();
  }, [open]);

  const isReady = matchedGroups.length > 0 && existing !== replacement;
  const correctAll = () => {
    changeTranscript((copy) => {
      correctAllGroups(copy, matchedGroups, replacement);
      return [];
    });
    onCancel();
  };
  /** As in the correction itself. */
  const takeKey = ({ key, nativeEvent }: KeyboardEvent) => {
    if (nativeEvent.isComposing) return;
    if (key === "Enter" && isReady) correctAll();
    if (key === "Escape") onCancel();
  };

  return (
    <FoldOut open={open}>
      <div className="flex items-end gap-2">
        <TextField label={t("Existing")} readOnly value={existing} />
        <QIconComponent
          name="lumora_common_system_arrowright_tree"
          size={14}
          className="mb-3 shrink-0"
        />
        <TextField
          ref={field}
          label={t("Replace")}
          value={replacement}
          onChange={({ target }) => setReplacement(target.value)}
          onKeyDown={takeKey}
        />
        <Button variant="icon" size="icon" aria-label={t("Close")} onClick={onCancel}>
          <QIconComponent name="lumora_common_system_close" size={16} />
        </Button>
      </div>
      <div className="flex items-center justify-end gap-4">
        <MatchStepper current={current} total={matchedGroups.length} onChange={setCurrent} />
        <Button variant="primary" disabled={!isReady} onClick={correctAll}>
          {t("Correct all")}
        </Button>
      </div>
    </FoldOut>
  );
}

function TextField({ label, ...input }: InputProps & { label: string }) {
  const { t } = useTranslation();
  const id = useId();
  return (
    <div className="min-w-0 flex-1">
      <label htmlFor={id} className="text-foreground-secondary text-sm">
        {label}
      </label>
      <Input id={id} placeholder={t("select words")} className="mt-1" {...input} />
    </div>
  );
}
