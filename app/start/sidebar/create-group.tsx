/*
 * Lists the sidebar's ways to start something new. Each click is reported first and then acts: two
 * entries navigate to a page, while the captions entry calls back to AppSidebar, which holds the
 * dialog.
 */
import { useNavigate } from "react-router";
import { useTranslation } from "#i18n";
import { SidebarGroup, SidebarGroupLabel, SidebarMenu, SidebarMenuItem } from "#ui";
import { reporter } from "../../reporter/reporter.ts";
import { marketingVideoPath, smartingSlicingPath } from "../../router/paths.ts";
import { SidebarEntry } from "./sidebar-entry.tsx";

/**
 * The dialog's state stays with the caller, so it outlives this group when the sidebar is mounted
 * anew.
 */
export function CreateGroup({ openCaptions }: { openCaptions: () => void }) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  return (
    <SidebarGroup>
      <SidebarGroupLabel className="pl-3.5">{t("Create")}</SidebarGroupLabel>
      <SidebarMenu>
        <SidebarMenuItem>
          <SidebarEntry
            icon="lumora_common_nav_slice_o"
            label={t("Smarting Slicing")}
            onClick={() => {
              reporter.onSmartClipGuideClick();
              // The navigation gives the location a new key, at which AppSidebar closes the
              // sidebar of a narrow window.
              void navigate(smartingSlicingPath);
            }}
          />
        </SidebarMenuItem>
        <SidebarMenuItem>
          <SidebarEntry
            icon="lumora_common_nav_marketing_o"
            label={t("Marketing Video")}
            onClick={() => {
              reporter.onMarvidGuideClick();
              void navigate(marketingVideoPath);
            }}
          />
        </SidebarMenuItem>
        <SidebarMenuItem>
          <SidebarEntry
            icon="lumora_common_nav_captions"
            label={t("AI Captions")}
            aria-haspopup="dialog"
            onClick={() => {
              reporter.onAICaptionGuideClick();
              // The path stays the same, so the dialog opens over the current page.
              openCaptions();
            }}
          />
        </SidebarMenuItem>
      </SidebarMenu>
    </SidebarGroup>
  );
}
