import { reporter } from "#app";
import type { ScriptVideoResult } from "#app/contract";
import { ResultFrame } from "../../wizard/results/result-frame.tsx";
import { ResultCard, ResultRow } from "../../wizard/results/result-item.tsx";
import type { ResultLayout } from "../../wizard/results/result-layout.ts";

interface ScriptVideoResultListProps {
  layout: ResultLayout;
  results: readonly ScriptVideoResult[];
  selectResults: readonly ScriptVideoResult[];
  /** Gets the film whose selection is to be toggled. */
  onSelectChanged: (video: ScriptVideoResult) => void;
}

/** The films made of scripts. */
export function ScriptVideoResultList({
  layout,
  results,
  selectResults,
  onSelectChanged,
}: ScriptVideoResultListProps) {
  const Item = layout === "card" ? ScriptVideoResultCard : ScriptVideoResultRow;
  return (
    <ResultFrame layout={layout}>
      {results.map((result) => (
        <Item
          key={result.key}
          result={result}
          selected={selectResults.some(({ key }) => key === result.key)}
          onSelectedChanged={() => onSelectChanged(result)}
        />
      ))}
    </ResultFrame>
  );
}

interface ScriptVideoResultItemProps {
  result: ScriptVideoResult;
  selected: boolean;
  onSelectedChanged: () => void;
}

function ScriptVideoResultCard(props: ScriptVideoResultItemProps) {
  return <ResultCard {...props} onPlay={() => reporter.onVoruzPlay()} className="aspect-285/416" />;
}

function ScriptVideoResultRow(props: ScriptVideoResultItemProps) {
  return <ResultRow {...props} onPlay={() => reporter.onVoruzPlay()} />;
}
