import { type KeyboardEvent, type PointerEvent, useRef } from "react";
import { type SliderProps, SliderRange, SliderRoot, SliderThumb, SliderTrack } from "#ui";

interface RangeSliderProps extends Pick<SliderProps, "variant" | "disabled"> {
  /** Whole numbers from 0 to `max`. */
  value: readonly number[];
  max: number;
  /** Gets the values with the one that was moved, which may have passed others: the owner makes room for it. */
  onValueChange: (value: number[]) => void;
  /** Of each thumb. */
  labels: readonly string[];
  /** How far an arrow key moves a thumb. */
  keyStep: number;
}

interface Drag {
  thumb: number;
  /** How far from its middle the thumb was taken, as a value. */
  grip: number;
}

/** A slider with one thumb for each value. A thumb goes wherever it is dragged, however quickly. */
export function RangeSlider({
  value,
  max,
  onValueChange,
  labels,
  keyStep,
  variant,
  disabled,
}: RangeSliderProps) {
  const drag = useRef<Drag>(undefined);

  const move = (thumb: number, target: number) => {
    const next = Math.round(Math.min(max, Math.max(0, target)));
    if (next !== value[thumb]) onValueChange(value.with(thumb, next));
  };

  // The root would drag too, and turn thumbs round that pass one another: it leaves prevented events alone.
  const startDrag = (event: PointerEvent) => {
    event.preventDefault();
    if (disabled || event.button !== 0) return;
    const { target, currentTarget: root, pointerId } = event;
    const thumbs = thumbsOf(root);
    const taken = target instanceof HTMLElement ? thumbs.indexOf(target) : -1;
    const pressed = max * shareAt(event);
    const thumb = taken === -1 ? nearestTo(pressed, value) : taken;
    thumbs[thumb]?.focus({ preventScroll: true });
    root.setPointerCapture(pointerId);
    drag.current = { thumb, grip: taken === -1 ? 0 : pressed - (value[thumb] ?? 0) };
    if (taken === -1) move(thumb, pressed);
  };
  const continueDrag = (event: PointerEvent) => {
    event.preventDefault();
    if (drag.current) move(drag.current.thumb, max * shareAt(event) - drag.current.grip);
  };

  const moveByKey = (event: KeyboardEvent, thumb: number) => {
    const target = keyTargets(value[thumb] ?? 0, keyStep, max).get(event.key);
    if (target === undefined) return;
    event.preventDefault();
    move(thumb, target);
  };

  return (
    <SliderRoot
      value={[...value]}
      max={max}
      disabled={disabled}
      onPointerDown={startDrag}
      onPointerMove={continueDrag}
      onLostPointerCapture={() => {
        drag.current = undefined;
      }}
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

const thumbsOf = (root: Element) => [...root.querySelectorAll<HTMLElement>("[role=slider]")];

/** How far along the slider the pointer is. Thumbs never leave it, so their middles don't reach its ends. */
function shareAt({ currentTarget: root, clientX }: PointerEvent): number {
  const { left, width } = root.getBoundingClientRect();
  const { offsetWidth: thumbWidth = 0 } = thumbsOf(root)[0] ?? {};
  return (clientX - left - thumbWidth / 2) / (width - thumbWidth);
}

function nearestTo(target: number, value: readonly number[]): number {
  const distances = value.map((one) => Math.abs(one - target));
  return distances.indexOf(Math.min(...distances));
}

/** Where each key moves a thumb. */
const keyTargets = (current: number, step: number, max: number) =>
  new Map([
    ["ArrowLeft", current - step],
    ["ArrowDown", current - step],
    ["ArrowRight", current + step],
    ["ArrowUp", current + step],
    ["PageDown", current - 10 * step],
    ["PageUp", current + 10 * step],
    ["Home", 0],
    ["End", max],
  ]);
