import { useTranslation } from "#i18n";
import { QIconComponent, SimpleSelect, Textarea } from "#ui";
import { ChoiceChip } from "../../wizard/choice-chip.tsx";
import { type ClipLength, clipLengthsFor } from "./clip-lengths.ts";
import type { RawClipOption } from "./long-to-short-config.ts";
import {
  AspectRatioOption,
  type ModeOptionsProps,
  Option,
  type OptionsProps,
  PriceOption,
} from "./option-fields.tsx";

interface RawClipsOptionsProps extends ModeOptionsProps {
  clipOptions: readonly RawClipOption[];
}

export function RawClipsOptions({
  config,
  onChange,
  showPrice,
  clipOptions,
}: RawClipsOptionsProps) {
  const { t } = useTranslation();
  const { videoClips, customClip, usesCustomClip, clipAspectRatio, clipPrice } = config;
  const toggle = (option: RawClipOption) => {
    const others = videoClips.filter(({ id }) => id !== option.id);
    const isChosen = others.length < videoClips.length;
    onChange({ videoClips: isChosen ? others : [...videoClips, option] });
  };
  return (
    <>
      {clipOptions.length > 0 && (
        <section className="flex flex-col gap-3">
          <h2 className="font-medium">{t("Tell AI the video clips you want")}</h2>
          <div className="flex flex-wrap gap-2">
            {clipOptions.map((option) => (
              <ChoiceChip
                key={option.id}
                isChosen={videoClips.some(({ id }) => id === option.id)}
                onClick={() => toggle(option)}
              >
                {t.global.getText(option.key)}
              </ChoiceChip>
            ))}
            <ChoiceChip
              isChosen={usesCustomClip}
              onClick={() => onChange({ usesCustomClip: !usesCustomClip })}
            >
              <QIconComponent name="lumora_common_system_edit" size={16} />
              {t("lts.clips.customize")}
            </ChoiceChip>
          </div>
          {usesCustomClip && (
            <Textarea
              aria-label={t("lts.clips.customize")}
              value={customClip}
              maxLength={1000}
              placeholder={t("Examples: Find all the funny clips.")}
              onChange={({ target }) => onChange({ customClip: target.value })}
              className="h-20.5"
            />
          )}
        </section>
      )}
      <div className="grid grid-cols-4 gap-6">
        <AspectRatioOption
          value={clipAspectRatio}
          onChange={(value) => onChange({ clipAspectRatio: value })}
        />
        <ClipLengthOption config={config} onChange={onChange} />
        {showPrice && (
          <PriceOption isKept={clipPrice} onChange={(isKept) => onChange({ clipPrice: isKept })} />
        )}
      </div>
    </>
  );
}

/** Not there for an interval that is too short for a choice. */
function ClipLengthOption({ config: { interval, clipLength }, onChange }: OptionsProps) {
  const { t } = useTranslation();
  const lengths = clipLengthsFor(interval);
  if (lengths.length === 0) return null;
  const textOf = ({ min, max }: ClipLength) => `${min}~${max}s`;
  return (
    <Option label={t("Clip length")}>
      {(labelId) => (
        <SimpleSelect
          aria-labelledby={labelId}
          options={lengths.map((length) => ({ value: textOf(length) }))}
          value={clipLength && textOf(clipLength)}
          onValueChange={(chosen) =>
            onChange({ clipLength: lengths.find((length) => textOf(length) === chosen) })
          }
        />
      )}
    </Option>
  );
}
