/*
 * Builds a slider from the Radix parts and adds a choice of looks and marks that catch the thumb.
 * A move comes in from the primitive, is settled against the marks and the values shown before it,
 * and is then both drawn and reported; a commit is settled the same way. A ref remembers whether a
 * key or a pointer acted last, because small key steps must be able to leave a mark while a
 * pointer near it is held.
 */
import { Slider as SliderPrimitive } from "radix-ui";
import { type ComponentProps, type ReactNode, useRef } from "react";
import { cn } from "./cn.ts";
import { useFollowedValue } from "./followed-value.ts";
import { catchByMark, type SliderMark } from "./slider-marks.ts";
import { styled } from "./styled.tsx";

/**
 * Thickness is the height of a horizontal track but the width of a vertical one, so each constant
 * names both.
 */
const thick = "data-[orientation=horizontal]:h-1.5 data-[orientation=vertical]:w-1.5";
const thin = "data-[orientation=horizontal]:h-1 data-[orientation=vertical]:w-1";

/** `marks` keeps clear of the ends by half a thumb, as the thumb's centre does. */
const looks = {
  default: {
    track: `${thick} bg-hint`,
    range: "bg-foreground-tertiary",
    thumb: "size-2 bg-foreground",
    marks: "inset-x-1",
    dot: "border-primary bg-primary",
    chosenLabel: "",
  },
  orange: {
    track: `${thick} bg-secondary`,
    range: "bg-theme-orange",
    thumb: "size-3 border-2 border-theme-orange bg-white",
    marks: "inset-x-1.5",
    dot: "border-theme-orange bg-white",
    chosenLabel: "text-theme-orange",
  },
  purple: {
    track: `${thick} bg-secondary`,
    range: "bg-theme-purple",
    thumb: "size-3 border-2 border-white bg-theme-purple shadow-sm",
    marks: "inset-x-1.5",
    dot: "border-theme-purple bg-white",
    chosenLabel: "text-theme-purple",
  },
  preview: {
    track: `${thin} bg-white/20`,
    range: "bg-white/80",
    thumb: "size-2.25 border-[1.5px] border-white bg-foreground-tertiary",
    marks: "inset-x-[4.5px]",
    dot: "",
    chosenLabel: "",
  },
  gray: {
    track: `${thin} bg-neutral-5`,
    range: "bg-neutral-9",
    thumb: "size-3 bg-neutral-9",
    marks: "inset-x-1.5",
    dot: "border-neutral-9 bg-neutral-9",
    chosenLabel: "",
  },
  brand: {
    track: `${thin} bg-neutral-5`,
    range: "bg-brand",
    thumb: "size-4 border-3 border-white bg-brand shadow-sm",
    marks: "inset-x-2",
    dot: "border-white bg-white",
    chosenLabel: "",
  },
};

/**
 * The names come from the keys of `looks`, so an entry added there can be used as a variant at
 * once.
 */
interface SliderLook {
  variant?: keyof typeof looks;
}

/**
 * `touch-none` keeps a finger that drags the thumb from scrolling the page.
 */
export const SliderRoot = styled(
  SliderPrimitive.Root,
  "relative flex touch-none select-none items-center data-disabled:opacity-50",
  "data-[orientation=horizontal]:h-4 data-[orientation=horizontal]:w-full",
  "data-[orientation=vertical]:h-full data-[orientation=vertical]:w-4 data-[orientation=vertical]:flex-col",
);

export function SliderTrack({
  variant = "default",
  className,
  ...rest
}: ComponentProps<typeof SliderPrimitive.Track> & SliderLook) {
  return (
    <SliderPrimitive.Track
      {...rest}
      className={cn(
        "relative grow cursor-pointer overflow-hidden rounded-full data-disabled:cursor-not-allowed",
        looks[variant].track,
        className,
      )}
    />
  );
}

export function SliderRange({
  variant = "default",
  className,
  ...rest
}: ComponentProps<typeof SliderPrimitive.Range> & SliderLook) {
  return (
    <SliderPrimitive.Range
      {...rest}
      className={cn(
        "absolute data-[orientation=horizontal]:h-full data-[orientation=vertical]:w-full",
        looks[variant].range,
        className,
      )}
    />
  );
}

export function SliderThumb({
  variant = "default",
  className,
  ...rest
}: ComponentProps<typeof SliderPrimitive.Thumb> & SliderLook) {
  return (
    <SliderPrimitive.Thumb
      {...rest}
      className={cn(
        "block cursor-pointer rounded-full data-disabled:cursor-not-allowed",
        looks[variant].thumb,
        className,
      )}
    />
  );
}

/**
 * `children` is left out because the slider draws its own track, range, marks and thumb.
 */
