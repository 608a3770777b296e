import type { ReactNode } from "react";

/** Holds the buttons that lead through a wizard, at the bottom of the window. */
export function WizardFooter({ children }: { children: ReactNode }) {
  return (
    <footer className="flex h-23 shrink-0 items-center justify-center gap-4 border-t bg-background">
      {children}
    </footer>
  );
}
