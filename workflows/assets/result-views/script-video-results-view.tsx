import { useState } from "react";
import type { ScriptVideo } from "#app/contract";
import type { ResultLayout } from "../../results/result-layout.ts";
import { ScriptVideoResults } from "../../script-to-video/results/script-video-results.tsx";
import { ResultsWindow } from "./results-window.tsx";

interface ScriptVideoResultsViewProps {
  backTitle: string;
  results: ScriptVideo[];
  onBack: () => void;
}

export function ScriptVideoResultsView({
  backTitle,
  results,
  onBack,
}: ScriptVideoResultsViewProps) {
  const [layout, setLayout] = useState<ResultLayout>("list");
  return (
    <ResultsWindow
      title="Script to Video"
      {...{ backTitle, onBack, layout }}
      onLayoutChange={setLayout}
      isShowLayout
    >
      <ScriptVideoResults results={results} layout={layout} />
    </ResultsWindow>
  );
}
