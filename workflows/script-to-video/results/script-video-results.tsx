import { useEffect } from "react";
import { reporter } from "#app";
import type { ScriptVideoResult } from "#app/contract";
import { DownloadButton } from "../../wizard/results/download-button.tsx";
import type { ResultLayout } from "../../wizard/results/result-layout.ts";
import { useResultDownloads } from "../../wizard/results/use-result-downloads.ts";
import { useResultSelection } from "../../wizard/results/use-result-selection.ts";
import { WizardFooter } from "../../wizard/wizard-footer.tsx";
import { ScriptVideoResultList } from "./script-video-result-list.tsx";

interface ScriptVideoResultsProps {
  results: ScriptVideoResult[];
  layout: ResultLayout;
}

/** The films that a script job made, to be downloaded. Fills the rest of a column. */
export function ScriptVideoResults({ results, layout }: ScriptVideoResultsProps) {
  const { selected, toggle } = useResultSelection(results);
  const { downloadAll, isDownloading } = useResultDownloads();
  useEffect(() => reporter.onVoruzShowBatchDownload(), []);
  const download = () => {
    reporter.onVoruzBatchDownload();
    void downloadAll(selected);
  };
  return (
    <>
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
    </>
  );
}
