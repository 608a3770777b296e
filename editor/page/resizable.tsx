import { type ComponentProps, createContext, type Ref, use, useMemo, useState } from "react";
import {
  type ImperativePanelHandle,
  Panel,
  PanelGroup,
  type PanelGroupProps,
  type PanelProps,
  PanelResizeHandle,
} from "react-resizable-panels";
import { cn } from "#ui";

/** Whether a handle of the group is being dragged, and what its handles call when that changes. */
const ResizingContext = createContext({ isResizing: false, setResizing: (_: boolean) => {} });

export function ResizablePanelGroup({ className, children, ...props }: PanelGroupProps) {
  const [isResizing, setResizing] = useState(false);
  const resizing = useMemo(() => ({ isResizing, setResizing }), [isResizing]);
  return (
    <PanelGroup data-resizing={isResizing || undefined} className={className} {...props}>
      <ResizingContext value={resizing}>{children}</ResizingContext>
    </PanelGroup>
  );
}

/** Follows a drag at once, and glides to a size that the page gives it. */
export function ResizablePanel({
  ref,
  className,
  ...props
}: PanelProps & { ref?: Ref<ImperativePanelHandle> }) {
  const { isResizing } = use(ResizingContext);
  return (
    <Panel
      ref={ref}
      className={cn(!isResizing && "transition-[flex-grow] duration-200 ease-in-out", className)}
      {...props}
    />
  );
}

type ResizableHandleProps = ComponentProps<typeof PanelResizeHandle> & {
  /** Draws a grip in the middle. */
  withHandle?: boolean;
};

/** The line between two panels by which they are resized. */
export function ResizableHandle({
  withHandle = false,
  className,
  onDragging,
  ...props
}: ResizableHandleProps) {
  const { setResizing } = use(ResizingContext);
  return (
    <PanelResizeHandle
      className={cn(
        "relative flex w-1 items-center justify-center outline-none",
        "data-[panel-group-direction=vertical]:h-1.5 data-[panel-group-direction=vertical]:w-full",
        "after:absolute after:bg-transparent after:transition-colors hover:after:bg-brand focus-visible:after:bg-brand data-[resize-handle-state=drag]:after:bg-brand",
        "after:inset-y-0 after:w-0.5",
        "data-[panel-group-direction=vertical]:after:inset-x-0 data-[panel-group-direction=vertical]:after:inset-y-auto data-[panel-group-direction=vertical]:after:h-0.5 data-[panel-group-direction=vertical]:after:w-full",
        className,
      )}
      onDragging={(isDragging) => {
        setResizing(isDragging);
        onDragging?.(isDragging);
      }}
      {...props}
    >
      {withHandle && <span className="z-1 h-6 w-1 rounded-full bg-neutral-7" />}
    </PanelResizeHandle>
  );
}
