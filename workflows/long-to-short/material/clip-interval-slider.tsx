import { secondToTime } from "#app";
import { useTranslation } from "#i18n";
import { cn } from "#ui";
import { type ClipInterval, MIN_INTERVAL, moveInterval } from "./clip-interval.ts";
import { RangeSlider } from "./range-slider.tsx";

interface ClipIntervalSliderProps {
  /** Of the film, in milliseconds. */
  duration: number;
  interval: ClipInterval;
  onInterval: (interval: ClipInterval) => void;
}

/** Chooses the part of the film that is used. */
export function ClipIntervalSlider({ duration, interval, onInterval }: ClipIntervalSliderProps) {
  const { t } = useTranslation();
  const isDisabled = duration <= MIN_INTERVAL;
  return (
    <section className={cn("flex flex-col gap-3", isDisabled && "opacity-50")}>
      <h2 className="font-medium">{t("Clip Interval")}</h2>
      <RangeSlider
        value={interval}
        labels={[t("Begin"), t("End")]}
        max={duration}
        keyStep={1000}
        variant={isDisabled ? "gray" : "purple"}
        disabled={isDisabled}
        onValueChange={([begin = 0, end = duration]) =>
          onInterval(moveInterval(interval, [begin, end], duration))
        }
      />
      <div className="flex justify-between text-sm tabular-nums">
        {interval.map((time, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the place says which end it is.
          <span key={index} className="rounded-md border px-3 py-1.5">
            {secondToTime(time / 1000, false)}
          </span>
        ))}
      </div>
    </section>
  );
}
