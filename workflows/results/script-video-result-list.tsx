import type { ScriptVideo } from "#app/contract";
import type { ResultLayout } from "./result-layout.ts";

interface ScriptVideoResultListProps {
  layout: ResultLayout;
  results: readonly ScriptVideo[];
  selectResults: readonly ScriptVideo[];
  /** Gets the film whose selection is to be toggled. */
  onSelectChanged: (video: ScriptVideo) => void;
}

/** The films made of scripts. */
export function ScriptVideoResultList({ results }: ScriptVideoResultListProps) {
  return results.map(({ key, title }) => <p key={key}>{title}</p>);
}
