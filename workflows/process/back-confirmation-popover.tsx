import type { ReactElement } from "react";
import { useTranslation } from "#i18n";
import { Button, Popover, PopoverArrow, PopoverContent, PopoverTrigger } from "#ui";

interface BackConfirmationPopoverProps {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  onConfirm: () => void;
  /** The control that it asks for. */
  trigger: ReactElement;
}

/** Asks before the user leaves what isn't finished. */
export function BackConfirmationPopover({
  open,
  onOpenChange,
  onConfirm,
  trigger,
}: BackConfirmationPopoverProps) {
  const { t } = useTranslation();
  return (
    <Popover open={open} onOpenChange={onOpenChange}>
      <PopoverTrigger asChild>{trigger}</PopoverTrigger>
      <PopoverContent side="bottom" sideOffset={8} className="flex max-w-52 flex-col gap-3 p-3">
        <PopoverArrow />
        <p>{t("Your unsaved changes will be lost. Are you sure you want to exit?")}</p>
        <div className="flex justify-end gap-1">
          <Button variant="ghost" size="text" onClick={() => onOpenChange(false)}>
            {t("Cancel")}
          </Button>
          <Button
            variant="ghost"
            size="text"
            className="text-negative"
            onClick={() => {
              onOpenChange(false);
              onConfirm();
            }}
          >
            {t("Exit")}
          </Button>
        </div>
      </PopoverContent>
    </Popover>
  );
}
