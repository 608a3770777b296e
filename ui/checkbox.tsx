/*
 * Dresses Radix's checkbox and chooses the mark inside it: a dash for "indeterminate", a tick
 * otherwise.
 */
import { Check, Minus } from "lucide-react";
import { Checkbox as CheckboxPrimitive } from "radix-ui";
import type { ComponentProps } from "react";
import { cn } from "./cn.ts";

/**
 * checked is taken out because the mark depends on it, then passed on to Radix. The tick is also
 * the choice for false and undefined, but the Indicator shows its content only while the box is
 * checked or indeterminate.
 */
export function Checkbox({
  checked,
  className,
  ...rest
}: ComponentProps<typeof CheckboxPrimitive.Root>) {
  return (
    <CheckboxPrimitive.Root
      {...rest}
      checked={checked}
      className={cn(
        "flex size-4 shrink-0 cursor-pointer items-center justify-center rounded-sm border border-neutral-7 bg-floating text-brand-foreground transition-colors disabled:cursor-not-allowed disabled:opacity-50 data-[state=checked]:border-brand data-[state=indeterminate]:border-brand-hover data-[state=checked]:bg-brand data-[state=indeterminate]:bg-brand-hover",
        className,
      )}
    >
      <CheckboxPrimitive.Indicator>
        {checked === "indeterminate" ? (
          <Minus className="size-3" strokeWidth={3} />
        ) : (
          <Check className="size-3" strokeWidth={3} />
        )}
      </CheckboxPrimitive.Indicator>
    </CheckboxPrimitive.Root>
  );
}
