/*
 * Draws a group of toggles whose `variant` and `size` reach the items through a context and go
 * before the items' own.
 */
import { ToggleGroup as Primitive } from "radix-ui";
import { type ComponentProps, createContext, use, useMemo } from "react";
import { cn } from "./cn.ts";
import { type ToggleLook, toggleVariants } from "./toggle.tsx";

/**
 * Applies to an item outside of `ToggleGroup`, whose own look then loses to these defaults. Inside
 * a group that names no look the fields are undefined, and the item's own count.
 */
const GroupLook = createContext<ToggleLook>({ variant: "default", size: "default" });

/** Lends its variant and size to the items inside. */
export function ToggleGroup({
  className,
  variant,
  size,
  children,
  ...props
}: ComponentProps<typeof Primitive.Root> & ToggleLook) {
  const look = useMemo(() => ({ variant, size }), [variant, size]);
  return (
    <Primitive.Root className={cn("flex items-center gap-1", className)} {...props}>
      <GroupLook value={look}>{children}</GroupLook>
    </Primitive.Root>
  );
}

export function ToggleGroupItem({
  className,
  variant,
  size,
  ...props
}: ComponentProps<typeof Primitive.Item> & ToggleLook) {
  const group = use(GroupLook);
  const look = toggleVariants({ variant: group.variant ?? variant, size: group.size ?? size });
  return <Primitive.Item className={cn(look, className)} {...props} />;
}
