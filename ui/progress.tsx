/*
 * Draws a progress bar by sliding a full-width fill to the left, by the share that is still to be
 * done. A missing, null or NaN value counts as 0, and more than 100 is cut to 100.
 */
import { Progress as ProgressPrimitive } from "radix-ui";
import type { ComponentProps, CSSProperties } from "react";
import { cn } from "./cn.ts";

interface ProgressProps extends ComponentProps<typeof ProgressPrimitive.Root> {
  variant?: "default" | "neutral" | "process";
  /** May replace the bar's movement, its `transition` for example. */
  indicatorStyle?: CSSProperties;
}

/**
 * No class for process: its stripes come as an inline style that is spread last, so indicatorStyle
 * can't replace them.
 */
const fills = { default: "bg-brand-gradient", neutral: "bg-neutral-9", process: "" };

const stripes: CSSProperties = {
  backgroundImage:
    "repeating-linear-gradient(-60deg, var(--violet-9) 0 4px, var(--violet-7) 4px 12px)",
  backgroundSize: "28px 28px",
};

/** How much of a task is done, from 0 to 100. */
export function Progress({
  value,
  variant = "default",
  indicatorStyle,
  className,
  ...rest
}: ProgressProps) {
  // A share of nothing is no number.
  const percent = Math.min(value || 0, 100);
  // For 65 the fill moves by -35%, for 0 by -100%, which leaves the track empty.
  return (
    <ProgressPrimitive.Root
      {...rest}
      value={percent}
      className={cn("relative h-2 w-full overflow-hidden rounded-full bg-container", className)}
    >
      <ProgressPrimitive.Indicator
        className={cn("size-full rounded-full transition-transform", fills[variant])}
        style={{
          transform: `translateX(-${100 - percent}%)`,
          ...indicatorStyle,
          ...(variant === "process" && stripes),
        }}
      />
    </ProgressPrimitive.Root>
  );
}
