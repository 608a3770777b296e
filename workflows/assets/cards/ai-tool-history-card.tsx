import { memo } from "react";
import { formatTimestamp, getErrorInfoWithCode, parseRiskResult } from "#app";
import type { ResultImage } from "#app/contract";
import { useTranslation } from "#i18n";
import { cn } from "#ui";
import { PictureOnMosaic } from "../../preview/picture-on-mosaic.tsx";
import type { AssetEntry } from "../asset-entries.ts";
import { Card, CardDescription, CardFooter } from "../frame/card.tsx";
import { type AssetItem, AssetStatus } from "../items/asset-item.ts";
import type { AssetActions } from "./asset-card.tsx";
import { AssetProgressCard } from "./asset-progress-card.tsx";
import { AssetTitle } from "./asset-title.tsx";
import { DeleteButton } from "./delete-button.tsx";

interface AiToolHistoryCardProps {
  entry: AssetEntry;
  actions: AssetActions;
}

/** An entry in the history of the AI tools. */
export const AiToolHistoryCard = memo(function AiToolHistoryCard({
  entry,
  actions,
}: AiToolHistoryCardProps) {
  const { item, origin } = entry;
  const isRunning = item.status === AssetStatus.PROGRESSING;
  const isComplete = item.status === AssetStatus.COMPLETE;
  const canClick = item.canClick || isRunning;
  return (
    <Card
      aria-current={item.isSelected || undefined}
      className={cn(
        "overflow-hidden [contain-intrinsic-height:auto_18rem] [content-visibility:auto]",
        canClick ? "cursor-pointer" : "cursor-not-allowed",
        item.isSelected && "border-brand-active",
      )}
      onClick={canClick ? () => actions.onClick(entry) : undefined}
    >
      {isRunning && (
        <div className="h-25">
          <AssetProgressCard
            item={item}
            isSmall
            onFinish={(answer) => actions.onProcessFinish(entry, answer)}
          />
        </div>
      )}
      <Refusal item={item} />
      {isComplete && (
        <Pictures images={origin.extra?.design_ai_result?.design_ai_resource_items ?? []} />
      )}
      <CardFooter className="gap-1 px-2 py-1.5">
        <div className={cn("min-w-0 flex-1", !canClick && "text-foreground-tertiary")}>
          <AssetTitle title={item.title} canClick={canClick} />
          {isComplete && (
            <CardDescription className="text-xs">{formatTimestamp(item.time)}</CardDescription>
          )}
        </div>
        <DeleteButton
          className="size-5 [&_svg]:size-3.5"
          onDelete={() => actions.onDelete(entry)}
        />
      </CardFooter>
    </Card>
  );
});

/** Why there is nothing, or not everything, to see. */
function Refusal({ item }: { item: AssetItem }) {
  const { t } = useTranslation();
  const { status, risk_result: risk = 0, error_code: code = 0 } = item;
  if (risk === 0 && status !== AssetStatus.FAILED) return null;
  const reason = risk > 0 ? parseRiskResult(risk) : getErrorInfoWithCode(code).text;
  return (
    <p className="flex h-14 items-center justify-center bg-container px-2 text-center text-foreground-secondary text-xs">
      {t(reason ?? "Oops! Generation failed")}
    </p>
  );
}

function Pictures({ images }: { images: readonly ResultImage[] }) {
  return (
    <div className={cn("grid gap-px", images.length > 1 && "grid-cols-2")}>
      {images.map(({ image_url_small: url }) => (
        <PictureOnMosaic key={url} src={url} alt="" className="aspect-square w-full object-cover" />
      ))}
    </div>
  );
}
