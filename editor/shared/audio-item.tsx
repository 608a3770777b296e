import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from "react";
import { useAudioControls, useAudioProperty, useInView } from "#app";
import { useTranslation } from "#i18n";
import { Button, cn, QIconComponent, Skeleton, Slider } from "#ui";
import { formatClock } from "../model/time-text.ts";

interface AudioItemProps {
  title: string;
  /** Address of the sound. */
  url: string;
  /** In seconds, until the sound itself is known. */
  defaultDuration: number;
  /** Address of a picture. */
  cover?: string;
  /** Drawn when there is no cover. */
  defaultCover?: ReactNode;
  /** Shows the place in the sound while it is tried out. */
  showSlider?: boolean;
  onAdd: () => void;
}

/** A sound to try out and to add. */
export function AudioItem({
  title,
  url,
  defaultDuration,
  cover,
  defaultCover,
  showSlider = false,
  onAdd,
}: AudioItemProps) {
  const { t } = useTranslation();
  const row = useRef<HTMLDivElement>(null);
  const { setSource, setPlaying, togglePlay, clear } = useAudioControls();
  const isChosen = useAudioProperty("src") === url;
  const isPlaying = useAudioProperty("isPlaying") && isChosen;

  const toggle = () => {
    if (isChosen) return togglePlay();
    setSource(url);
    setPlaying(true);
  };

  const isInView = useInView(row, { threshold: 0.5 });
  const stop = useEffectEvent(() => {
    if (isPlaying) clear();
  });
  useEffect(() => {
    if (!isInView) return;
    return () => stop();
  }, [isInView]);

  return (
    <div
      ref={row}
      className="group/sound relative flex min-h-20 items-center gap-3 rounded-lg p-3 hover:bg-hover"
    >
      <button
        type="button"
        onClick={toggle}
        aria-pressed={isPlaying}
        className="flex min-w-0 flex-1 cursor-pointer items-center gap-3 text-left outline-none after:absolute after:inset-0 after:rounded-lg focus-visible:after:ring-2 focus-visible:after:ring-ring"
      >
        <span className="relative flex size-14 shrink-0 items-center justify-center overflow-hidden rounded-md bg-neutral-3">
          {cover ? <img src={cover} alt="" className="size-full object-cover" /> : defaultCover}
          <span
            className={cn(
              "absolute inset-0 flex items-center justify-center bg-black/50 text-white opacity-0 group-hover/sound:opacity-100",
              isPlaying && "opacity-100",
            )}
          >
            <QIconComponent
              name={isPlaying ? "lumora_common_system_pause" : "lumora_common_system_start_begin"}
              size={16}
            />
          </span>
        </span>
        <span className="min-w-0">
          <span className="line-clamp-2 text-sm" title={title}>
            {title}
          </span>
          <span className="text-foreground-tertiary text-xs">{formatClock(defaultDuration)}</span>
        </span>
      </button>
      {showSlider && isChosen && <AudioPosition defaultDuration={defaultDuration} />}
      <Button
        variant="icon"
        size="chevron"
        aria-label={t("Add")}
        onClick={onAdd}
        className="z-1 opacity-0 focus-visible:opacity-100 group-hover/sound:opacity-100"
      >
        <QIconComponent name="lumora_common_system_add1" size={14} />
      </Button>
    </div>
  );
}

/** Shows and moves the place in the sound that is tried out. */
function AudioPosition({ defaultDuration }: { defaultDuration: number }) {
  const { t } = useTranslation();
  const currentTime = useAudioProperty("currentTime");
  const duration = useAudioProperty("duration") || defaultDuration;
  const { seek } = useAudioControls();
  const [dragged, setDragged] = useState<number>();
  return (
    <div className="z-1 flex w-2/5 shrink-0 flex-col gap-1 text-foreground-tertiary text-xs tabular-nums">
      <Slider
        value={[dragged ?? currentTime]}
        max={defaultDuration}
        step={0.1}
        onValueChange={([time]) => setDragged(time)}
        onValueCommit={([time = 0]) => {
          seek(time);
          setDragged(undefined);
        }}
        // A drag that ends where it began commits nothing.
        onLostPointerCapture={() => setDragged(undefined)}
        aria-label={t("Playback position")}
      />
      {formatClock(currentTime)}|{formatClock(duration)}
    </div>
  );
}

/** Stands where an `AudioItem` will be. */
export function AudioItemSkeleton() {
  return (
    <div className="flex min-h-20 items-center gap-3 p-3">
      <Skeleton className="size-14 shrink-0" />
      <div className="flex flex-1 flex-col gap-2">
        <Skeleton className="h-4 w-full" />
        <Skeleton className="h-4 w-1/2" />
      </div>
    </div>
  );
}
