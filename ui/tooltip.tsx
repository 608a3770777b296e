import { Tooltip as Primitive, Slot } from "radix-ui";
import type { ComponentProps, ReactNode } from "react";
import { cn } from "./cn.ts";
import { besideTrigger } from "./popup.ts";

export function Tooltip(props: ComponentProps<typeof Primitive.Root>) {
  return (
    <Primitive.Provider delayDuration={400}>
      <Primitive.Root {...props} />
    </Primitive.Provider>
  );
}

export function TooltipTrigger({
  asChild,
  children,
  ...props
}: ComponentProps<typeof Primitive.Trigger>) {
  return (
    <Primitive.Trigger asChild={asChild} {...props}>
      {asChild ? <WithoutState>{children}</WithoutState> : children}
    </Primitive.Trigger>
  );
}

/** The tooltip's `data-state` would hide the one by which a toggle, tab or menu trigger is styled. */
function WithoutState({
  "data-state": _,
  ...props
}: ComponentProps<typeof Slot.Root> & { "data-state"?: string }) {
  return <Slot.Root {...props} />;
}

export function TooltipContent({ className, ...props }: ComponentProps<typeof Primitive.Content>) {
  return (
    <Primitive.Portal>
      <Primitive.Content
        {...besideTrigger}
        className={cn(
          "fade-in-0 zoom-in-95 data-[state=closed]:fade-out-0 data-[side=bottom]:slide-in-from-top-1 data-[side=left]:slide-in-from-right-1 data-[side=right]:slide-in-from-left-1 data-[side=top]:slide-in-from-bottom-1 z-50 max-w-80 origin-(--radix-tooltip-content-transform-origin) text-balance rounded-md bg-primary px-2.5 py-1.5 text-primary-foreground text-xs duration-150 motion-safe:animate-in motion-safe:data-[state=closed]:animate-out",
          className,
        )}
        {...props}
      />
    </Primitive.Portal>
  );
}

type SimpleTooltipProps = Omit<ComponentProps<typeof Primitive.Content>, "content"> & {
  content: ReactNode;
};

/** A tooltip in one piece: the child is what it explains, everything else is for the bubble. */
export function SimpleTooltip({ content, children, ...props }: SimpleTooltipProps) {
  return (
    <Tooltip>
      <TooltipTrigger asChild>{children}</TooltipTrigger>
      <TooltipContent {...props}>{content}</TooltipContent>
    </Tooltip>
  );
}
