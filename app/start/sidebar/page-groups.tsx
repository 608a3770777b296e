/*
 * Renders the sidebar groups that lead to the home page and the assets. Both hand a path, two
 * icons and a translated label to PageEntry, which compares the path with the current location and
 * navigates on a click.
 */
import { useLocation, useNavigate } from "react-router";
import { useTranslation } from "#i18n";
import { type IconName, SidebarGroup, SidebarGroupLabel, SidebarMenu, SidebarMenuItem } from "#ui";
import { assetsPath, homePath } from "../../router/paths.ts";
import { SidebarEntry } from "./sidebar-entry.tsx";

export function HomeGroup() {
  const { t } = useTranslation();
  return (
    <SidebarGroup>
      <PageEntry
        path={homePath}
        icon="lumora_common_nav_home_o"
        activeIcon="lumora_common_nav_home"
        label={t("Home")}
      />
    </SidebarGroup>
  );
}

export function SpaceGroup() {
  const { t } = useTranslation();
  return (
    <SidebarGroup>
      <SidebarGroupLabel className="pl-3.5">{t("Space")}</SidebarGroupLabel>
      <PageEntry
        path={assetsPath}
        icon="lumora_common_nav_resourcelibrary_o"
        activeIcon="lumora_common_nav_resourcelibrary"
        label={t("Assets")}
      />
    </SidebarGroup>
  );
}

interface PageEntryProps {
  path: string;
  icon: IconName;
  /**
   * Takes the place of icon while the page is the current one.
   */
  activeIcon: IconName;
  label: string;
}

/** Leads to a page, and shows whether it is the current one. */
function PageEntry({ path, icon, activeIcon, label }: PageEntryProps) {
  const navigate = useNavigate();
  // The whole path has to be equal: an entry for "/" is not active at "/asset", although that
  // begins with it. The router has already taken its basename off the pathname.
  const isActive = useLocation().pathname === path;
  return (
    <SidebarMenu>
      <SidebarMenuItem>
        <SidebarEntry
          icon={isActive ? activeIcon : icon}
          label={label}
          isActive={isActive}
          aria-current={isActive ? "page" : undefined}
          onClick={() => navigate(path)}
        />
      </SidebarMenuItem>
    </SidebarMenu>
  );
}
