import { useTranslation } from "#i18n";
import { cn, ToolButton } from "#ui";
import { secondToTime } from "../lib/time.ts";
import { VolumeSlider } from "./volume-slider.tsx";

export type PlayStatus = "playing" | "paused";

interface SimpleControlProps {
  /** In seconds. */
  currentTime: number;
  /** In seconds; not shown until it is known. */
  duration: number;
  status: PlayStatus;
  /** As a fraction. */
  defaultVolume?: number;
  className?: string;
  /** Set, it makes the row as narrow as its content, and leaves the volume slider out. */
  showVolumeSlider?: boolean;
  onVolumeChange?: (volume: number) => void;
  onPlayPause: () => void;
}

/** Play button, clock and volume of a small player. */
export function SimpleControl({
  currentTime,
  duration,
  status,
  defaultVolume = 1,
  className,
  showVolumeSlider = false,
  onVolumeChange = () => {},
  onPlayPause,
}: SimpleControlProps) {
  const { t } = useTranslation();
  const isPlaying = status === "playing";
  return (
    <div
      className={cn(
        "flex items-center justify-between gap-4",
        !showVolumeSlider && "w-full",
        className,
      )}
    >
      <div className="flex items-center gap-2 text-sm tabular-nums">
        <ToolButton
          label={t(isPlaying ? "Pause" : "Play")}
          icon={isPlaying ? "lumora_common_system_pause" : "lumora_common_system_start_begin"}
          iconSize={20}
          variant="ghost"
          // The icon, not the button's ground, stands in line with what is below.
          className="-ml-2"
          onClick={onPlayPause}
        />
        <span>{secondToTime(currentTime, false)}</span>
        {Number.isFinite(duration) && (
          <>
            <span className="h-3 w-px bg-border" />
            <span>{secondToTime(duration, false)}</span>
          </>
        )}
      </div>
      {!showVolumeSlider && (
        <VolumeSlider
          value={defaultVolume}
          maximum={100}
          withMark={false}
          sliderVariant="default"
          className="w-32"
          onChange={onVolumeChange}
        />
      )}
    </div>
  );
}
