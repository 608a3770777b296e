import { useState } from "react";
import { keepPageStill, useBlockShortCut, useVolume, type VolumeOptions } from "#app";
import { useTranslation } from "#i18n";
import { Button, cn, QIconComponent } from "#ui";
import { VerticalSlider } from "./vertical-slider.tsx";

interface VerticalVolumeSliderProps extends Omit<VolumeOptions, "volumeCache"> {
  /** In percent. */
  maximum: number;
}

/**
 * A mute button, above which the slider opens, at the bottom right of a positioned box. Shortcuts
 * rest while it is mounted.
 */
export function VerticalVolumeSlider({ maximum, ...options }: VerticalVolumeSliderProps) {
  const { t } = useTranslation();
  const { muted, percent, setPercent, toggleMuted } = useVolume(options);
  const [isExpanded, setExpanded] = useState(false);
  useBlockShortCut();
  return (
    <fieldset
      aria-label={t("Volume")}
      className={cn(
        "absolute right-0 bottom-0 flex w-8 flex-col-reverse items-center rounded-md",
        isExpanded && "h-26 bg-black/60",
      )}
      onPointerDown={(event) => event.preventDefault()}
      onKeyDown={keepPageStill}
      onPointerLeave={() => setExpanded(false)}
      onFocus={() => setExpanded(true)}
      onBlur={({ currentTarget, relatedTarget }) =>
        setExpanded(currentTarget.contains(relatedTarget))
      }
    >
      <Button
        type="button"
        variant="ghost"
        size="none"
        className="size-8"
        aria-label={muted ? t("Unmute") : t("Mute")}
        onPointerEnter={() => setExpanded(true)}
        onClick={toggleMuted}
      >
        <QIconComponent
          name={muted ? "lumora_common_system_mute" : "lumora_common_system_volume"}
          size={16}
        />
      </Button>
      {isExpanded && (
        <VerticalSlider
          variant="preview"
          max={maximum}
          value={[percent]}
          onValueChange={([next = 0]) => setPercent(next)}
          aria-label={t("Volume")}
          className="min-h-0 flex-1 pt-3"
        />
      )}
    </fieldset>
  );
}
