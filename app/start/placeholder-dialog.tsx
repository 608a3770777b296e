import { Dialog, DialogContent, DialogTitle } from "#ui";

interface PlaceholderDialogProps {
  title: string;
  open: boolean;
  onOpenChange(open: boolean): void;
}

/** Stands where a dialog is still to come. */
export function PlaceholderDialog({ title, ...rest }: PlaceholderDialogProps) {
  return (
    <Dialog {...rest}>
      <DialogContent aria-describedby={undefined} className="min-h-40">
        <DialogTitle>{title}</DialogTitle>
      </DialogContent>
    </Dialog>
  );
}
