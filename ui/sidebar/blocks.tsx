import { Separator, Slot } from "radix-ui";
import type { ComponentProps } from "react";
import { cn } from "../cn.ts";
import { Input } from "../input.tsx";

export function SidebarInput({ className, ...props }: ComponentProps<typeof Input>) {
  return <Input className={cn("h-8 w-full bg-background shadow-none", className)} {...props} />;
}

export function SidebarHeader({ className, ...props }: ComponentProps<"div">) {
  return <div className={cn("flex flex-col gap-2 p-2", className)} {...props} />;
}

export function SidebarFooter({ className, ...props }: ComponentProps<"div">) {
  return <div className={cn("flex flex-col gap-2 p-2", className)} {...props} />;
}

export function SidebarSeparator({ className, ...props }: ComponentProps<typeof Separator.Root>) {
  return (
    <Separator.Root className={cn("mx-2 h-px shrink-0 bg-sidebar-border", className)} {...props} />
  );
}

export function SidebarContent({ className, ...props }: ComponentProps<"div">) {
  return (
    <div
      className={cn(
        "flex min-h-0 flex-1 flex-col gap-2 overflow-auto group-data-[collapsible=icon]/sidebar:overflow-hidden",
        className,
      )}
      {...props}
    />
  );
}

export function SidebarGroup({ className, ...props }: ComponentProps<"div">) {
  return <div className={cn("relative flex w-full flex-col p-2", className)} {...props} />;
}

export function SidebarGroupLabel({
  asChild = false,
  className,
  ...props
}: ComponentProps<"div"> & { asChild?: boolean }) {
  const Element = asChild ? Slot.Root : "div";
  return (
    <Element
      className={cn(
        "flex h-8 shrink-0 items-center rounded-md px-2 font-medium text-sidebar-foreground/70 text-xs transition-[margin,opacity] duration-200 ease-linear motion-reduce:transition-none",
        "group-data-[collapsible=icon]/sidebar:-mt-8 group-data-[collapsible=icon]/sidebar:opacity-0",
        className,
      )}
      {...props}
    />
  );
}

/** A small square button at the right of a group or an entry; fingers get a larger area to hit. */
export const sideAction =
  "absolute flex size-5 cursor-pointer items-center justify-center rounded-md text-sidebar-foreground transition-colors after:absolute after:-inset-2 hover:bg-sidebar-accent hover:text-sidebar-accent-foreground md:after:hidden group-data-[collapsible=icon]/sidebar:hidden [&_svg]:size-4 [&_svg]:shrink-0";

export function SidebarGroupAction({
  asChild = false,
  className,
  ...props
}: ComponentProps<"button"> & { asChild?: boolean }) {
  const Element = asChild ? Slot.Root : "button";
  return <Element className={cn(sideAction, "top-3.5 right-3", className)} {...props} />;
}

export function SidebarGroupContent({ className, ...props }: ComponentProps<"div">) {
  return <div className={cn("w-full text-sm", className)} {...props} />;
}
