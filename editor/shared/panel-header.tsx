import type { ReactNode } from "react";
import { cn } from "#ui";

interface PanelHeaderProps {
  /** A text gets the panels' title style; an element stays as it is. */
  title: ReactNode;
  /** At the right end. */
  extra?: ReactNode;
  className?: string;
}

/** The first row of a side panel. */
export function PanelHeader({ title, extra, className }: PanelHeaderProps) {
  return (
    <div
      className={cn(
        "flex min-h-18.5 shrink-0 items-center justify-between gap-4 px-6 py-4",
        className,
      )}
    >
      {typeof title === "string" ? <h2 className="font-medium text-lg">{title}</h2> : title}
      {extra}
    </div>
  );
}
