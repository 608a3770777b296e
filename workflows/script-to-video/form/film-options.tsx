import type { Control } from "react-hook-form";
import { DurationPreset, LanguageOptions, ProportionOptions } from "#app";
import { useTranslation } from "#i18n";
import { FormControl, FormField, Switch } from "#ui";
import { ChoiceField } from "./choice-field.tsx";
import type { ScriptConfigValues } from "./config-values.ts";
import { HelpedLabel } from "./helped-label.tsx";

export function FilmOptions({ control }: { control: Control<ScriptConfigValues> }) {
  const { t } = useTranslation();
  return (
    <div className="grid grid-cols-4 gap-4">
      <ChoiceField
        control={control}
        name="aspectRatio"
        label={t("Aspect ratio")}
        help={t("Set the aspect ratio of the video to be generated.")}
        options={ProportionOptions}
      />
      <ChoiceField
        control={control}
        name="videoLength"
        label={t("Video length")}
        options={Object.values(DurationPreset).map((value) => ({ value, text: `${value}s` }))}
      />
      <ChoiceField
        control={control}
        name="language"
        label={t("Video language")}
        options={LanguageOptions}
      />
      <FormField
        control={control}
        name="aiPackaging"
        render={({ field: { value, onChange } }) => (
          <>
            <HelpedLabel
              text={t("AI packaging")}
              help={t(
                "Intelligently add decorative text, sound effects and others to videos. The function is coming soon.",
              )}
            />
            <div className="flex h-10 items-center">
              <FormControl>
                <Switch checked={value} onCheckedChange={onChange} />
              </FormControl>
            </div>
          </>
        )}
      />
    </div>
  );
}
