import { WEBSITE_URL } from "./settings.ts";

/** A window host without the bridge names itself so in its user-agent text. */
const SHELL_MARKER = "LumoraDesktop";

export function isDesktopShell(): boolean {
  return window.desktopAPI?.isDesktopShell === true || navigator.userAgent.includes(SHELL_MARKER);
}

/** Address of a page of the public website. In the desktop window the page's own origin isn't it. */
export function websiteAddress(path = ""): string {
  return new URL(path, isDesktopShell() ? WEBSITE_URL : `${location.origin}/`).href;
}

/** Class name for what fills the window below the title strip. */
export const WINDOW_HEIGHT = "h-[calc(100svh-var(--desktop-title-bar-height,0px))]";
