import { Toaster as Host, type ToasterProps } from "sonner";
import { useTranslation } from "#i18n";

/**
 * Shows the notices of all pages. While it holds one that is marked `data-level="low"`, it stays
 * below dialogs.
 */
export function Toaster(props: ToasterProps) {
  const { t } = useTranslation();
  return (
    <Host
      theme="system"
      containerAriaLabel={t("Notifications")}
      className="has-data-[level=low]:z-10!"
      toastOptions={{
        classNames: {
          toast: "border! border-border! bg-container! text-foreground! shadow-lg!",
          description: "text-muted-foreground!",
          actionButton: "bg-primary! text-primary-foreground!",
          cancelButton: "bg-muted! text-muted-foreground!",
        },
      }}
      {...props}
    />
  );
}
