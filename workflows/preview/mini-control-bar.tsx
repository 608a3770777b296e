/*
 * Lays out play or pause, the times, the volume and the enlarge button in one row. It keeps no
 * state: what it shows comes in as props, and each action goes back to the caller, who has to pass
 * in the changed values.
 */
import type { Ref } from "react";
import { type PlayStatus, secondToTime } from "#app";
import { useTranslation } from "#i18n";
import { Button, QIconComponent } from "#ui";
import { VerticalVolumeSlider } from "./vertical-volume-slider.tsx";

interface MiniControlBarProps {
  status: PlayStatus;
  /** In seconds. */
  currentTime: number;
  /** In seconds. */
  duration: number;
  /** As a fraction. */
  volume: number;
  onPlayPause: () => void;
  onVolumeChange: (volume: number) => void;
  /**
   * Handed out so that the caller can find the button again; InlineVideoPreview names it as the
   * opener of its enlarged view.
   */
  enlargeButton: Ref<HTMLButtonElement>;
  onEnlarge: () => void;
}

/** The controls of a film in a card. */
export function MiniControlBar({
  status,
  currentTime,
  duration,
  volume,
  onPlayPause,
  onVolumeChange,
  enlargeButton,
  onEnlarge,
}: MiniControlBarProps) {
  const { t } = useTranslation();
  // Every status other than "playing" offers Play.
  const isPlaying = status === "playing";
  // A length that is NaN or infinite leaves out the divider and the total, so that only the
  // current time shows. Zero is finite and is still shown.
  return (
    <div className="flex h-8 items-center gap-1.5 text-xs tabular-nums">
      <Button
        type="button"
        variant="ghost"
        size="chevron"
        aria-label={t(isPlaying ? "Pause" : "Play")}
        onClick={onPlayPause}
      >
        <QIconComponent
          name={isPlaying ? "lumora_common_system_pause" : "lumora_common_system_start_begin"}
          size={16}
        />
      </Button>
      <span>{secondToTime(currentTime, false)}</span>
      {Number.isFinite(duration) && (
        <>
          <span className="h-3 w-px bg-white/40" />
          <span>{secondToTime(duration, false)}</span>
        </>
      )}
      <div className="relative ml-auto size-8">
        <VerticalVolumeSlider maximum={100} value={volume} onChange={onVolumeChange} />
      </div>
      <Button
        ref={enlargeButton}
        type="button"
        variant="ghost"
        size="chevron"
        aria-label={t("Full screen")}
        onClick={onEnlarge}
      >
        <QIconComponent name="lumora_common_system_proportion_fullscreen" size={16} />
      </Button>
    </div>
  );
}
