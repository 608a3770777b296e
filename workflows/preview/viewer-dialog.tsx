import { type ReactNode, useEffect, useRef } from "react";
import { cn, Dialog, DialogContent, DialogTitle } from "#ui";
import { focusPanel } from "./focus-panel.ts";
import { keepKey, keepKeysFromPage } from "./keep-keys.ts";
import { viewerPanel } from "./viewer-look.ts";

interface ViewerDialogProps {
  title: string;
  onClose: () => void;
  className?: string;
  children: ReactNode;
}

/** Shows one thing over the whole window. Keys and clicks inside never reach the page. */
export function ViewerDialog({ title, onClose, className, children }: ViewerDialogProps) {
  const panel = useRef<HTMLDivElement>(null);
  useEffect(() => keepKeysFromPage(panel), []);
  return (
    <Dialog open onOpenChange={(isOpen) => !isOpen && onClose()}>
      <DialogContent
        ref={panel}
        aria-describedby={undefined}
        className={cn("flex max-w-none flex-col", viewerPanel, className)}
        onOpenAutoFocus={focusPanel}
        onKeyDown={keepKey}
        onClick={(event) => event.stopPropagation()}
      >
        <DialogTitle className="truncate pr-10">{title}</DialogTitle>
        {children}
      </DialogContent>
    </Dialog>
  );
}
