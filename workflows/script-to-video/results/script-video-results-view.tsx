import type { ScriptVideoResult } from "#app/contract";
import { ResultsWindow, type ResultsWindowProps } from "../../wizard/results/results-window.tsx";
import { ScriptVideoResults } from "./script-video-results.tsx";

interface ScriptVideoResultsViewProps extends Pick<ResultsWindowProps, "backTitle" | "onBack"> {
  results: ScriptVideoResult[];
}

/** The films of a finished job, opened in the asset library. */
export function ScriptVideoResultsView({ results, ...back }: ScriptVideoResultsViewProps) {
  return (
    <ResultsWindow title="Script to Video" {...back} isShowLayout>
      {(layout) => <ScriptVideoResults results={results} layout={layout} />}
    </ResultsWindow>
  );
}
