import type { ReactNode } from "react";
import { useNavigate } from "react-router";
import { loadOnUse } from "#app";
import { useTranslation } from "#i18n";
import { Dialog, DialogContent, DialogHeader, DialogTitle, DialogTrigger, Skeleton } from "#ui";

const CaptionSteps = loadOnUse(async () => (await import("./caption-steps.tsx")).CaptionSteps, {
  Coming: ComingSteps,
  Failed: FailedSteps,
});

interface AICaptionsDialogProps {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /** A control that opens it. */
  trigger?: ReactNode;
}

/**
 * Makes a project with captions of a film. Every opening starts afresh. It opens before its script is there, so
 * that nothing else is opened meanwhile.
 */
export function AICaptionsDialog({ trigger, open, onOpenChange }: AICaptionsDialogProps) {
  const navigate = useNavigate();
  return (
    <Dialog open={open} onOpenChange={onOpenChange}>
      {trigger && <DialogTrigger asChild>{trigger}</DialogTrigger>}
      <DialogContent
        aria-describedby={undefined}
        onPointerDownOutside={(event) => event.preventDefault()}
      >
        <CaptionSteps
          onFinished={(projectId) => {
            onOpenChange(false);
            void navigate(`/editor/${projectId}`);
          }}
        />
      </DialogContent>
    </Dialog>
  );
}

/** Takes as much room as what comes, and the focus, which would else go to the control that closes. */
function ComingSteps() {
  const { t } = useTranslation();
  return (
    <>
      <DialogHeader>
        <DialogTitle>{t("AI Captions")}</DialogTitle>
      </DialogHeader>
      <Skeleton aria-busy tabIndex={0} className="h-89 outline-none" />
    </>
  );
}

function FailedSteps() {
  const { t } = useTranslation();
  return (
    <>
      <DialogHeader>
        <DialogTitle>{t("AI Captions")}</DialogTitle>
      </DialogHeader>
      <p role="alert">{t("Something went wrong on our side. Please try again later.")}</p>
    </>
  );
}
