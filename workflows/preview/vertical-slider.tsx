import type { ReactNode } from "react";
import {
  cn,
  type SliderProps,
  SliderRange,
  SliderRoot,
  SliderThumb,
  SliderTrack,
  useFollowedValue,
} from "#ui";

interface VerticalSliderProps
  extends Pick<SliderProps, "min" | "max" | "step" | "variant" | "aria-label"> {
  value?: number[];
  defaultValue?: number[];
  /** Drawn in place of the variant's thumb. */
  customThumb?: ReactNode;
  className?: string;
  onValueChange?: (value: number[]) => void;
}

/** A slider that stands. Unlike the lying one it has no marks. */
export function VerticalSlider({
  value,
  defaultValue = [0],
  variant = "default",
  customThumb,
  onValueChange,
  "aria-label": label,
  ...root
}: VerticalSliderProps) {
  const [shown, show] = useFollowedValue(value ?? defaultValue, isSameValue);
  return (
    <SliderRoot
      {...root}
      orientation="vertical"
      value={shown}
      onValueChange={(next) => {
        show(next);
        onValueChange?.(next);
      }}
    >
      <SliderTrack
        variant={variant}
        className={cn(variant === "preview" && "data-[orientation=vertical]:w-0.75")}
      >
        <SliderRange variant={variant} />
      </SliderTrack>
      <SliderThumb variant={variant} aria-label={label} className={cn(customThumb && "size-auto")}>
        {customThumb}
      </SliderThumb>
    </SliderRoot>
  );
}

const isSameValue = ([a]: number[], [b]: number[]) => a === b;
