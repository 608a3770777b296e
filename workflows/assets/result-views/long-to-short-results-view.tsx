import { useState } from "react";
import { LongToShortType } from "#app/contract";
import type { LongToShortResult } from "../../long-to-short/results/long-to-short-result-list.tsx";
import { LongToShortResults } from "../../long-to-short/results/long-to-short-results.tsx";
import type { ResultLayout } from "../../results/result-layout.ts";
import { ResultsWindow } from "./results-window.tsx";

interface LongToShortResultsViewProps {
  backTitle: string;
  result: LongToShortResult;
  onBack: () => void;
}

export function LongToShortResultsView({ backTitle, result, onBack }: LongToShortResultsViewProps) {
  const [layout, setLayout] = useState<ResultLayout>("list");
  return (
    <ResultsWindow
      title="Long to short"
      {...{ backTitle, onBack, layout }}
      onLayoutChange={setLayout}
      isShowLayout={result.type !== LongToShortType.NO_CLIPPING}
    >
      <LongToShortResults result={result} layout={layout} />
    </ResultsWindow>
  );
}
