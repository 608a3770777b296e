import { useAtomValue } from "jotai";
import { useEffect, useMemo, useState } from "react";
import { transcriptAtom, validTranscriptAtom } from "../../state/transcript.ts";
import { CorrectAllPanel } from "../correction/correct-all-panel.tsx";
import { mergeSegments } from "../model/rows.ts";
import type { TranscriptSegment, ValidWord } from "../model/transcript.ts";
import { SubtitleDisplayPanel } from "../phrasing/subtitle-display-panel.tsx";
import { SmartTrimPanel } from "../smart-trim/smart-trim-panel.tsx";
import { nothingFound } from "./found-words.ts";
import { TranscriptHeader, type TranscriptTool } from "./transcript-header.tsx";
import { TranscriptList } from "./transcript-list.tsx";
import { TranscriptViewMode } from "./transcript-view-mode.ts";

/** Words that the running text shows in one row. */
const WORDS_PER_ROW = 40;

interface TranscriptPanelProps {
  /** Pauses the preview and moves the playhead, in seconds. */
  onSeek: (time: number) => void;
}

/** The side panel in which the film is cut by its words. */
export function TranscriptPanel({ onSeek }: TranscriptPanelProps) {
  const transcript = useAtomValue(validTranscriptAtom);
  const [viewMode, setViewMode] = useState<TranscriptViewMode>(TranscriptViewMode.transcript);
  const [tool, setTool] = useState<TranscriptTool>();
  const isCaption = viewMode === TranscriptViewMode.subtitle;
  const rows = useMemo(
    () => mergeSegments(transcript, isCaption ? 1 : WORDS_PER_ROW),
    [transcript, isCaption],
  );

  const storedTranscript = useAtomValue(transcriptAtom);
  useEffect(() => {
    if (hasGap(storedTranscript)) console.warn("transcript gap found");
  }, [storedTranscript]);

  const [selectedWords, setSelectedWords] = useState<readonly ValidWord[]>([]);
  const [correctionValue, setCorrectionValue] = useState("");
  // Smart trim forgets its words only after it has folded away, when another tool may show others.
  const [trimmed, setTrimmed] = useState(nothingFound);
  const [corrected, setCorrected] = useState(nothingFound);
  const isCorrecting = tool === "Correction";

  return (
    <section className="flex size-full flex-col">
      <TranscriptHeader
        viewMode={viewMode}
        onViewModeChange={(next) => {
          setViewMode(next);
          setTool(undefined);
        }}
        tool={tool}
        onToolChange={setTool}
      />
      <SubtitleDisplayPanel open={tool === "Rephrase"} />
      <SmartTrimPanel open={tool === "SpecialWords"} mergedTranscript={rows} onFound={setTrimmed} />
      <CorrectAllPanel
        open={isCorrecting}
        mergedTranscript={rows}
        selectedWords={selectedWords}
        correctionValue={correctionValue}
        onFound={setCorrected}
        onCancel={() => setTool(undefined)}
      />
      <TranscriptList
        mergedTranscript={rows}
        viewMode={viewMode}
        showMenu={!isCorrecting}
        {...(isCorrecting ? corrected : trimmed)}
        onSelect={isCorrecting ? setSelectedWords : undefined}
        onWordClick={(word) => onSeek(word.adjustedBegin)}
        onViewMatches={(text, words) => {
          setSelectedWords(words);
          setCorrectionValue(text);
          setTool("Correction");
        }}
      />
    </section>
  );
}

/** Whether a line doesn't begin where the one before it ends: its film could be cut by no word. */
function hasGap(transcript: readonly TranscriptSegment[]): boolean {
  return transcript.some(({ words: [first] }, index) => {
    const end = transcript[index - 1]?.end_time;
    return end !== undefined && first?.begin_time !== end;
  });
}
