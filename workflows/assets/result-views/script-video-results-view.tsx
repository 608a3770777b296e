import { useEffect, useState } from "react";
import { reporter } from "#app";
import type { ScriptVideo } from "#app/contract";
import { WizardFooter } from "../../process/wizard-footer.tsx";
import { DownloadButton } from "../../results/download-button.tsx";
import type { ResultLayout } from "../../results/result-layout.ts";
import { ScriptVideoResultList } from "../../results/script-video-result-list.tsx";
import { useResultDownloads } from "../../results/use-result-downloads.ts";
import { useResultSelection } from "../../results/use-result-selection.ts";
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
    >
      <div className="min-h-0 flex-1 overflow-y-auto">
        <ScriptVideoResultList
          layout={layout}
          results={results}
          selectResults={selected}
          onSelectChanged={toggle}
        />
      </div>
      <WizardFooter>
        <DownloadButton
          isDownloading={isDownloading}
          disabled={selected.length === 0}
          onClick={download}
        />
      </WizardFooter>
    </ResultsWindow>
  );
}
