import type { ComponentProps, ReactNode } from "react";
import { cn, Dialog, DialogContent } from "#ui";
import { ResultsHeader } from "./results-header.tsx";

interface ResultsWindowProps extends ComponentProps<typeof ResultsHeader> {
  /** The bar at the bottom. */
  buttons: ReactNode;
  buttonsClassName?: string;
  children: ReactNode;
}

/** Covers the window with the results of one job. */
export function ResultsWindow({
  buttons,
  buttonsClassName,
  children,
  ...header
}: ResultsWindowProps) {
  return (
    <Dialog open>
      <DialogContent
        hideCloseButton
        aria-describedby={undefined}
        className="top-(--desktop-title-bar-height,0px) m-0 flex h-auto max-w-none flex-col gap-0 rounded-none border-0 bg-background p-0"
        // A film that fills the window ends by Escape; the results stay.
        onEscapeKeyDown={(event) => event.preventDefault()}
      >
        <ResultsHeader {...header} />
        <div className="min-h-0 flex-1 overflow-y-auto">{children}</div>
        <footer
          className={cn(
            "flex h-23 shrink-0 items-center justify-center gap-4 border-t",
            buttonsClassName,
          )}
        >
          {buttons}
        </footer>
      </DialogContent>
    </Dialog>
  );
}