export interface SliderProps
  extends Omit<ComponentProps<typeof SliderPrimitive.Root>, "children">,
    SliderLook {
  /**
   * Values are in the slider's units and must differ from one another, since each is also the
   * React key of its mark. A mark's place is its share of the range: with `min` 0 and `max` 200, a
   * mark of 50 stands at 25%.
   */
  marks?: readonly SliderMark[];
  /** Drawn in place of the variant's thumb. */
  customThumb?: ReactNode;
}

const noMarks: readonly SliderMark[] = [];
/**
 * Compares by content, because a list such as `[min]` is a new array at every render and would
 * never be identical to the last one.
 */
const isSameList = (a: number[], b: number[]) =>
  a.length === b.length && a.every((value, index) => value === b[index]);

export function Slider({
  value,
  defaultValue,
  min = 0,
  max = 100,
  variant = "default",
  marks = noMarks,
  customThumb,
  className,
  onValueChange,
  onValueCommit,
  onKeyDown,
  onPointerDown,
  "aria-label": label,
  "aria-labelledby": labelledBy,
  ...rest
}: SliderProps) {
  // `value` goes before `defaultValue`, and with neither the thumb starts at `min`. The primitive
  // is given `shown` as its value, so the thumb stands where settling has put it and not where the
  // pointer is.
  const [shown, show] = useFollowedValue(value ?? defaultValue ?? [min], isSameList);
  // A ref and not state: the flag is read only while an event is handled, and a change of it need
  // not draw anything.
  const isKeyMove = useRef(false);
  const look = looks[variant];

  // With a mark at 50, a pointer at 52 is caught and gives 50, while one at 53 stays at 53, as the
  // distance must be below 3. Keys get the same treatment except when they move away from the
  // mark.
  const settle = (next: number[]) => {
    const caught = catchByMark(marks, next);
    // A key that leaves a mark by a small step would otherwise never get away from it.
    const isLeaving = isKeyMove.current && isFarther(caught, next, shown);
    return isLeaving ? next : caught;
  };

  // The bottom margin appears only if some mark has a label, to make room for the text that hangs
  // below the track. The layer of marks lets pointer events through, so a press on a dot still
  // reaches the slider. A label counts as chosen only when its mark equals the first shown value
  // exactly, which is what catching brings about.
  return (
    <SliderRoot
      {...rest}
      value={shown}
      min={min}
      max={max}
      onKeyDown={(event) => {
        // Must be set by the time the change arrives, since `settle` reads it there.
        isKeyMove.current = true;
        onKeyDown?.(event);
      }}
      onPointerDown={(event) => {
        // Holds for the whole drag that follows, so the marks catch the thumb in both directions
        // until a key is pressed.
        isKeyMove.current = false;
        onPointerDown?.(event);
      }}
      onValueChange={(next) => {
        // The screen and the caller get the same settled list, so what is reported is what is
        // drawn.
        const settled = settle(next);
        show(settled);
        onValueChange?.(settled);
      }}
      onValueCommit={(next) => onValueCommit?.(settle(next))}
      className={cn(marks.some((mark) => mark.label) && "mb-5", className)}
    >
      <SliderTrack variant={variant}>
        <SliderRange variant={variant} />
      </SliderTrack>
      <div className={cn("pointer-events-none absolute top-1/2", !customThumb && look.marks)}>
        {marks.map((mark) => (
          <div
            key={mark.value}
            className="absolute"
            style={{ left: `${((mark.value - min) / (max - min)) * 100}%` }}
          >
            <div className={cn("absolute size-1.5 -translate-1/2 rounded-full border", look.dot)} />
            <div
              className={cn(
                "absolute top-2.5 -translate-x-1/2 whitespace-nowrap text-foreground-tertiary text-xs",
                mark.value === shown[0] && look.chosenLabel,
              )}
            >
              {mark.label}
            </div>
          </div>
        ))}
      </div>
      {customThumb ? (
        <SliderPrimitive.Thumb
          aria-label={label}
          aria-labelledby={labelledBy}
          className="block cursor-pointer rounded-sm"
        >
          {customThumb}
        </SliderPrimitive.Thumb>
      ) : (
        <SliderThumb variant={variant} aria-label={label} aria-labelledby={labelledBy} />
      )}
    </SliderRoot>
  );
}

/** Whether the step from `shown` to `next` leads away from the place that caught it. */
function isFarther([caught = 0]: number[], [next = 0]: number[], [current = 0]: number[]) {
  // With a mark at 50, a key from 50 to 51 gives 1 > 0 and goes through, as does the next one to
  // 52 with 2 > 1. Back from 52 to 51 gives 1 > 2, which is false, so the mark takes the thumb.
  // Where no mark is near, `caught` equals `next`, the left side is 0 and the answer is false.
  return Math.abs(next - caught) > Math.abs(current - caught);
}
