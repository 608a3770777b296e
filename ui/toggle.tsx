/*
 * Draws a toggle button and offers its classes to other components that should look the same. The
 * pressed look hangs on the `data-state` that Radix sets, so no state is kept here.
 */
import { cva, type VariantProps } from "class-variance-authority";
import { Toggle as Primitive } from "radix-ui";
import type { ComponentProps } from "react";
import { cn } from "./cn.ts";

/**
 * The minimum width equals the height, so a lone icon makes a square and a longer label widens it.
 * An undefined `variant` or `size` falls back to the defaults, so callers can pass theirs on
 * unchecked.
 */
export const toggleVariants = cva(
  "inline-flex cursor-pointer items-center justify-center gap-2 whitespace-nowrap rounded-md font-medium text-sm transition-colors hover:bg-muted hover:text-muted-foreground disabled:pointer-events-none disabled:opacity-50 data-[state=on]:bg-accent data-[state=on]:text-accent-foreground [&_svg]:pointer-events-none [&_svg]:size-4 [&_svg]:shrink-0",
  {
    variants: {
      variant: {
        default:
          "bg-transparent hover:bg-neutral-1 hover:text-foreground data-[state=on]:bg-neutral-4 data-[state=on]:hover:bg-neutral-1",
        outline:
          "border border-transparent bg-transparent hover:border-brand-hover data-[state=on]:border-brand-active data-[state=on]:bg-neutral-4",
      },
      size: {
        default: "h-9 min-w-9 px-2",
        sm: "h-8 min-w-8 px-1.5",
        lg: "h-10 min-w-10 px-2.5",
      },
    },
    defaultVariants: { variant: "default", size: "default" },
  },
);

export type ToggleLook = VariantProps<typeof toggleVariants>;

export function Toggle({
  className,
  variant,
  size,
  ...props
}: ComponentProps<typeof Primitive.Root> & ToggleLook) {
  return <Primitive.Root className={cn(toggleVariants({ variant, size }), className)} {...props} />;
}
