import type { ClipResult, LongToShortType } from "#app/contract";
import type { ResultLayout } from "./result-layout.ts";

export interface LongToShortResult {
  type: LongToShortType;
  results: ClipResult[];
}

interface LongToShortResultListProps {
  layout: ResultLayout;
  result: LongToShortResult;
  selectResults: readonly ClipResult[];
  /** The clip that is being prepared for the editor. */
  editLoadingResult?: ClipResult;
  /** Gets the clip whose selection is to be toggled. */
  onSelectChanged: (clip: ClipResult) => void;
  onEdit: (clip: ClipResult) => void;
}

/** The clips made of a long video. */
export function LongToShortResultList({ result }: LongToShortResultListProps) {
  return result.results.map(({ key, title }) => <p key={key}>{title}</p>);
}
