import type { AiToolsResources } from "#app/contract";
import { useTranslation } from "#i18n";
import { cn, ScrollFilter } from "#ui";

type Category = AiToolsResources["bg_for_replace"][number];

interface BackgroundPresetsProps {
  categories: readonly Category[];
  category: string;
  onCategoryChange: (category: string) => void;
  selectedKey?: string;
  onSelect: (preset: Category["items"][number]) => void;
}

/** The backgrounds that the service offers. */
export function BackgroundPresets({
  categories,
  category,
  onCategoryChange,
  selectedKey,
  onSelect,
}: BackgroundPresetsProps) {
  const { t } = useTranslation();
  const { items = [] } = categories.find((one) => one.category === category) ?? {};
  return (
    <section className="flex flex-col gap-2">
      <ScrollFilter
        shortcut
        active={category}
        onSelectChange={onCategoryChange}
        options={categories.map(({ category }) => ({
          value: category,
          label: t.global.getText(category),
        }))}
      />
      <div className="grid grid-cols-3 gap-2">
        {items.map((preset) => (
          <button
            key={preset.id}
            type="button"
            title={t.global.getText(preset.name)}
            aria-pressed={preset.key === selectedKey}
            className="cursor-pointer text-xs"
            onClick={() => onSelect(preset)}
          >
            <img
              src={preset.url}
              alt={t.global.getText(preset.name)}
              className={cn(
                "aspect-square w-full rounded-md object-cover",
                preset.key === selectedKey &&
                  "ring-2 ring-brand ring-offset-1 ring-offset-background",
              )}
            />
            <span className="mt-1 block truncate">{t.global.getText(preset.name)}</span>
          </button>
        ))}
      </div>
    </section>
  );
}
