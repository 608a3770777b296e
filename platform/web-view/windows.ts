import { setTimeout as pause } from "node:timers/promises";
import type { BrowserContext, Page } from "playwright-core";
import type { HostSettings, WebViewHost } from "#shell/contract";
import { fitOnScreen, setSize } from "./window-size.ts";

/** Milliseconds in which a page can store what its user has made, when the application is ended. */
const LONGEST_STAY = 5000;
/** Milliseconds in which the last requests of closed windows arrive, also from a busy machine. */
const FAREWELL = 1000;

const report = (error: unknown) => console.error("The window host failed:", error);

/** The driver counts them as a window. They close with the one that they are about. */
const isDeveloperTools = (page: Page) => page.url().startsWith("devtools:");

/** Follows the windows that the page, the user and the system open and close. */
export function watchWindows(context: BrowserContext, settings: HostSettings): WebViewHost {
  const { window } = settings;
  /** Chromium opens the application's window itself: when it starts, and when it is activated. */
  let emptyWindow = context.pages().find((page) => !isDeveloperTools(page));
  let farewell = Promise.resolve();

  function watch(page: Page) {
    page.on("close", () => {
      if (context.pages().length > 0) return;
      farewell = pause(FAREWELL);
      farewell.then(() => settings.onAllWindowsClosed()).catch(report);
    });
  }

  async function onOpened(page: Page) {
    watch(page);
    if (isDeveloperTools(page)) return;
    const size = window.sizeOfOpened(page.url());
    if (size) return setSize(page, size);
    if (context.pages().length > 1) return page.close();
    emptyWindow = page;
    await settings.onActivate();
  }

  for (const page of context.pages()) watch(page);
  context.on("page", (page) => void onOpened(page).catch(report));

  return {
    async createWindow() {
      if (!emptyWindow) throw new Error("There is no window to open the application in.");
      const page = emptyWindow;
      emptyWindow = undefined;
      await fitOnScreen(page);
      await page.goto(window.address, { waitUntil: "commit" });
    },
    async closeWindows() {
      // A page that would rather stay is storing its user's work, and is asked again.
      context.on("dialog", (dialog) => void dialog.dismiss().catch(() => {}));
      const end = Date.now() + LONGEST_STAY;
      while (context.pages().length > 0 && Date.now() < end) {
        for (const page of context.pages()) page.close({ runBeforeUnload: true }).catch(() => {});
        await pause(200);
      }
      await farewell;
      await context.close();
    },
    quit: () => context.close(),
    ended: new Promise((resolve) => context.once("close", () => resolve())),
  };
}
