import { useTranslation } from "#i18n";
import {
  Select,
  SelectContent,
  SelectItemIconRight,
  SelectTrigger,
  SelectValue,
  Textarea,
} from "#ui";
import type { StorylineStyle } from "./long-to-short-config.ts";
import { AspectRatioOption, type ModeOptionsProps, Option, PriceOption } from "./option-fields.tsx";

interface StorylineOptionsProps extends ModeOptionsProps {
  styles: readonly StorylineStyle[];
}

export function StorylineOptions({ config, onChange, showPrice, styles }: StorylineOptionsProps) {
  const { t } = useTranslation();
  const { style, keepRemove, storyAspectRatio, storyPrice } = config;
  return (
    <>
      {styles.length > 0 && (
        <Option label={t("Tell AI the storyline style you want")}>
          {(labelId) => (
            <Select
              value={style?.id}
              onValueChange={(chosen) =>
                onChange({ style: styles.find(({ id }) => id === chosen) })
              }
            >
              <SelectTrigger aria-labelledby={labelId}>
                <SelectValue />
              </SelectTrigger>
              <SelectContent>
                {styles.map(({ id, name, struct }) => (
                  <SelectItemIconRight key={id} value={id} desc={t.global.getText(struct)}>
                    {t.global.getText(name)}
                  </SelectItemIconRight>
                ))}
              </SelectContent>
            </Select>
          )}
        </Option>
      )}
      <Option label={t("Tell AI what you want to keep or remove")}>
        {(labelId) => (
          <Textarea
            aria-labelledby={labelId}
            value={keepRemove}
            maxLength={1000}
            placeholder={t("I don't want silent clips")}
            onChange={({ target }) => onChange({ keepRemove: target.value })}
            className="h-50"
          />
        )}
      </Option>
      <div className="grid grid-cols-4 gap-6">
        <AspectRatioOption
          value={storyAspectRatio}
          onChange={(value) => onChange({ storyAspectRatio: value })}
        />
        {showPrice && (
          <PriceOption
            isKept={storyPrice}
            onChange={(isKept) => onChange({ storyPrice: isKept })}
          />
        )}
      </div>
    </>
  );
}
