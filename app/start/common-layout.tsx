import { useEffect } from "react";
import { Outlet, useLocation } from "react-router";
import { cn, SidebarProvider } from "#ui";
import { GlobalAudioPreview } from "../audio-preview/global-audio-preview.tsx";
import { WINDOW_HEIGHT } from "../desktop.ts";
import { reporter } from "../reporter.ts";
import { AppSidebar } from "./sidebar/app-sidebar.tsx";

/** Parts of paths whose pages need the whole window. */
const SIDEBAR_BLACKLIST = ["/editor/"];

/** The frame of every signed-in page. */
export function CommonLayout() {
  const { pathname } = useLocation();
  const startsClosed = SIDEBAR_BLACKLIST.some((part) => pathname.includes(part));
  useEffect(() => reporter.onEnterLumoraApp(), []);
  return (
    <SidebarProvider open={!startsClosed} className={cn("min-h-0", WINDOW_HEIGHT)}>
      <AppSidebar />
      <main className="h-full w-full min-w-0 overflow-y-auto">
        <Outlet />
      </main>
      <GlobalAudioPreview />
    </SidebarProvider>
  );
}
