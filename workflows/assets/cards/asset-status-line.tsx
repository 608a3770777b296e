import { formatTimestamp, getErrorInfoWithCode, parseRiskResult } from "#app";
import { useTranslation } from "#i18n";
import { cn } from "#ui";
import { CardDescription } from "../frame/card.tsx";
import { type AssetItem, AssetStatus } from "../items/asset-item.ts";

interface AssetStatusLineProps {
  item: AssetItem;
  className?: string;
}

/** Says what became of an entry. A running one says it in its picture. */
export function AssetStatusLine({ item, className }: AssetStatusLineProps) {
  const { t } = useTranslation();
  const { status, time, risk_result: risk = 0, error_code: code = 0 } = item;
  const look = cn("line-clamp-2 text-xs", className);
  if (risk > 0 || status === AssetStatus.FAILED) {
    const reason = risk > 0 ? parseRiskResult(risk) : getErrorInfoWithCode(code).text;
    return (
      <CardDescription className={cn(look, "text-negative")}>
        {t(reason ?? "Failed")}
      </CardDescription>
    );
  }
  if (status === AssetStatus.PROGRESSING) return null;
  return <CardDescription className={look}>{formatTimestamp(time)}</CardDescription>;
}
