import {
  Sidebar,
  SidebarContent,
  SidebarFooter,
  SidebarGroup,
  SidebarHeader,
  SidebarMenu,
} from "#ui";
import { UserInfo } from "../../user-info.tsx";
import { ContactUsItem } from "./contact-us-item.tsx";
import { CreateGroup } from "./create-group.tsx";
import { LanguageItem } from "./language-item.tsx";
import { HomeGroup, SpaceGroup } from "./page-groups.tsx";

export function AppSidebar() {
  return (
    <Sidebar className="top-(--desktop-title-bar-height,0px)">
      <SidebarHeader className="pt-4">
        <UserInfo />
      </SidebarHeader>
      <SidebarContent className="gap-0">
        <HomeGroup />
        <SpaceGroup />
        <CreateGroup />
      </SidebarContent>
      <SidebarFooter className="p-0">
        <SidebarGroup>
          <SidebarMenu>
            <LanguageItem />
            <ContactUsItem />
          </SidebarMenu>
        </SidebarGroup>
      </SidebarFooter>
    </Sidebar>
  );
}
