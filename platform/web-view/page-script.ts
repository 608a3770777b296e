import type { BrowserContext } from "playwright-core";
import type { WindowSettings } from "#shell/contract";
import { keepMinimumSize } from "./window-size.ts";

/** Global function of a new page. The script takes it away before the page can see it. */
const REQUEST = "__lumoraRequest";
/** A channel of the host's own, beside those of the window's settings. */
const RESIZED = "window-resized";

/** Gives the pages of the application, and only them, their script and its way to ask. */
export async function addPageScript(context: BrowserContext, window: WindowSettings) {
  const { origin } = new URL(window.address);

  await context.exposeBinding(REQUEST, ({ page, frame }, channel: string, argument: unknown) => {
    if (frame !== page.mainFrame() || new URL(frame.url()).origin !== origin)
      throw new Error("Only the application's pages may ask.");
    if (channel === RESIZED) return keepMinimumSize(page, window.minimumSize);
    return window.answer(channel, argument);
  });

  await context.addInitScript({
    content: `(() => {
      const request = globalThis.${REQUEST};
      delete globalThis.${REQUEST};
      // A new window runs this while it is still empty, and then has its opener's origin already.
      if (window !== window.top || self.origin !== ${JSON.stringify(origin)}) return;

      let settled;
      addEventListener("resize", () => {
        clearTimeout(settled);
        settled = setTimeout(request, 200, ${JSON.stringify(RESIZED)});
      });
      (${window.pageScript})(request);
    })()`,
  });
}
