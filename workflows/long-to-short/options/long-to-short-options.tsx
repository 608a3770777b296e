import { LongToShortType } from "#app/contract";
import { useTranslation } from "#i18n";
import { cn, QIconComponent } from "#ui";
import { hasPrices, type RawClipOption, type StorylineStyle } from "./long-to-short-config.ts";
import { LONG_TO_SHORT_MODES } from "./modes.ts";
import type { OptionsProps } from "./option-fields.tsx";
import { RawClipsOptions } from "./raw-clips-options.tsx";
import { StorylineOptions } from "./storyline-options.tsx";

interface LongToShortOptionsProps extends OptionsProps {
  styles: readonly StorylineStyle[];
  clipOptions: readonly RawClipOption[];
}

/** What becomes of the film. */
export function LongToShortOptions({
  config,
  onChange,
  styles,
  clipOptions,
}: LongToShortOptionsProps) {
  const { t } = useTranslation();
  const { mode, scene } = config;
  const showPrice = hasPrices(scene);
  return (
    <div className="flex flex-col gap-8">
      <section className="flex flex-col gap-3">
        <h2 className="font-medium">{t("Please select one of the AI clipping modes")}</h2>
        <div className="grid grid-cols-3 gap-3">
          {LONG_TO_SHORT_MODES.map(({ id, name, description }) => (
            <button
              key={id}
              type="button"
              aria-pressed={id === mode}
              onClick={() => onChange({ mode: id })}
              className={cn(
                "flex cursor-pointer flex-col gap-1 rounded-lg border bg-container p-4 text-left transition-colors hover:border-brand-hover",
                id === mode && "border-brand",
              )}
            >
              <span className="flex w-full items-center gap-1 font-medium">
                <span className="truncate">{t(name)}</span>
                {id === LongToShortType.STORYLINE_REFINEMENT && (
                  <QIconComponent
                    name="lumora_common_system_fire_m"
                    size={16}
                    color="var(--theme-orange)"
                    className="shrink-0"
                  />
                )}
              </span>
              <span className="text-foreground-secondary text-sm">{t(description)}</span>
            </button>
          ))}
        </div>
      </section>
      {mode === LongToShortType.STORYLINE_REFINEMENT && (
        <StorylineOptions
          config={config}
          onChange={onChange}
          showPrice={showPrice}
          styles={styles}
        />
      )}
      {mode === LongToShortType.RAW_CLIPS_EXTRACTION && (
        <RawClipsOptions
          config={config}
          onChange={onChange}
          showPrice={showPrice}
          clipOptions={clipOptions}
        />
      )}
    </div>
  );
}
