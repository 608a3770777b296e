import type { ReactNode } from "react";
import { useTranslation } from "#i18n";
import { Dialog, DialogContent, DialogDescription, DialogTitle, DialogTrigger } from "#ui";

interface AICaptionsDialogProps {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /** A control that opens it. */
  trigger?: ReactNode;
}

/** Mount it only while it is open: every opening starts afresh. */
export function AICaptionsDialog({ trigger, ...rest }: AICaptionsDialogProps) {
  const { t } = useTranslation();
  return (
    <Dialog {...rest}>
      {trigger && <DialogTrigger asChild>{trigger}</DialogTrigger>}
      <DialogContent className="min-h-40">
        <DialogTitle>{t("AI Captions")}</DialogTitle>
        <DialogDescription>{t("This feature is not available yet")}</DialogDescription>
      </DialogContent>
    </Dialog>
  );
}
