import { reporter } from "#app";
import { type ClipResult, LongToShortType } from "#app/contract";
import { InlineVideoPreview } from "../../preview/inline-video-preview.tsx";
import { PlayerManagerProvider } from "../../preview/player-manager.tsx";
import { ResultFrame } from "../../wizard/results/result-frame.tsx";
import { ResultCard, ResultRow } from "../../wizard/results/result-item.tsx";
import type { ResultLayout } from "../../wizard/results/result-layout.ts";
import { LongToShortResultActions } from "./long-to-short-result-actions.tsx";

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

/** The clips made of a long video, or the one that was left whole. */
export function LongToShortResultList({
  layout,
  result: { type, results },
  selectResults,
  editLoadingResult,
  onSelectChanged,
  onEdit,
}: LongToShortResultListProps) {
  if (type === LongToShortType.NO_CLIPPING) return <WholeVideo video={results[0]} />;
  const Item = layout === "card" ? LongToShortResultCard : LongToShortResultRow;
  return (
    <ResultFrame layout={layout}>
      {results.map((result) => (
        <Item
          key={result.key}
          item={{ type, result }}
          selected={selectResults.some(({ key }) => key === result.key)}
          editLoadingResult={editLoadingResult}
          onSelectedChanged={() => onSelectChanged(result)}
          onEdit={onEdit}
        />
      ))}
    </ResultFrame>
  );
}

function WholeVideo({ video }: { video: ClipResult | undefined }) {
  if (!video) return null;
  return (
    <PlayerManagerProvider>
      <div className="dark mx-auto aspect-616/664 h-full bg-black text-foreground">
        <InlineVideoPreview
          src={video.url}
          title={video.title}
          coverUrl={video.cover_url}
          duration={video.duration}
          style="big"
        />
      </div>
    </PlayerManagerProvider>
  );
}

interface LongToShortResultItemProps {
  item: { type: LongToShortType; result: ClipResult };
  selected: boolean;
  editLoadingResult?: ClipResult;
  onSelectedChanged: () => void;
  onEdit: (clip: ClipResult) => void;
}

function LongToShortResultCard(props: LongToShortResultItemProps) {
  return <ResultCard {...toResultItem(props)} className="aspect-285/464" />;
}

function LongToShortResultRow(props: LongToShortResultItemProps) {
  return <ResultRow {...toResultItem(props)} isSelectedByText />;
}

function toResultItem({ item, editLoadingResult, onEdit, ...rest }: LongToShortResultItemProps) {
  return {
    ...rest,
    result: item.result,
    onPlay: () => reporter.onSmartClipPlay(),
    actions: (
      <LongToShortResultActions item={item} editLoadingResult={editLoadingResult} onEdit={onEdit} />
    ),
  };
}
