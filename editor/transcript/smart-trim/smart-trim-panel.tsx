import { useAtomValue } from "jotai";
import { useEffect, useEffectEvent, useId, useMemo, useState } from "react";
import { WordState } from "#app/contract";
import { store } from "#app/store";
import { useTranslation } from "#i18n";
import { Button, Checkbox, QIconComponent, Slider } from "#ui";
import { toggleWordsStateAtom } from "../../edits/toggle-words.ts";
import { FoldOut } from "../../shared/fold-out.tsx";
import { MatchStepper } from "../../shared/match-stepper.tsx";
import type { MergedSegment } from "../model/transcript.ts";
import { isGapWord } from "../model/words.ts";
import type { FoundWords } from "../panel/found-words.ts";
import { FillerWordSelect } from "./filler-word-select.tsx";
import { fillerWordsAtom } from "./filler-words.ts";
import {
  findSmartTrimMatches,
  type MatchGroup,
  SILENCE_SPEED_SECONDS,
  type SilenceSpeed,
} from "./find-smart-trim-matches.ts";
import { type PanelNotice, PanelToast } from "./panel-toast.tsx";

/** Places of the speeds on their slider. */
const SILENCE_SPEED_MARKS: Record<SilenceSpeed, number> = { fast: 0, medium: 50, slow: 100 };
const speeds: SilenceSpeed[] = ["fast", "medium", "slow"];
const marks = [
  { value: SILENCE_SPEED_MARKS.fast, label: "0.5s~1s" },
  { value: SILENCE_SPEED_MARKS.medium, label: "1s~2s" },
  { value: SILENCE_SPEED_MARKS.slow, label: ">2s" },
];

/** The panel folds away in this time, in milliseconds; then its marks go too. */
const FOLD_TIME = 200;

interface SmartTrimPanelProps {
  open: boolean;
  mergedTranscript: MergedSegment[];
  onFound: (found: FoundWords) => void;
}

/** Finds silences and filler words, and cuts them all at once. */
export function SmartTrimPanel({ open, mergedTranscript, onFound }: SmartTrimPanelProps) {
  const { t } = useTranslation();
  const fillerWords = useAtomValue(fillerWordsAtom);
  const [findsSilences, setFindsSilences] = useState(open);
  const [findsFillers, setFindsFillers] = useState(open);
  const [speed, setSpeed] = useState<SilenceSpeed>("medium");
  useEffect(() => {
    const find = (isOn: boolean) => {
      setFindsSilences(isOn);
      setFindsFillers(isOn);
    };
    if (open) return find(true);
    const timer = setTimeout(() => find(false), FOLD_TIME);
    return () => clearTimeout(timer);
  }, [open]);

  const { silences, fillers } = useMemo(
    () =>
      findSmartTrimMatches(mergedTranscript, {
        longerThan: findsSilences ? SILENCE_SPEED_SECONDS[speed] : undefined,
        fillerWords: findsFillers ? fillerWords : [],
      }),
    [mergedTranscript, findsSilences, speed, findsFillers, fillerWords],
  );
  /** What is found first is chosen; from then on the user chooses. */
  const [entries, setEntries] = useState<readonly string[]>([]);
  const [isChosen, setChosen] = useState(false);
  if (!isChosen && fillers.size > 0) {
    setChosen(true);
    setEntries([...fillers.keys()]);
  }
  const groups = useMemo(
    () => inOrder([...silences, ...entries.flatMap((entry) => fillers.get(entry) ?? [])]),
    [silences, fillers, entries],
  );
  const matchedWords = useMemo(() => [...new Set(groups.flat())], [groups]);
  const foundSilences = groups.filter(([word]) => isGapWord(word));
  const foundFillers = groups.filter(([word]) => !isGapWord(word));

  const [chosenGroup, setCurrent] = useState(0);
  const current = chosenGroup < groups.length ? chosenGroup : 0;
  const report = useEffectEvent(onFound);
  useEffect(() => {
    report({ matchedWords, highlightWords: groups[current] ?? [] });
  }, [matchedWords, groups, current]);

  const [notice, setNotice] = useState<PanelNotice>();
  const remove = () => {
    try {
      store.set(toggleWordsStateAtom, { words: matchedWords, newState: WordState.DELETED });
      setCurrent(0);
      setNotice({ message: "Remove successfully!", type: "success" });
    } catch (error) {
      console.error("Error deleting words:", error);
      setNotice({ message: "Failed to delete, please try again", type: "warning" });
    }
  };

  return (
    <FoldOut open={open}>
      {notice && <PanelToast toast={notice} onClose={() => setNotice(undefined)} />}
      <Findings
        label={t("Silences")}
        noun={t(foundSilences.length === 1 ? "silence" : "silences")}
        groups={foundSilences}
        isOn={findsSilences}
        onToggle={(isOn) => {
          setFindsSilences(isOn);
          setCurrent(0);
        }}
      />
      <Slider
        variant="brand"
        step={50}
        marks={marks}
        value={[SILENCE_SPEED_MARKS[speed]]}
        aria-label={t("Silences")}
        onValueChange={([place]) => {
          setSpeed(speeds.find((name) => SILENCE_SPEED_MARKS[name] === place) ?? "medium");
          setCurrent(0);
        }}
      />
      <Findings
        label={t("Filler word")}
        noun={t(foundFillers.length === 1 ? "filter word" : "filter words")}
        groups={foundFillers}
        isOn={findsFillers}
        onToggle={(isOn) => {
          setFindsFillers(isOn);
          setCurrent(0);
        }}
      />
      <FillerWordSelect
        found={fillers}
        chosen={entries}
        onChoose={setEntries}
        onNotice={setNotice}
      />
      <div className="flex items-center justify-end gap-4">
        <MatchStepper current={current} total={groups.length} onChange={setCurrent} />
        <Button variant="primary" disabled={groups.length === 0} onClick={remove}>
          <QIconComponent name="lumora_common_system_delete1" size={16} />
          {t("Remove")}
        </Button>
      </div>
    </FoldOut>
  );
}

/** As they follow one another in the film. */
function inOrder(groups: MatchGroup[]): MatchGroup[] {
  return groups.sort(([a], [b]) => a.segmentIndex - b.segmentIndex || a.wordIndex - b.wordIndex);
}

interface FindingsProps {
  label: string;
  /** After the number of what was found. */
  noun: string;
  groups: readonly MatchGroup[];
  isOn: boolean;
  onToggle: (isOn: boolean) => void;
}

/** Says how much could go. */
function Findings({ label, noun, groups, isOn, onToggle }: FindingsProps) {
  const { t } = useTranslation();
  const id = useId();
  // Phrases may share words.
  const words = [...new Set(groups.flat())];
  const time = words.reduce((sum, { begin_time, end_time }) => sum + end_time - begin_time, 0);
  return (
    <div className="text-sm">
      <div className="flex items-center gap-2">
        <Checkbox
          id={id}
          checked={isOn}
          onCheckedChange={(checked) => onToggle(checked === true)}
        />
        <label htmlFor={id} className="font-medium">
          {label}
        </label>
      </div>
      <p className="mt-1 text-foreground-secondary">
        {groups.length} {noun} ({(time / 1000).toFixed(1)} {t("seconds")}){" "}
        {t(groups.length === 1 ? "can be remove (one)" : "can be remove")}
      </p>
    </div>
  );
}
