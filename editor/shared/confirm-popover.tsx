import { Popover as Primitive } from "radix-ui";
import type { ReactNode } from "react";
import { Button, Popover, PopoverContent, PopoverTrigger } from "#ui";

interface ConfirmPopoverProps {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  question: string;
  cancelText: string;
  /** Of the second button; the caller says how it reads while the work goes on. */
  confirmText: string;
  isWorking: boolean;
  onCancel: () => void;
  onConfirm: () => void;
  /** The button that asks. */
  children: ReactNode;
}

/** A short question below the button that raised it. */
export function ConfirmPopover({
  open,
  onOpenChange,
  question,
  cancelText,
  confirmText,
  isWorking,
  onCancel,
  onConfirm,
  children,
}: ConfirmPopoverProps) {
  return (
    <Popover open={open} onOpenChange={onOpenChange}>
      <PopoverTrigger asChild>{children}</PopoverTrigger>
      <PopoverContent
        side="bottom"
        sideOffset={8}
        className="flex max-w-52 flex-col gap-3 p-3"
        // What it stands on may be pressed too.
        onClick={(press) => press.stopPropagation()}
      >
        <p>{question}</p>
        <div className="flex justify-end gap-2">
          <Button size="sm" disabled={isWorking} onClick={onCancel}>
            {cancelText}
          </Button>
          <Button size="sm" variant="primary" disabled={isWorking} onClick={onConfirm}>
            {confirmText}
          </Button>
        </div>
        <Primitive.Arrow className="fill-neutral-2" />
      </PopoverContent>
    </Popover>
  );
}
