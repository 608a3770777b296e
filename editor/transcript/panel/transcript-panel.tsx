import { useAtomValue } from "jotai";
import { useMemo, useState } from "react";
import { useTranslation } from "#i18n";
import { Tabs, TabsList, TabsTrigger, UserGuideTooltip } from "#ui";
import { PanelHeader } from "../../shared/panel-header.tsx";
import { validTranscriptAtom } from "../../state/transcript.ts";
import { mergeSegments } from "../model/rows.ts";
import { TranscriptList } from "./transcript-list.tsx";
import { TranscriptViewMode } from "./transcript-view-mode.ts";

/** Words that the running text shows in one row. */
const WORDS_PER_ROW = 40;

export interface TranscriptPanelProps {
  /** Pauses the preview and moves the playhead, in seconds. */
  onSeek: (time: number) => void;
}

/** The side panel in which the film is cut by its words. */
export function TranscriptPanel({ onSeek }: TranscriptPanelProps) {
  const { t } = useTranslation();
  const transcript = useAtomValue(validTranscriptAtom);
  const [viewMode, setViewMode] = useState<TranscriptViewMode>(TranscriptViewMode.transcript);
  const isCaption = viewMode === TranscriptViewMode.subtitle;
  const rows = useMemo(
    () => mergeSegments(transcript, isCaption ? 1 : WORDS_PER_ROW),
    [transcript, isCaption],
  );

  return (
    <section className="flex size-full flex-col">
      <PanelHeader
        title={
          <Tabs
            value={viewMode}
            onValueChange={(value) =>
              setViewMode(
                value === TranscriptViewMode.subtitle
                  ? TranscriptViewMode.subtitle
                  : TranscriptViewMode.transcript,
              )
            }
          >
            <UserGuideTooltip userGuideKey="toggle_in_editor_header" enabled side="bottom">
              <TabsList style="gradient-bottom">
                <TabsTrigger value={TranscriptViewMode.transcript}>{t("Trim")}</TabsTrigger>
                <TabsTrigger value={TranscriptViewMode.subtitle}>{t("Caption")}</TabsTrigger>
              </TabsList>
            </UserGuideTooltip>
          </Tabs>
        }
      />
      <TranscriptList
        mergedTranscript={rows}
        viewMode={viewMode}
        showMenu
        matchedWords={[]}
        highlightWords={[]}
        onSelect={() => {}}
        onWordClick={(word) => onSeek(word.adjustedBegin)}
        onViewMatches={() => {}}
      />
    </section>
  );
}
