/*
 * Dresses the Radix switch in classes that follow its `data-state`. The measures depend on each
 * other: a track of 9 units less 0.5 of padding on both sides leaves 8, which the thumb of 4
 * crosses by moving 4.
 */
import { Switch as Primitive } from "radix-ui";
import type { ComponentProps } from "react";
import { cn } from "./cn.ts";

export function Switch({ className, ...props }: ComponentProps<typeof Primitive.Root>) {
  return (
    <Primitive.Root
      className={cn(
        "inline-flex h-5 w-9 shrink-0 cursor-pointer items-center rounded-full bg-neutral-5 p-0.5 transition-colors hover:bg-neutral-6 disabled:cursor-not-allowed disabled:opacity-50 data-[state=checked]:bg-brand data-[state=checked]:hover:bg-brand-hover",
        className,
      )}
      {...props}
    >
      <Primitive.Thumb className="size-4 rounded-full bg-white shadow-sm transition-transform data-[state=checked]:translate-x-4 motion-reduce:transition-none" />
    </Primitive.Root>
  );
}
