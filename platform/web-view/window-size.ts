import type { CDPSession, Page } from "playwright-core";
import type { Size } from "#shell/contract";

/** The size that a page asks for when it opens a window is not always heeded. */
export function setSize(page: Page, size: Size) {
  return withWindow(page, async (session, windowId) => {
    await session.send("Browser.setWindowBounds", { windowId, bounds: size });
  });
}

export function keepMinimumSize(page: Page, minimum: Size) {
  return withWindow(page, async (session, windowId) => {
    const { bounds } = await session.send("Browser.getWindowBounds", { windowId });
    const { windowState, width = 0, height = 0 } = bounds;
    if (windowState !== "normal" || (width >= minimum.width && height >= minimum.height)) return;
    const size = {
      width: Math.max(width, minimum.width),
      height: Math.max(height, minimum.height),
    };
    await session.send("Browser.setWindowBounds", { windowId, bounds: size });
  });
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
