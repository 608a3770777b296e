import { useTranslation } from "#i18n";
import { AssetListType } from "../items/asset-list-type.ts";
import emptyAssets from "./empty-assets-illustration.svg";
import noData from "./no-data.svg";

/** Stands where a list has no entry. */
export function AssetEmptyState({ type }: { type: AssetListType }) {
  const { t } = useTranslation();
  return (
    <div className="flex flex-col items-center justify-center gap-4 py-30 text-foreground-tertiary text-sm">
      {type === AssetListType.AI_TOOLS ? (
        <img src={noData} width={121} height={113} alt="no data" />
      ) : (
        <img src={emptyAssets} width={68} height={68} alt="" />
      )}
      {t("no content yet")}
    </div>
  );
}
