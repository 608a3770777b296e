import { cn, Slider, Thumb } from "#ui";

interface SimpleTimelineProps {
  /** In seconds. */
  currentTime: number;
  /** In seconds; 0 or less shows the beginning. */
  duration: number;
  /** False hides it, and keeps it mounted. */
  visible?: boolean;
  className?: string;
  theme?: "dark" | "light";
  /** Gets seconds, for every movement. */
  onSeek: (time: number) => void;
}

/** A slider along a film. */
export function SimpleTimeline({
  currentTime,
  duration,
  visible = true,
  className,
  theme = "dark",
  onSeek,
}: SimpleTimelineProps) {
  return (
    <div className={cn("w-full", !visible && "hidden", className)}>
      <Slider
        variant={theme === "light" ? "preview" : "default"}
        value={[duration > 0 ? (currentTime / duration) * 100 : 0]}
        onValueChange={([percent = 0]) => onSeek((percent * Math.max(0, duration)) / 100)}
        customThumb={<Thumb theme={theme} />}
      />
    </div>
  );
}
