import { useTranslation } from "#i18n";
import { cn, useFollowedValue } from "#ui";
import { CAPTION_COLOR_SWATCHES } from "./colours.ts";

interface ColorSwatchesProps {
  /** "#RRGGBB". */
  value: string;
  onChange: (color: string) => void;
  colors?: readonly string[];
  className?: string;
}

/** Some colours to choose from, and the system's colour picker for all others. */
export function ColorSwatches({
  value,
  onChange,
  colors = CAPTION_COLOR_SWATCHES,
  className,
}: ColorSwatchesProps) {
  const { t } = useTranslation();
  // The caller may take its time to answer.
  const [shown, show] = useFollowedValue(value.toUpperCase());
  const choose = (color: string) => {
    if (color === shown) return;
    show(color);
    onChange(color);
  };
  return (
    <div className={cn("flex items-center gap-2", className)}>
      {colors.map((color) => (
        <button
          key={color}
          type="button"
          aria-label={color}
          aria-pressed={color === shown}
          onClick={() => choose(color)}
          style={{ backgroundColor: color }}
          className={cn(
            "size-8 cursor-pointer rounded-md border outline-offset-2",
            "aria-pressed:outline-2 aria-pressed:outline-brand",
          )}
        />
      ))}
      <label className="relative col-span-full flex h-8 min-w-25 cursor-pointer items-center gap-2 rounded-md border border-input px-2 text-sm focus-within:border-brand-active hover:border-brand-hover">
        <span className="size-4 shrink-0 rounded-sm border" style={{ backgroundColor: shown }} />
        {shown.replace("#", "")}
        <input
          type="color"
          value={shown.toLowerCase()}
          onChange={({ target }) => choose(target.value.toUpperCase())}
          aria-label={t("Choose a colour")}
          className="absolute inset-0 size-full cursor-pointer opacity-0"
        />
      </label>
    </div>
  );
}
