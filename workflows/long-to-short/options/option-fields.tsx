import { type ReactNode, useId } from "react";
import { useTranslation } from "#i18n";
import { SimpleSelect, Switch } from "#ui";
import { HelpIcon } from "../../wizard/help-icon.tsx";
import type { LongToShortConfig } from "./long-to-short-config.ts";
import { ASPECT_RATIO_OPTIONS } from "./modes.ts";

export interface OptionsProps {
  config: LongToShortConfig;
  onChange: (change: Partial<LongToShortConfig>) => void;
}

/** What the options of each clipping mode get. */
export interface ModeOptionsProps extends OptionsProps {
  /** Whether the user decides about prices. */
  showPrice: boolean;
}

interface OptionProps {
  label: string;
  help?: string;
  /** Gets the id of the label. */
  children: (labelId: string) => ReactNode;
}

/** A control below its label. */
export function Option({ label, help, children }: OptionProps) {
  const id = useId();
  return (
    <div className="flex min-w-0 flex-col gap-3">
      <div className="flex items-center gap-1">
        <span id={id} className="font-medium">
          {label}
        </span>
        {help && <HelpIcon text={help} />}
      </div>
      {children(id)}
    </div>
  );
}

interface AspectRatioOptionProps {
  value: string;
  onChange: (value: string) => void;
}

export function AspectRatioOption({ value, onChange }: AspectRatioOptionProps) {
  const { t } = useTranslation();
  return (
    <Option
      label={t("Aspect ratio")}
      help={t("Set the aspect ratio of the video to be generated.")}
    >
      {(labelId) => (
        <SimpleSelect
          aria-labelledby={labelId}
          options={ASPECT_RATIO_OPTIONS}
          value={value}
          onValueChange={onChange}
        />
      )}
    </Option>
  );
}

interface PriceOptionProps {
  isKept: boolean;
  onChange: (isKept: boolean) => void;
}

export function PriceOption({ isKept, onChange }: PriceOptionProps) {
  const { t } = useTranslation();
  return (
    <Option
      label={t("Price info")}
      help={t("Enable this switch to preserve price data during video processing.")}
    >
      {(labelId) => (
        <div className="flex h-10 items-center">
          <Switch aria-labelledby={labelId} checked={isKept} onCheckedChange={onChange} />
        </div>
      )}
    </Option>
  );
}
