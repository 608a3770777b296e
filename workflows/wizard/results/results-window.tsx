import { type ReactNode, useState } from "react";
import type { SourceText } from "#i18n";
import { Dialog, DialogContent } from "#ui";
import type { ResultLayout } from "./result-layout.ts";
import { ResultsHeader } from "./results-header.tsx";

export interface ResultsWindowProps {
  title: SourceText;
  /** Names the way back. */
  backTitle: SourceText;
  onBack: () => void;
  /** Whether the user may choose the layout. */
  isShowLayout: boolean;
  children: (layout: ResultLayout) => ReactNode;
}

/** Covers the window with the results of one job, in a column. */
export function ResultsWindow({ children, ...header }: ResultsWindowProps) {
  const [layout, setLayout] = useState<ResultLayout>("list");
  return (
    <Dialog open>
      <DialogContent
        hideCloseButton
        aria-describedby={undefined}
        className="m-0 flex h-auto max-h-none max-w-none flex-col gap-0 rounded-none border-0 bg-background p-0"
        // A film that fills the window ends by Escape; the results stay.
        onEscapeKeyDown={(event) => event.preventDefault()}
      >
        <ResultsHeader {...header} layout={layout} onLayoutChange={setLayout} />
        {children(layout)}
      </DialogContent>
    </Dialog>
  );
}
