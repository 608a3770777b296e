import type { MouseEvent, ReactNode } from "react";
import { cn } from "#ui";

interface WizardFooterProps {
  className?: string;
  children: ReactNode;
}

/** The second half of a double click would press what the next step has put in the same place. */
function ignoreSecondClick(event: MouseEvent) {
  if (event.detail > 1) event.stopPropagation();
}

/** Holds the buttons that lead through a wizard, at the bottom of the window. */
export function WizardFooter({ className, children }: WizardFooterProps) {
  return (
    <footer
      onClickCapture={ignoreSecondClick}
      className={cn(
        "flex h-23 shrink-0 items-center justify-center gap-4 border-t bg-background",
        className,
      )}
    >
      {children}
    </footer>
  );
}
