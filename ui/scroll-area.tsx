/*
 * Wraps the Radix scroll area with a thin scroll bar and, on request, masks that fade the upper
 * and lower edges. readPosition is the one place that measures the viewport: scroll events and a
 * ResizeObserver both call it, and the three states it sets decide about the masks. A mask shows
 * only while content lies beyond its edge, and neither is drawn when everything fits.
 */
import { ScrollArea as Primitive } from "radix-ui";
import { type ComponentProps, type Ref, useCallback, useEffect, useRef, useState } from "react";
import { cn } from "./cn.ts";

/** The opaque end of the masks; a page names the surface on which its list stands. */
const scrollMaskGradient = {
  default: "from-background",
  orange: "from-theme-orange",
  purple: "from-theme-purple",
  brand: "from-brand",
  gray: "from-neutral-2",
  preview: "from-neutral-1",
};

type ScrollAreaProps = Omit<ComponentProps<typeof Primitive.Root>, "ref"> & {
  align?: "top" | "center";
  showGradientMask?: boolean;
  gradient?: keyof typeof scrollMaskGradient;
  /** The element that scrolls. */
  ref?: Ref<HTMLDivElement>;
};

export function ScrollArea({
  align = "top",
  showGradientMask = false,
  gradient = "default",
  ref,
  onScroll,
  className,
  children,
  ...props
}: ScrollAreaProps) {
  const content = useRef<HTMLDivElement>(null);
  // Assumptions for the first render; the observer corrects them once the elements are in the
  // page.
  const [atTop, setAtTop] = useState(true);
  const [atBottom, setAtBottom] = useState(false);
  const [overflowing, setOverflowing] = useState(false);

  // Stable through useCallback, so that the effect doesn't rebuild its observer with each render.
  const readPosition = useCallback(({ scrollTop, scrollHeight, clientHeight }: Element) => {
    // Only an exact 0 is the top, while the bottom has a tolerance: with 300 pixels of content in
    // a viewport of 100, an offset of 199.5 leaves 0.5 and counts as the end.
    setAtTop(scrollTop === 0);
    // Scroll offsets may be fractions of a pixel.
    setAtBottom(Math.abs(scrollHeight - clientHeight - scrollTop) < 1);
    setOverflowing(scrollHeight > clientHeight);
  }, []);

  useEffect(() => {
    // The viewport is the content's direct parent, and finding it this way leaves the viewport's
    // ref to the caller. An element put between the two would be measured instead.
    const viewport = content.current?.parentElement;
    if (!viewport || !content.current) return;
    // The content's size too: a list that fills later leaves the viewport's size as it was.
    const observer = new ResizeObserver(() => readPosition(viewport));
    // Observing also reports once at the start, which gives the first reading.
    observer.observe(viewport);
    observer.observe(content.current);
    return () => observer.disconnect();
  }, [readPosition]);

  const mask = cn(
    "pointer-events-none absolute inset-x-0 h-6 to-transparent transition-opacity duration-300",
    scrollMaskGradient[gradient],
  );
  return (
    <Primitive.Root className={cn("relative overflow-hidden", className)} {...props}>
      <Primitive.Viewport
        ref={ref}
        disableImplicitContentElement
        className="size-full rounded-[inherit]"
        onScroll={(event) => {
          readPosition(event.currentTarget);
          onScroll?.(event);
        }}
      >
        <Primitive.Content
          ref={content}
          // As wide as the viewport, so that long texts in it are cut or wrapped.
          style={{ display: align === "center" ? "flex" : "block" }}
          className={cn(align === "center" && "min-h-full items-center justify-center")}
        >
          {children}
        </Primitive.Content>
      </Primitive.Viewport>
      <ScrollBar />
      <Primitive.Corner />
      {showGradientMask && overflowing && (
        <>
          <div className={cn(mask, "top-0 bg-linear-to-b", atTop && "opacity-0")} />
          <div className={cn(mask, "bottom-0 bg-linear-to-t", atBottom && "opacity-0")} />
        </>
      )}
    </Primitive.Root>
  );
}

/**
 * ScrollArea places the vertical bar only; a horizontal one has to be asked for with
 * `orientation`.
 */
export function ScrollBar({
  orientation = "vertical",
  className,
  ...props
}: ComponentProps<typeof Primitive.Scrollbar>) {
  return (
    <Primitive.Scrollbar
      orientation={orientation}
      className={cn(
        "flex touch-none select-none p-px",
        orientation === "vertical" ? "h-full w-[7px]" : "h-[7px] w-full flex-col",
        className,
      )}
      {...props}
    >
      <Primitive.Thumb className="relative flex-1 rounded-full bg-border" />
    </Primitive.Scrollbar>
  );
}
