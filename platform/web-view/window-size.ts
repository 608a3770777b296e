import type { CDPSession, Page } from "playwright-core";
import type { Size } from "#shell/contract";

/** Where nobody sees a window. Systems that show it all the same show it in the application's colour. */
export const outOfSight = { left: -16_000, top: -16_000 };

/** The size that a page asks for when it opens a window is not always heeded. */
export function setSize(page: Page, size: Size) {
  return withWindow(page, async (session, windowId) => {
    await session.send("Browser.setWindowBounds", { windowId, bounds: size });
  });
}

/** Puts a window that began out of sight into the middle of the screen, which may be too small for it. */
export async function show(page: Page, size: Size) {
  const room = await page.evaluate(() => {
    const { availWidth: width, availHeight: height } = screen;
    return { width, height };
  });
  const width = Math.min(size.width, room.width);
  const height = Math.min(size.height, room.height);
  const left = Math.round((room.width - width) / 2);
  const top = Math.round((room.height - height) / 2);
  await withWindow(page, async (session, windowId) => {
    await session.send("Browser.setWindowBounds", {
      windowId,
      bounds: { left, top, width, height },
    });
  });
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

async function withWindow(
  page: Page,
  use: (session: CDPSession, windowId: number) => Promise<void>,
) {
  try {
    const session = await page.context().newCDPSession(page);
    const { windowId } = await session.send("Browser.getWindowForTarget");
    await use(session, windowId);
    await session.detach();
  } catch (error) {
    // A window may close at any time, and then has no size to set.
    if (!page.isClosed()) throw error;
  }
}
