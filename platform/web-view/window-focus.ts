import type { BrowserContext, Page } from "playwright-core";

/**
 * Tells pages when their window gets or loses the focus. The driver, made for tests, has each page
 * believe that it always has it, and says so again to every page that a window goes on to.
 */
export function followFocus(context: BrowserContext) {
  async function follow(page: Page) {
    const session = await context.newCDPSession(page);
    const stopPretending = () =>
      session.send("Emulation.setFocusEmulationEnabled", { enabled: false });
    page.on("framenavigated", (frame) => {
      if (frame === page.mainFrame()) stopPretending().catch(ignoreClosed);
    });
    await stopPretending();
  }
  // A window may close at any time.
  const ignoreClosed = () => {};

  for (const page of context.pages()) follow(page).catch(ignoreClosed);
  context.on("page", (page) => void follow(page).catch(ignoreClosed));
}
