import { useTranslation } from "#i18n";
import { Button, cn, QIconComponent, Slider, type SliderProps } from "#ui";
import { useBlockShortCut } from "../shortcuts/use-shortcut.ts";
import { keepPageStill } from "./keep-page-still.ts";
import { useVolume, type VolumeOptions } from "./use-volume.ts";

interface VolumeSliderProps extends VolumeOptions {
  /** In percent. */
  maximum?: number;
  /** Marks the middle: with the usual maximum, the sound's own loudness. */
  withMark?: boolean;
  showNumber?: boolean;
  sliderVariant?: SliderProps["variant"];
  className?: string;
}

/** A mute button and a slider. Shortcuts rest while it is mounted, shown or not. */
export function VolumeSlider({
  maximum = 200,
  withMark = true,
  showNumber = false,
  sliderVariant = "purple",
  className,
  ...options
}: VolumeSliderProps) {
  const { t } = useTranslation();
  const { muted, percent, setPercent, toggleMuted } = useVolume(options);
  useBlockShortCut();
  return (
    <fieldset
      aria-label={t("Volume")}
      className={cn("flex min-w-0 items-center gap-2", className)}
      onPointerDown={(event) => event.preventDefault()}
      onKeyDown={keepPageStill}
    >
      <Button
        type="button"
        variant="ghost"
        size="chevron"
        onClick={toggleMuted}
        aria-label={muted ? t("Unmute") : t("Mute")}
      >
        <QIconComponent
          name={muted ? "lumora_common_system_mute" : "lumora_common_system_volume"}
          size={16}
        />
      </Button>
      <Slider
        variant={sliderVariant}
        max={maximum}
        value={[percent]}
        marks={withMark ? [{ value: maximum / 2 }] : undefined}
        onValueChange={([next = 0]) => setPercent(next)}
        aria-label={t("Volume")}
      />
      {showNumber && (
        <span className="w-9 shrink-0 text-right text-xs tabular-nums">{percent}%</span>
      )}
    </fieldset>
  );
}
