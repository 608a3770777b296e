/*
 * Shows a titled dialog with a fixed notice; the caller holds its open state.
 */
import { useTranslation } from "#i18n";
import { Dialog, DialogContent, DialogDescription, DialogTitle } from "#ui";

interface PlaceholderDialogProps {
  /**
   * Shown as it is, unlike the name in PlaceholderPage, so the caller passes a text already
   * translated.
   */
  title: string;
  open: boolean;
  onOpenChange(open: boolean): void;
}

/** Stands where a dialog is still to come. */
export function PlaceholderDialog({ title, ...rest }: PlaceholderDialogProps) {
  const { t } = useTranslation();
  return (
    <Dialog {...rest}>
      <DialogContent className="min-h-40">
        <DialogTitle>{title}</DialogTitle>
        <DialogDescription>{t("This feature is not available yet")}</DialogDescription>
      </DialogContent>
    </Dialog>
  );
}
