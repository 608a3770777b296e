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
        onKeyDown={(event) => event.stopPropagation()}
        onClick={(event) => event.stopPropagation()}
      >
        <DialogTitle className="truncate pr-10">{title}</DialogTitle>
        {children}
      </DialogContent>
    </Dialog>
  );
}
