import type { CDPSession, Page } from "playwright-core";
import type { Size } from "#shell/contract";

/** The size that a page asks for when it opens a window is not always heeded. */
export async function setSize(page: Page, size: Size & { left?: number; top?: number }) {
  try {
    const session = await page.context().newCDPSession(page);
    const { windowId } = await session.send("Browser.getWindowForTarget");
    await session.send("Browser.setWindowBounds", { windowId, bounds: size });
    await session.detach();
  } catch (error) {
    // A window may close at any time, and then has no size to set.
    if (!page.isClosed()) throw error;
  }
}

/** Not every system keeps a window within a screen that is too small for it. */
export async function fitOnScreen(page: Page) {
  const { window, room } = await page.evaluate(() => ({
    window: { width: outerWidth, height: outerHeight },
    room: { width: screen.availWidth, height: screen.availHeight },
  }));
  if (window.width <= room.width && window.height <= room.height) return;
  const width = Math.min(window.width, room.width);
  const height = Math.min(window.height, room.height);
  await setSize(page, { left: 0, top: 0, width, height });
}

export async function keepMinimumSize(browser: CDPSession, targetId: string, minimum: Size) {
  const { windowId, bounds } = await browser.send("Browser.getWindowForTarget", { targetId });
  const { windowState, width = 0, height = 0 } = bounds;
  if (windowState !== "normal" || (width >= minimum.width && height >= minimum.height)) return;
  const size = {
    width: Math.max(width, minimum.width),
    height: Math.max(height, minimum.height),
  };
  await browser.send("Browser.setWindowBounds", { windowId, bounds: size });
}
