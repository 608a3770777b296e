import type { ReactNode } from "react";
import { cn } from "#ui";

interface WizardFooterProps {
  className?: string;
  children: ReactNode;
}

/** Holds the buttons that lead through a wizard, at the bottom of the window. */
export function WizardFooter({ className, children }: WizardFooterProps) {
  return (
    <footer
      className={cn(
        "flex h-23 shrink-0 items-center justify-center gap-4 border-t bg-background",
        className,
      )}
    >
      {children}
    </footer>
  );
}
