import { useEffect } from "react";
import { Outlet, useLocation } from "react-router";
import { cn, SidebarProvider, SidebarTrigger } from "#ui";
import { GlobalAudioPreview } from "../audio-preview/global-audio-preview.tsx";
import { WINDOW_HEIGHT } from "../desktop.ts";
import { reporter } from "../reporter/reporter.ts";
import { AppSidebar } from "./sidebar/app-sidebar.tsx";

/** Parts of paths whose pages need the whole window. */
const SIDEBAR_BLACKLIST = ["/editor/", "/process/", "/tools/", "/events/"];

/** The frame of every signed-in page. */
export function CommonLayout() {
  const { pathname } = useLocation();
  const startsClosed = SIDEBAR_BLACKLIST.some((part) => pathname.includes(part));
  useEffect(() => reporter.onEnterLumoraApp(), []);
  return (
    <SidebarProvider open={!startsClosed} className={cn("min-h-0 max-md:flex-col", WINDOW_HEIGHT)}>
      <AppSidebar />
      {/* A narrow window has no room for the sidebar, which then opens over the page. */}
      <SidebarTrigger className="m-2 size-9 shrink-0 md:hidden" />
      <main className="h-full min-h-0 w-full min-w-0 overflow-y-auto">
        <Outlet />
      </main>
      <GlobalAudioPreview />
    </SidebarProvider>
  );
}
