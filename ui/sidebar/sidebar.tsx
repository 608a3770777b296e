import { PanelLeftIcon } from "lucide-react";
import type { ComponentProps } from "react";
import { useTranslation } from "#i18n";
import { Button } from "../button.tsx";
import { cn } from "../cn.ts";
import { DialogTitle } from "../dialog.tsx";
import { Sheet, SheetContent } from "../sheet.tsx";
import { styled } from "../styled.tsx";
import { useSidebar } from "./state.tsx";

const SIDEBAR_WIDTH = 240;
const SIDEBAR_WIDTH_ICON = 48;
const SIDEBAR_WIDTH_MOBILE = 288;

type SidebarProps = ComponentProps<"div"> & {
  side?: "left" | "right";
  variant?: "sidebar" | "floating" | "inset";
  collapsible?: "offcanvas" | "icon" | "none";
};

/**
 * The parts inside follow its state through the group "sidebar": they read `data-collapsible`, which
 * is set while the sidebar is collapsed, and `data-side`.
 */
export function Sidebar({ collapsible = "offcanvas", className, ...props }: SidebarProps) {
  const { isMobile } = useSidebar();
  if (collapsible === "none") {
    const { side: _side, variant: _variant, style, ...rest } = props;
    return (
      <div
        className={cn("flex h-full flex-col bg-sidebar text-sidebar-foreground", className)}
        style={{ width: SIDEBAR_WIDTH, ...style }}
        {...rest}
      />
    );
  }
  if (isMobile) return <SidebarSheet className={className} {...props} />;
  return <SidebarPanel collapsible={collapsible} className={className} {...props} />;
}

function SidebarSheet({
  side = "left",
  variant: _,
  className,
  style,
  children,
  ...props
}: Omit<SidebarProps, "collapsible">) {
  const { t } = useTranslation();
  const { openMobile, setOpenMobile } = useSidebar();
  return (
    <Sheet open={openMobile} onOpenChange={setOpenMobile}>
      <SheetContent
        side={side}
        aria-describedby={undefined}
        // The sheet's own close control is its only button that is a direct child.
        className={cn("bg-sidebar p-0 text-sidebar-foreground [&>button]:hidden", className)}
        style={{ width: SIDEBAR_WIDTH_MOBILE, ...style }}
        {...props}
      >
        <DialogTitle className="sr-only">{t("Sidebar")}</DialogTitle>
        <div className="flex size-full flex-col">{children}</div>
      </SheetContent>
    </Sheet>
  );
}

function SidebarPanel({
  side = "left",
  variant = "sidebar",
  collapsible,
  className,
  style,
  children,
  ...props
}: SidebarProps) {
  const { state } = useSidebar();
  const isAway = state === "collapsed" && collapsible === "offcanvas";
  const isStrip = state === "collapsed" && collapsible === "icon";
  const hasMargin = variant !== "sidebar";
  const border = side === "left" ? "border-r" : "border-l";
  /** Of the room that the page leaves for it. */
  let room = SIDEBAR_WIDTH;
  if (isAway) room = 0;
  if (isStrip) room = SIDEBAR_WIDTH_ICON + (hasMargin ? 16 : 0);
  const moves = "duration-200 ease-linear motion-reduce:transition-none";
  return (
    <div
      className="group/sidebar peer hidden text-sidebar-foreground md:block"
      data-state={state}
      data-collapsible={state === "collapsed" ? collapsible : undefined}
      data-variant={variant}
      data-side={side}
    >
      <div className={cn("transition-[width]", moves)} style={{ width: room }} />
      <div
        className={cn(
          "fixed inset-y-0 z-10 flex border-sidebar-border transition-[left,right,width,visibility]",
          moves,
          hasMargin ? "p-2" : border,
          // The keyboard would wander through entries outside of the window.
          isAway && "invisible",
          className,
        )}
        style={{
          [side]: isAway ? -SIDEBAR_WIDTH : 0,
          width: isStrip ? SIDEBAR_WIDTH_ICON + (hasMargin ? 18 : 0) : SIDEBAR_WIDTH,
          ...style,
        }}
        {...props}
      >
        <div
          className={cn(
            "flex size-full flex-col bg-sidebar",
            variant === "floating" && "rounded-lg shadow-md",
          )}
        >
          {children}
        </div>
      </div>
    </div>
  );
}

export function SidebarTrigger({ className, onClick, ...props }: ComponentProps<typeof Button>) {
  const { t } = useTranslation();
  const { toggleSidebar } = useSidebar();
  return (
    <Button
      type="button"
      variant="ghost"
      size="icon"
      className={cn("size-7", className)}
      onClick={(event) => {
        onClick?.(event);
        toggleSidebar();
      }}
      {...props}
    >
      <PanelLeftIcon />
      <span className="sr-only">{t("Toggle Sidebar")}</span>
    </Button>
  );
}

/** For the mouse: the sidebar's inner edge, which stays in reach when the sidebar is out of sight. */
export function SidebarRail({ className, ...props }: ComponentProps<"button">) {
  const { t } = useTranslation();
  const { toggleSidebar } = useSidebar();
  return (
    <button
      type="button"
      aria-label={t("Toggle Sidebar")}
      title="Toggle Sidebar"
      tabIndex={-1}
      onClick={toggleSidebar}
      className={cn(
        "visible absolute inset-y-0 z-20 hidden w-4 after:absolute after:inset-y-0 after:left-1/2 after:w-0.5 hover:after:bg-sidebar-border sm:block",
        "group-data-[side=left]/sidebar:-right-2 group-data-[side=left]/sidebar:cursor-w-resize group-data-[side=left]/sidebar:group-data-[state=collapsed]/sidebar:cursor-e-resize",
        "group-data-[side=right]/sidebar:-left-2 group-data-[side=right]/sidebar:cursor-e-resize group-data-[side=right]/sidebar:group-data-[state=collapsed]/sidebar:cursor-w-resize",
        className,
      )}
      {...props}
    />
  );
}

/** The main area beside the sidebar. */
export const SidebarInset = styled(
  "main",
  "relative flex min-h-svh min-w-0 flex-1 flex-col bg-background",
  "md:peer-data-[variant=inset]:m-2 md:peer-data-[variant=inset]:min-h-[calc(100svh-16px)] md:peer-data-[variant=inset]:rounded-xl md:peer-data-[variant=inset]:shadow-sm",
  "md:peer-data-[variant=inset]:peer-data-[state=expanded]:peer-data-[side=left]:ml-0 md:peer-data-[variant=inset]:peer-data-[state=expanded]:peer-data-[side=right]:mr-0",
);
