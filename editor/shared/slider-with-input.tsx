import { Input, Slider } from "#ui";

interface SliderWithInputProps {
  value: number;
  onChange: (value: number) => void;
  min: number;
  max: number;
  step?: number;
  unit?: string;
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
  "aria-label": label,
}: SliderWithInputProps) {
  /** An empty field, or 0, becomes the least. */
  const read = (text: string) => {
    const number = Number.parseInt(text, 10) || min;
    return Math.min(Math.max(number, min), max);
  };
  return (
    <div className="flex items-center gap-4">
      <Slider
        variant="brand"
        className="flex-1"
        value={[value]}
        min={min}
        max={max}
        step={step}
        onValueChange={([next = min]) => onChange(next)}
        aria-label={label}
      />
      <div className="w-25 shrink-0">
        <Input
          type="number"
          value={value}
          min={min}
          max={max}
          className="pr-8"
          onChange={({ target }) => onChange(read(target.value))}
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
