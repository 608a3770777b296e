import { HoverCard } from "radix-ui";
import type { ReactNode } from "react";

interface TeardropHoverCardProps {
  content: ReactNode;
  /** What is pointed at. */
  children: ReactNode;
}

/** A round bubble above something that is too small to be seen. */
export function TeardropHoverCard({ content, children }: TeardropHoverCardProps) {
  return (
    <HoverCard.Root openDelay={200} closeDelay={0}>
      <HoverCard.Trigger asChild>{children}</HoverCard.Trigger>
      <HoverCard.Portal>
        <HoverCard.Content
          side="top"
          sideOffset={4}
          className="pointer-events-none z-50 flex size-6 items-center justify-center rounded-full bg-neutral-4 shadow-md"
        >
          {content}
          <HoverCard.Arrow width={14} height={8} className="-mt-1 fill-neutral-4" />
        </HoverCard.Content>
      </HoverCard.Portal>
    </HoverCard.Root>
  );
}
