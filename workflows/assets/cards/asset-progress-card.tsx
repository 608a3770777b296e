import { queryAiCaptionsTaskStatus, queryExportedStatusByProjectId } from "#app";
import { useTranslation } from "#i18n";
import { cn, QIconComponent } from "#ui";
import { useJob } from "../../progress/use-job.ts";
import type { AssetAnswer } from "../asset-entries.ts";
import { type AssetItem, AssetItemType, AssetResultType, jobEnds } from "../items/asset-item.ts";
import { darkPanel } from "./dark-panel.ts";

interface AssetProgressCardProps {
  item: AssetItem;
  /** For the narrow list of the AI tools. */
  isSmall?: boolean;
  /** Called once, with the answer that ends the job. */
  onFinish: (answer: AssetAnswer) => void;
}

/** Follows the job of an entry. */
export function AssetProgressCard({ item, isSmall = false, onFinish }: AssetProgressCardProps) {
  const { t } = useTranslation();
  const { key, type, resultType, isFolder } = item;
  const query =
    type === AssetItemType.DRAFT ? queryAiCaptionsTaskStatus : queryExportedStatusByProjectId;
  const { progress, minutesLeft } = useJob<AssetAnswer>({
    fetchFn: () =>
      query(key).catch((error: unknown) => {
        console.warn("query catch error", error);
        throw error;
      }),
    ends: jobEnds,
    interval: 3000,
    onSuccess: onFinish,
    onFailure: onFinish,
  });
  return (
    <div
      className={cn(
        darkPanel,
        "flex flex-col items-center justify-center gap-1.5 px-3",
        // Above the front of the folder.
        isFolder && "pb-21",
      )}
    >
      <div className={cn("flex items-center gap-2 tabular-nums", isSmall ? "text-xs" : "text-sm")}>
        <QIconComponent name="lumora_common_system_loading02" size={18} className="animate-spin" />
        {progress > 0 && `${progress.toFixed(1)}% ${t("(ETA")} ${minutesLeft} ${t("m)")}`}
      </div>
      {!isSmall && (
        <p className="text-center text-xs opacity-80">
          {resultType === AssetResultType.IMAGE
            ? t("Hold tight! Your image is being generated.")
            : t("Hold tight! Your video is being generated.")}
        </p>
      )}
    </div>
  );
}
