import { useEffect, useState } from "react";
import { useLocation } from "react-router";
import {
  Sidebar,
  SidebarContent,
  SidebarFooter,
  SidebarMenu,
  SidebarSeparator,
  useSidebar,
} from "#ui";
import { AICaptionsDialog } from "#workflows";
import { UserInfo } from "../../user-info.tsx";
import { ContactUsItem } from "./contact-us-item.tsx";
import { CreateGroup } from "./create-group.tsx";
import { LanguageItem } from "./language-item.tsx";
import { HomeGroup, SpaceGroup } from "./page-groups.tsx";

export function AppSidebar() {
  const { setOpenMobile } = useSidebar();
  const { key } = useLocation();
  const [showsCaptions, setShowsCaptions] = useState(false);
  // In a narrow window it lies over the page that was chosen.
  // biome-ignore lint/correctness/useExhaustiveDependencies: closes with each navigation.
  useEffect(() => setOpenMobile(false), [key]);
  return (
    <>
      <Sidebar className="top-(--desktop-title-bar-height,0px)">
        <SidebarContent role="navigation" className="gap-0 pt-2">
          <HomeGroup />
          <SpaceGroup />
          <CreateGroup openCaptions={() => setShowsCaptions(true)} />
        </SidebarContent>
        <SidebarFooter>
          <SidebarMenu>
            <LanguageItem />
            <ContactUsItem />
          </SidebarMenu>
          <SidebarSeparator />
          <UserInfo />
        </SidebarFooter>
      </Sidebar>
      {/* Not in the sidebar, which is made anew when the window gets narrow: an upload would be lost. */}
      {showsCaptions && <AICaptionsDialog open onOpenChange={setShowsCaptions} />}
    </>
  );
}
