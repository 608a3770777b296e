import { cva, type VariantProps } from "class-variance-authority";
import { Slot } from "radix-ui";
import { type ComponentProps, useState } from "react";
import { cn } from "../cn.ts";
import { Skeleton } from "../skeleton.tsx";
import { styled } from "../styled.tsx";
import { Tooltip, TooltipContent, TooltipTrigger } from "../tooltip.tsx";
import { sideAction } from "./blocks.tsx";
import { useSidebar } from "./state.tsx";

export const SidebarMenu = styled("ul", "flex w-full min-w-0 flex-col gap-1");
export const SidebarMenuItem = styled("li", "group/menu-item relative");

const menuButton = cva(
  [
    "peer/menu-button flex w-full cursor-pointer items-center gap-2 overflow-hidden rounded-md p-2 text-left transition-[width,height,padding,background-color,color] duration-200 motion-reduce:transition-none [&>span:last-child]:truncate [&>svg]:size-4 [&_svg]:shrink-0",
    "hover:bg-sidebar-accent hover:text-sidebar-accent-foreground active:bg-sidebar-accent active:text-sidebar-accent-foreground focus-visible:-outline-offset-2 disabled:pointer-events-none disabled:opacity-50 aria-disabled:pointer-events-none aria-disabled:opacity-50",
    "data-[active=true]:bg-sidebar-accent data-[active=true]:font-medium data-[active=true]:text-sidebar-accent-foreground",
    "group-has-data-[sidebar=menu-action]/menu-item:pr-8 group-data-[collapsible=icon]/sidebar:size-8! group-data-[collapsible=icon]/sidebar:justify-center group-data-[collapsible=icon]/sidebar:[&>span:last-child]:sr-only",
  ],
  {
    variants: {
      variant: {
        default: "",
        outline: "bg-background ring-1 ring-sidebar-border hover:ring-sidebar-accent",
      },
      size: {
        default: "h-8 text-sm group-data-[collapsible=icon]/sidebar:p-2!",
        sm: "h-7 text-xs group-data-[collapsible=icon]/sidebar:p-2!",
        medium: "h-10 pl-3.5 text-lg group-data-[collapsible=icon]/sidebar:p-0!",
        lg: "h-12 text-lg group-data-[collapsible=icon]/sidebar:p-0!",
      },
    },
    defaultVariants: { variant: "default", size: "default" },
  },
);

type SidebarMenuButtonProps = ComponentProps<"button"> &
  VariantProps<typeof menuButton> & {
    asChild?: boolean;
    isActive?: boolean;
    /** Shown while the sidebar is collapsed, where the entry's own text is cut off. */
    tooltip?: string | ComponentProps<typeof TooltipContent>;
  };

export function SidebarMenuButton({
  asChild = false,
  isActive = false,
  variant,
  size = "default",
  tooltip,
  className,
  ...props
}: SidebarMenuButtonProps) {
  const { state, isMobile } = useSidebar();
  const Element = asChild ? Slot.Root : "button";
  const button = (
    <Element
      data-size={size}
      data-active={isActive}
      className={cn(menuButton({ variant, size }), className)}
      {...props}
    />
  );
  if (!tooltip) return button;
  return (
    <Tooltip>
      <TooltipTrigger asChild>{button}</TooltipTrigger>
      {state === "collapsed" && !isMobile && (
        <TooltipContent
          side="right"
          {...(typeof tooltip === "string" ? { children: tooltip } : tooltip)}
        />
      )}
    </Tooltip>
  );
}

const besideButton =
  "top-1.5 peer-data-[size=lg]/menu-button:top-2.5 peer-data-[size=sm]/menu-button:top-1";

export function SidebarMenuAction({
  asChild = false,
  showOnHover = false,
  className,
  ...props
}: ComponentProps<"button"> & { asChild?: boolean; showOnHover?: boolean }) {
  const Element = asChild ? Slot.Root : "button";
  return (
    <Element
      data-sidebar="menu-action"
      className={cn(
        sideAction,
        besideButton,
        "right-1 peer-data-[active=true]/menu-button:text-sidebar-accent-foreground",
        showOnHover &&
          "group-focus-within/menu-item:opacity-100 group-hover/menu-item:opacity-100 data-[state=open]:opacity-100 md:opacity-0",
        className,
      )}
      {...props}
    />
  );
}

export const SidebarMenuBadge = styled(
  "div",
  "pointer-events-none absolute right-1 flex h-5 min-w-5 select-none items-center justify-center rounded-md px-1 font-medium text-sidebar-foreground text-xs tabular-nums group-data-[collapsible=icon]/sidebar:hidden",
  besideButton,
);

export function SidebarMenuSkeleton({
  showIcon = false,
  className,
  ...props
}: ComponentProps<"div"> & { showIcon?: boolean }) {
  const [maxWidth] = useState(() => `${50 + Math.floor(Math.random() * 40)}%`);
  return (
    <div className={cn("flex h-8 items-center gap-2 rounded-md px-2", className)} {...props}>
      {showIcon && <Skeleton className="size-4 shrink-0 rounded-md" />}
      <Skeleton className="h-4 flex-1" style={{ maxWidth }} />
    </div>
  );
}

export const SidebarMenuSub = styled(
  "ul",
  "mx-3.5 flex min-w-0 flex-col gap-1 border-sidebar-border border-l px-2.5 py-0.5 group-data-[collapsible=icon]/sidebar:hidden",
);

export function SidebarMenuSubItem(props: ComponentProps<"li">) {
  return <li {...props} />;
}

export function SidebarMenuSubButton({
  asChild = false,
  size = "md",
  isActive = false,
  className,
  ...props
}: ComponentProps<"a"> & { asChild?: boolean; size?: "sm" | "md"; isActive?: boolean }) {
  const Element = asChild ? Slot.Root : "a";
  return (
    <Element
      data-active={isActive}
      className={cn(
        "flex h-7 min-w-0 items-center gap-2 overflow-hidden rounded-md px-2 text-sidebar-foreground hover:bg-sidebar-accent hover:text-sidebar-accent-foreground focus-visible:-outline-offset-2 data-[active=true]:bg-sidebar-accent data-[active=true]:text-sidebar-accent-foreground group-data-[collapsible=icon]/sidebar:hidden [&>span:last-child]:truncate [&_svg]:size-4 [&_svg]:shrink-0",
        size === "sm" ? "text-xs" : "text-sm",
        className,
      )}
      {...props}
    />
  );
}
