import type { KeyboardEvent } from "react";
import { type SliderProps, SliderRange, SliderRoot, SliderThumb, SliderTrack } from "#ui";

interface RangeSliderProps extends Pick<SliderProps, "variant" | "disabled" | "max" | "step"> {
  value: readonly number[];
  onValueChange: (value: number[]) => void;
  /** Of each thumb. */
  labels: readonly string[];
  /** How far an arrow key moves a thumb, where the step is too fine for that. */
  keyStep?: number;
}

/** A slider with one thumb for each value. Thumbs never pass one another. */
export function RangeSlider({
  value,
  onValueChange,
  labels,
  max = 100,
  step = 1,
  keyStep = step,
  variant,
  disabled,
}: RangeSliderProps) {
  const moveByKey = (event: KeyboardEvent, thumb: number) => {
    const direction = directions.get(event.key);
    const current = value[thumb];
    if (!direction || current === undefined) return;
    event.preventDefault();
    const least = (value[thumb - 1] ?? -step) + step;
    const most = (value[thumb + 1] ?? max + step) - step;
    const next = Math.min(most, Math.max(least, current + direction * keyStep));
    onValueChange(value.with(thumb, next));
  };
  return (
    <SliderRoot
      value={[...value]}
      max={max}
      step={step}
      disabled={disabled}
      onValueChange={onValueChange}
      minStepsBetweenThumbs={1}
    >
      <SliderTrack variant={variant}>
        <SliderRange variant={variant} />
      </SliderTrack>
      {labels.map((label, thumb) => (
        <SliderThumb
          key={label}
          variant={variant}
          aria-label={label}
          onKeyDown={(event) => moveByKey(event, thumb)}
        />
      ))}
    </SliderRoot>
  );
}

const directions = new Map([
  ["ArrowLeft", -1],
  ["ArrowDown", -1],
  ["ArrowRight", 1],
  ["ArrowUp", 1],
]);
