import type { ReactNode } from "react";
import { cn } from "#ui";

interface FoldOutProps {
  open: boolean;
  children: ReactNode;
}

/** A tool under the panel's header. Presses in it leave the selected words as they are. */
export function FoldOut({ open, children }: FoldOutProps) {
  return (
    <div
      data-immune_to_use_word_selection
      className={cn(
        "grid shrink-0 duration-200 ease-in-out",
        // Visible at once when it opens: a hidden field can't take the focus.
        open
          ? "grid-rows-[1fr] transition-[grid-template-rows]"
          : "invisible grid-rows-[0fr] transition-[grid-template-rows,visibility]",
      )}
    >
      <div className="overflow-hidden">
        <div className="relative flex flex-col gap-3 border-b px-6 py-4">{children}</div>
      </div>
    </div>
  );
}
