import type { ReactNode } from "react";
import { useTranslation } from "#i18n";
import { cn, Slider, Thumb } from "#ui";

interface SimpleTimelineProps {
  /** In seconds. */
  currentTime: number;
  /** In seconds. At 0 or less, as before it is known, the slider stays at its beginning. */
  duration: number;
  /** False hides the slider, which stays mounted. */
  visible?: boolean;
  className?: string;
  theme?: "dark" | "light";
  /** Drawn in place of the theme's thumb. */
  thumb?: ReactNode;
  /** Gets seconds at every movement. */
  onSeek: (time: number) => void;
}

/** Shows and moves the place in a film. */
export function SimpleTimeline({
  currentTime,
  duration,
  visible = true,
  className,
  theme = "dark",
  thumb = <Thumb theme={theme} />,
  onSeek,
}: SimpleTimelineProps) {
  const { t } = useTranslation();
  const length = duration > 0 ? duration : 0;
  return (
    <div className={cn("w-full", !visible && "hidden", className)}>
      <Slider
        variant={theme === "light" ? "preview" : "default"}
        value={[length > 0 ? (currentTime / length) * 100 : 0]}
        // One percent of a long film is minutes; a second is always within reach.
        step={Math.min(1, 100 / Math.max(length, 1))}
        onValueChange={([percent = 0]) => onSeek((percent * length) / 100)}
        customThumb={thumb}
        aria-label={t("Playback position")}
      />
    </div>
  );
}
