import { useEffect, useState } from "react";
import { reporter } from "#app";
import type { ScriptVideo } from "#app/contract";
import type { ResultLayout } from "../../results/result-layout.ts";
import { ScriptVideoResultList } from "../../results/script-video-result-list.tsx";
import { useResultDownloads } from "../../results/use-result-downloads.ts";
import { useResultSelection } from "../../results/use-result-selection.ts";
import { DownloadButton } from "./download-button.tsx";
import { ResultsWindow } from "./results-window.tsx";

interface ScriptVideoResultsViewProps {
  backTitle: string;
  results: ScriptVideo[];
  onBack: () => void;
}

/** The films that a script job made. */
export function ScriptVideoResultsView({
  backTitle,
  results,
  onBack,
}: ScriptVideoResultsViewProps) {
  const [layout, setLayout] = useState<ResultLayout>("list");
  const { selected, toggle } = useResultSelection(results);
  const { downloadAll, isDownloading } = useResultDownloads();
  useEffect(() => reporter.onVoruzShowBatchDownload(), []);
  const download = () => {
    reporter.onVoruzBatchDownload();
    void downloadAll(selected);
  };
  return (
    <ResultsWindow
      title="Script to Video"
      {...{ backTitle, onBack, layout }}
      onLayoutChange={setLayout}
      isShowLayout
      buttons={
        <DownloadButton
          isDownloading={isDownloading}
          disabled={selected.length === 0}
          onClick={download}
        />
      }
    >
      <ScriptVideoResultList
        layout={layout}
        results={results}
        selectResults={selected}
        onSelectChanged={toggle}
      />
    </ResultsWindow>
  );
}
