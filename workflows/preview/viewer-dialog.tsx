import type { ReactNode } from "react";
import { cn, Dialog, DialogContent, DialogTitle } from "#ui";
import { viewerPanel } from "./viewer-look.ts";

interface ViewerDialogProps {
  title: string;
  onClose: () => void;
  className?: string;
  children: ReactNode;
}

/** Shows one thing over the whole window. Keys and clicks inside never reach the page. */
export function ViewerDialog({ title, onClose, className, children }: ViewerDialogProps) {
  return (
    <Dialog open onOpenChange={(isOpen) => !isOpen && onClose()}>
      <DialogContent
        aria-describedby={undefined}
        className={cn("flex max-w-none flex-col", viewerPanel, className)}
        onOpenAutoFocus={focusPanel}
        onKeyDown={(event) => event.stopPropagation()}
        onClick={(event) => event.stopPropagation()}
      >
        <DialogTitle className="truncate pr-10">{title}</DialogTitle>
        {children}
      </DialogContent>
    </Dialog>
  );
}

/** A control that got the focus would open its tooltip over what is to be seen. */
function focusPanel(event: Event) {
  event.preventDefault();
  if (event.currentTarget instanceof HTMLElement) event.currentTarget.focus();
}
