import { useTranslation } from "#i18n";
import { Button, cn, QIconComponent, Slider, type SliderProps } from "#ui";
import { useBlockShortCut } from "../shortcuts/use-shortcut.ts";
import { useVolumeLevel, type VolumeLevelOptions } from "./use-volume-level.ts";

interface VolumeSliderProps extends VolumeLevelOptions {
  /** In percent. */
  maximum?: number;
  /** Marks the middle, which is the sound's own loudness when `maximum` is 200. */
  withMark?: boolean;
  showNumber?: boolean;
  sliderVariant?: SliderProps["variant"];
  className?: string;
}

/** A mute button and a slider. No shortcut runs while it is mounted. */
export function VolumeSlider({
  maximum = 200,
  withMark = true,
  showNumber = false,
  sliderVariant = "purple",
  className,
  ...volume
}: VolumeSliderProps) {
  const { t } = useTranslation();
  const { shown, muted, toggleMuted, setLevel } = useVolumeLevel(volume);
  useBlockShortCut();
  return (
    <div className={cn("flex items-center gap-2", className)}>
      <Button
        variant="ghost"
        size="chevron"
        onClick={toggleMuted}
        aria-label={t(muted ? "Unmute" : "Mute")}
      >
        <QIconComponent
          name={muted ? "lumora_common_system_mute" : "lumora_common_system_volume"}
          size={16}
        />
      </Button>
      <Slider
        variant={sliderVariant}
        max={maximum}
        value={[shown]}
        marks={withMark ? [{ value: maximum / 2 }] : []}
        onValueChange={([level = 0]) => setLevel(level)}
        aria-label={t("Volume")}
      />
      {showNumber && (
        <span className="w-10 text-right text-xs tabular-nums">{Math.round(shown)}%</span>
      )}
    </div>
  );
}
