/*
 * Draws four sidebars in a grid, each in a bordered frame of its own, so that their looks can be
 * compared side by side. Sidebars picks the looks and Example splits them: `open` goes to the
 * provider, the rest to the Sidebar itself. Each frame puts the sidebar and an inset with the
 * trigger inside one provider. The entries are fixed sample data and carry no handlers here.
 */
import { PlusIcon } from "lucide-react";
import type { ComponentProps } from "react";
import { QIconComponent } from "../../icon.tsx";
import {
  SidebarContent,
  SidebarGroup,
  SidebarGroupAction,
  SidebarGroupContent,
  SidebarGroupLabel,
  SidebarHeader,
  SidebarInput,
  SidebarSeparator,
} from "../../sidebar/blocks.tsx";
import {
  SidebarMenu,
  SidebarMenuBadge,
  SidebarMenuButton,
  SidebarMenuItem,
  SidebarMenuSkeleton,
  SidebarMenuSub,
  SidebarMenuSubButton,
  SidebarMenuSubItem,
} from "../../sidebar/menu.tsx";
import { Sidebar, SidebarInset, SidebarRail, SidebarTrigger } from "../../sidebar/sidebar.tsx";
import { SidebarProvider } from "../../sidebar/state.tsx";

/**
 * The first two differ in `open` alone: the second passes false, while the other three leave it
 * undefined. The last is the only one on the right, which changes the order of the markup in
 * Example.
 */
export function Sidebars() {
  return (
    <div className="grid gap-6 xl:grid-cols-2">
      <Example collapsible="icon" />
      <Example collapsible="icon" open={false} />
      <Example variant="inset" />
      <Example variant="floating" side="right" />
    </div>
  );
}

/** A sidebar clings to the window's edge; `contain` lets it take this frame for the window. */
function Example({ open, ...look }: ComponentProps<typeof Sidebar> & { open?: boolean }) {
  // Built once and placed further down, before or after the inset. The header with the search
  // field is hidden while the surrounding group carries data-collapsible=icon.
  const sidebar = (
    <Sidebar {...look}>
      <SidebarHeader className="group-data-[collapsible=icon]/sidebar:hidden">
        <SidebarInput placeholder="Search" />
      </SidebarHeader>
      <SidebarContent>
        <SidebarGroup>
          <SidebarMenu>
            <SidebarMenuItem>
              <SidebarMenuButton size="medium" isActive tooltip="Home">
                <QIconComponent name="lumora_common_nav_home" size={16} />
                <span>Home</span>
              </SidebarMenuButton>
            </SidebarMenuItem>
            <SidebarMenuItem>
              <SidebarMenuButton size="medium" tooltip="Assets">
                <QIconComponent name="lumora_common_nav_resourcelibrary_o" size={16} />
                <span>Assets</span>
              </SidebarMenuButton>
            </SidebarMenuItem>
          </SidebarMenu>
        </SidebarGroup>
        <SidebarSeparator />
        <SidebarGroup>
          <SidebarGroupLabel>Projects</SidebarGroupLabel>
          <SidebarGroupAction aria-label="New project">
            <PlusIcon />
          </SidebarGroupAction>
          <SidebarGroupContent>
            <SidebarMenu>
              <SidebarMenuItem>
                <SidebarMenuButton>
                  <QIconComponent name="lumora_common_nav_slice_o" size={16} />
                  <span>Drafts</span>
                </SidebarMenuButton>
                <SidebarMenuBadge>12</SidebarMenuBadge>
                <SidebarMenuSub>
                  <SidebarMenuSubItem>
                    <SidebarMenuSubButton href="#drafts" isActive>
                      <span>Summer holidays by the sea</span>
                    </SidebarMenuSubButton>
                  </SidebarMenuSubItem>
                </SidebarMenuSub>
              </SidebarMenuItem>
              <SidebarMenuItem>
                <SidebarMenuSkeleton showIcon />
              </SidebarMenuItem>
            </SidebarMenu>
          </SidebarGroupContent>
        </SidebarGroup>
      </SidebarContent>
      <SidebarRail />
    </Sidebar>
  );
  // The order in the markup follows the side: with `side` left out the sidebar comes first, with
  // right it comes after the inset. A peer class such as the inset's min-h-0 rule matches only
  // when its peer stands earlier among the siblings, so the inset example depends on the sidebar
  // coming first.
  return (
    <div className="overflow-hidden rounded-lg border [contain:layout]">
      <SidebarProvider open={open} className="h-112 min-h-0">
        {look.side !== "right" && sidebar}
        <SidebarInset className="min-h-0 md:peer-data-[variant=inset]:min-h-0">
          <SidebarTrigger className="m-2" />
        </SidebarInset>
        {look.side === "right" && sidebar}
      </SidebarProvider>
    </div>
  );
}
