import { LongToShortType } from "#app/contract";
import { ResultsWindow, type ResultsWindowProps } from "../../wizard/results/results-window.tsx";
import type { LongToShortResult } from "./long-to-short-result-list.tsx";
import { LongToShortResults } from "./long-to-short-results.tsx";

interface LongToShortResultsViewProps extends Pick<ResultsWindowProps, "backTitle" | "onBack"> {
  result: LongToShortResult;
}

/** The clips of a finished job, opened in the asset library. */
export function LongToShortResultsView({ result, ...back }: LongToShortResultsViewProps) {
  const isShowLayout = result.type !== LongToShortType.NO_CLIPPING;
  return (
    <ResultsWindow title="Long to short" {...back} isShowLayout={isShowLayout}>
      {(layout) => <LongToShortResults result={result} layout={layout} />}
    </ResultsWindow>
  );
}
