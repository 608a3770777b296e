import { useLocation, useNavigate } from "react-router";
import { useTranslation } from "#i18n";
import { SidebarGroup, SidebarGroupLabel, SidebarMenu, SidebarMenuItem } from "#ui";
import { assetsPath, homePath } from "../../router/paths.ts";
import { SidebarEntry } from "./sidebar-entry.tsx";

export function HomeGroup() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const isActive = useLocation().pathname === homePath;
  return (
    <SidebarGroup>
      <SidebarMenu>
        <SidebarMenuItem>
          <SidebarEntry
            icon={isActive ? "lumora_common_nav_home" : "lumora_common_nav_home_o"}
            label={t("Home")}
            isActive={isActive}
            aria-current={isActive ? "page" : undefined}
            onClick={() => navigate(homePath)}
          />
        </SidebarMenuItem>
      </SidebarMenu>
    </SidebarGroup>
  );
}

export function SpaceGroup() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const isActive = useLocation().pathname === assetsPath;
  return (
    <SidebarGroup>
      <SidebarGroupLabel className="pl-3.5">{t("Space")}</SidebarGroupLabel>
      <SidebarMenu>
        <SidebarMenuItem>
          <SidebarEntry
            icon={
              isActive ? "lumora_common_nav_resourcelibrary" : "lumora_common_nav_resourcelibrary_o"
            }
            label={t("Assets")}
            isActive={isActive}
            aria-current={isActive ? "page" : undefined}
            onClick={() => navigate(assetsPath)}
          />
        </SidebarMenuItem>
      </SidebarMenu>
    </SidebarGroup>
  );
}
