import { Popover as Primitive } from "radix-ui";
import type { ComponentProps } from "react";
import { cn } from "./cn.ts";
import { besideTrigger, popupMotion } from "./popup.ts";
import { refuseWhileClosing } from "./refuse-while-closing.ts";
import { styled } from "./styled.tsx";

export const Popover = Primitive.Root;
export const PopoverTrigger = Primitive.Trigger;
/** What the panel stands beside when that isn't its trigger. */
export const PopoverAnchor = Primitive.Anchor;

/** Stands in the panel and points at what the panel belongs to. */
export const PopoverArrow = styled(Primitive.Arrow, "fill-neutral-2");

export function PopoverContent({
  align = "center",
  className,
  ...props
}: ComponentProps<typeof Primitive.Content>) {
  return (
    <Primitive.Portal>
      <Primitive.Content
        align={align}
        {...besideTrigger}
        onClickCapture={refuseWhileClosing}
        className={cn(
          popupMotion,
          "z-50 rounded-lg bg-neutral-2 p-4 text-foreground text-sm shadow-lg outline-none",
          className,
        )}
        {...props}
      />
    </Primitive.Portal>
  );
}
