import type { ComponentProps } from "react";
import { cn } from "#ui";

interface ChoiceChipProps extends ComponentProps<"button"> {
  isChosen: boolean;
}

/** One of several things to choose. */
export function ChoiceChip({ isChosen, className, ...rest }: ChoiceChipProps) {
  return (
    <button
      type="button"
      aria-pressed={isChosen}
      {...rest}
      className={cn(
        "flex cursor-pointer items-center gap-1.5 rounded-md border bg-container px-3 py-1.5 text-sm transition-colors hover:border-brand-hover",
        isChosen && "border-brand bg-brand-subtle text-brand",
        className,
      )}
    />
  );
}
