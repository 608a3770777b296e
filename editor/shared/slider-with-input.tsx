import { Input, Slider, useFollowedValue } from "#ui";

interface SliderWithInputProps {
  value: number;
  onChange: (value: number) => void;
  min: number;
  max: number;
  step?: number;
  unit?: string;
  /** What an empty field, or 0, becomes; the least if left out. */
  emptyValue?: number;
  "aria-label"?: string;
}

/** A number to drag or to write. */
export function SliderWithInput({
  value,
  onChange,
  min,
  max,
  step = 1,
  unit = "%",
  emptyValue = min,
  "aria-label": label,
}: SliderWithInputProps) {
  // The caller may take its time to answer.
  const [shown, show] = useFollowedValue(value);
  const change = (next: number) => {
    if (next === shown) return;
    show(next);
    onChange(next);
  };
  const read = (text: string) => {
    const number = Number.parseInt(text, 10) || emptyValue;
    return Math.min(Math.max(number, min), max);
  };
  return (
    <div className="flex items-center gap-4">
      <Slider
        variant="brand"
        className="flex-1"
        value={[shown]}
        min={min}
        max={max}
        step={step}
        onValueChange={([next = min]) => change(next)}
        aria-label={label}
      />
      <div className="w-25 shrink-0">
        <Input
          type="number"
          value={shown}
          min={min}
          max={max}
          className="pr-8"
          onChange={({ target }) => change(read(target.value))}
          aria-label={label}
        >
          <span className="pointer-events-none absolute top-1/2 right-3 -translate-y-1/2 text-foreground-tertiary text-sm">
            {unit}
          </span>
        </Input>
      </div>
    </div>
  );
}
