/*
 * Adds a sidebar row that opens a menu with a picture and the support address. Choosing the
 * address copies it, and a toast confirms that once the clipboard has accepted it. A failure goes
 * to the console only.
 */
import { useState } from "react";
import { toast } from "sonner";
import { useTranslation } from "#i18n";
import {
  cn,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
  QIconComponent,
  SidebarMenuItem,
} from "#ui";
import { CONTENT_URL, SUPPORT_EMAIL } from "../../settings.ts";
import { SidebarEntry } from "./sidebar-entry.tsx";

export function ContactUsItem() {
  const { t } = useTranslation();
  // Held here, not in the menu, so that the row can look active while the menu is open.
  const [isOpen, setOpen] = useState(false);
  return (
    <SidebarMenuItem>
      <DropdownMenu open={isOpen} onOpenChange={setOpen}>
        <DropdownMenuTrigger asChild>
          <SidebarEntry
            icon="lumora_common_system_connect"
            label={t("Contact us")}
            isActive={isOpen}
          />
        </DropdownMenuTrigger>
        <DropdownMenuContent side="right" align="end" className="p-3">
          <ChineseContent />
        </DropdownMenuContent>
      </DropdownMenu>
    </SidebarMenuItem>
  );
}

/** Shown in every language. */
function ChineseContent() {
  const { t } = useTranslation();
  const copyAddress = async () => {
    // May reject, for instance when the browser denies access. The toast is then skipped, and the
    // handler in onSelect catches the error.
    await navigator.clipboard.writeText(SUPPORT_EMAIL);
    toast(t("Email copied to clipboard."), { position: "bottom-left", duration: 1500 });
  };
  // The picture's height of 108 and the class h-27 agree: 27 steps of 4px make 108px at the usual
  // root font size.
  return (
    <>
      <img
        src={`${CONTENT_URL}contact_us_code.svg`}
        alt=""
        height={108}
        className="mx-auto mt-1 mb-3 h-27"
      />
      <DropdownMenuItem
        onSelect={() => void copyAddress().catch((error) => console.warn("Nothing copied", error))}
      >
        <QIconComponent name="lumora_common_system_portal_email" size={16} />
        {SUPPORT_EMAIL}
        <QIconComponent name="lumora_common_system_copy" size={16} className="ml-auto" />
      </DropdownMenuItem>
      <Bottom layout="center" />
    </>
  );
}

/**
 * With "left" no class is added, as a flex row starts at the left anyway.
 */
function Bottom({ layout = "left" }: { layout?: "left" | "center" }) {
  const { t } = useTranslation();
  return (
    <div className="mt-2 border-t pt-3">
      <p
        className={cn(
          "flex items-center gap-1.5 text-foreground-tertiary text-xs",
          layout === "center" && "justify-center",
        )}
      >
        {t("We're excited to hear from you !")}
        <img src={`${CONTENT_URL}gradient_heart.svg`} alt="❤️" className="size-4" />
      </p>
    </div>
  );
}
