import type { ComponentProps, ReactNode } from "react";
import { Dialog, DialogContent } from "#ui";
import { ResultsHeader } from "./results-header.tsx";

interface ResultsWindowProps extends ComponentProps<typeof ResultsHeader> {
  children: ReactNode;
}

/** Covers the window with the results of one job, in a column. */
export function ResultsWindow({ children, ...header }: ResultsWindowProps) {
  return (
    <Dialog open>
      <DialogContent
        hideCloseButton
        aria-describedby={undefined}
        className="m-0 flex h-auto max-h-none max-w-none flex-col gap-0 rounded-none border-0 bg-background p-0"
        // A film that fills the window ends by Escape; the results stay.
        onEscapeKeyDown={(event) => event.preventDefault()}
      >
        <ResultsHeader {...header} />
        {children}
      </DialogContent>
    </Dialog>
  );
}
