import { Toaster as Host, type ToasterProps } from "sonner";
import { useTranslation } from "#i18n";

/** Below the desktop window's title strip, which takes every press. */
const edge = { top: "max(1.5rem, calc(var(--desktop-title-bar-height, 0px) + 0.75rem))" };

/**
 * Shows the notices of all pages. While it holds one that is marked `data-level="low"`, it stays
 * below dialogs.
 */
export function Toaster(props: ToasterProps) {
  const { t } = useTranslation();
  return (
    <Host
      theme="system"
      offset={edge}
      mobileOffset={edge}
      containerAriaLabel={t("Notifications")}
      className="has-data-[level=low]:z-10!"
      toastOptions={{
        closeButtonAriaLabel: t("Close"),
        classNames: {
          toast: "border! border-border! bg-container! text-foreground! shadow-lg!",
          description: "text-muted-foreground!",
          actionButton: "bg-primary! text-primary-foreground!",
          cancelButton: "bg-muted! text-muted-foreground!",
          closeButton: "border-border! bg-container! text-foreground! hover:bg-neutral-4!",
        },
      }}
      {...props}
    />
  );
}
