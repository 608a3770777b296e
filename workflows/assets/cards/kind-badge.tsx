import { useTranslation } from "#i18n";
import { cn, QIconComponent } from "#ui";
import { type AssetItem, AssetItemType, AssetResultType } from "../items/asset-item.ts";

const colours: Partial<Record<AssetItemType, string>> = {
  [AssetItemType.DRAFT]: "bg-[#5252fecc]",
  [AssetItemType.AI_TOOLS_AI_IMAGE]: "bg-[#004c55cc]",
  [AssetItemType.AI_TOOLS_AI_VIDEO]: "bg-[#750200cc]",
};

/** Lies over pictures, so it looks the same in every theme. */
export const pill =
  "flex h-5 items-center gap-1 rounded-full bg-[#363644e6] px-2 text-white text-xs whitespace-nowrap";

/** Names the kind of an entry. */
export function KindBadge({ item: { type, resultType, typeInfo } }: { item: AssetItem }) {
  const { t } = useTranslation();
  if (!typeInfo?.text) return null;
  return (
    <span className={cn(pill, colours[type])}>
      <QIconComponent
        name={
          resultType === AssetResultType.IMAGE
            ? "lumora_common_system_ai_picture_photo"
            : "lumora_common_system_ai_video"
        }
        size={12}
      />
      {t(typeInfo.text)}
    </span>
  );
}
