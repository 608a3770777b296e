import { motion, useReducedMotion } from "motion/react";
import { Tabs as Primitive } from "radix-ui";
import { type ComponentProps, useLayoutEffect, useRef, useState } from "react";
import { cn } from "./cn.ts";
import { styled } from "./styled.tsx";

export const Tabs = Primitive.Root;

type TabsListProps = Omit<ComponentProps<typeof Primitive.List>, "style"> & {
  /** The look of the marker that slides to the active tab. */
  style?: "default" | "gradient-bottom";
};

/**
 * Where the marker belongs, counted from the left edge of the row of tabs. In pixels of the layout: on
 * screen, a popover that is just opening is smaller than it will be.
 */
function measureActive(row: HTMLElement, style: TabsListProps["style"]) {
  const active = row.querySelector<HTMLElement>('[role="tab"][data-state="active"]');
  if (!active) return undefined;
  const { offsetLeft: x, offsetWidth: width } = active;
  if (style !== "gradient-bottom") return { x, width };
  const { paddingLeft, paddingRight } = getComputedStyle(active);
  const start = Number.parseFloat(paddingLeft);
  return { x: x + start, width: width - start - Number.parseFloat(paddingRight) };
}

export function TabsList({ style = "default", className, children, ...props }: TabsListProps) {
  const row = useRef<HTMLDivElement>(null);
  const [marker, setMarker] = useState({ x: 0, width: 0 });
  const reducedMotion = useReducedMotion();

  useLayoutEffect(() => {
    const tabs = row.current;
    if (!tabs) return;
    const measure = () => setMarker((last) => measureActive(tabs, style) ?? last);
    measure();
    // Whoever chooses a tab (mouse, keyboard, owner) and whatever changes a label shows up here.
    const changes = new MutationObserver(measure);
    changes.observe(tabs, {
      subtree: true,
      childList: true,
      characterData: true,
      attributeFilter: ["data-state"],
    });
    const sizes = new ResizeObserver(measure);
    sizes.observe(tabs);
    return () => {
      changes.disconnect();
      sizes.disconnect();
    };
  }, [style]);

  return (
    <Primitive.List
      className={cn(
        "relative inline-flex h-9 items-center justify-center rounded-md bg-neutral-2 p-1 text-muted-foreground",
        className,
      )}
      {...props}
    >
      <motion.div
        aria-hidden
        className={cn(
          "absolute left-1",
          style === "default"
            ? "inset-y-0 my-auto h-7 rounded-md bg-neutral-4"
            : "-bottom-1 h-[3px] rounded-full bg-linear-to-r from-[#7979FF] to-[#F6536E]",
        )}
        initial={false}
        animate={marker}
        transition={
          reducedMotion ? { duration: 0 } : { type: "spring", stiffness: 300, damping: 30 }
        }
      />
      <div ref={row} className="relative flex items-center gap-1">
        {children}
      </div>
    </Primitive.List>
  );
}

export const TabsTrigger = styled(
  Primitive.Trigger,
  "inline-flex cursor-pointer items-center justify-center whitespace-nowrap rounded-md px-3 py-1 font-medium text-sm transition-colors hover:text-foreground disabled:pointer-events-none disabled:opacity-50 data-[state=active]:text-foreground",
);
export const TabsContent = styled(Primitive.Content, "mt-2");
