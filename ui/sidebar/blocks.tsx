import { Separator, Slot } from "radix-ui";
import type { ComponentProps } from "react";
import { cn } from "../cn.ts";
import { Input } from "../input.tsx";
import { styled } from "../styled.tsx";

export const SidebarInput = styled(Input, "h-8 w-full bg-background shadow-none");
export const SidebarHeader = styled("div", "flex flex-col gap-2 p-2");
export const SidebarFooter = styled("div", "flex flex-col gap-2 p-2");
export const SidebarSeparator = styled(Separator.Root, "mx-2 h-px shrink-0 bg-sidebar-border");
export const SidebarContent = styled(
  "div",
  "flex min-h-0 flex-1 flex-col gap-2 overflow-auto group-data-[collapsible=icon]/sidebar:overflow-hidden",
);
export const SidebarGroup = styled("div", "relative flex w-full flex-col p-2");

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

export const SidebarGroupContent = styled("div", "w-full text-sm");
