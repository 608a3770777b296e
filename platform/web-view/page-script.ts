import type { BrowserContext, CDPSession } from "playwright-core";
import type { WindowSettings } from "#shell/contract";
import { keepMinimumSize } from "./window-size.ts";

/** An origin that no network knows, for the application's site and a development server alike. */
const CHANNELS = "https://window.invalid/";
/** A channel of the host's own, beside those of the window's settings. */
const RESIZED = "resized";

/**
 * Gives the pages of the application, and only them, their script and its way to ask: a request that
 * the host answers before it leaves the web view. The driver's own bindings would be open to the
 * scripts of every page, and end this process when one calls them wrongly.
 */
export async function addPageScript(
  context: BrowserContext,
  browser: CDPSession,
  window: WindowSettings,
) {
  const { origin } = new URL(window.address);
  await answerPages(browser, origin, window);

  await context.addInitScript({
    content: `(() => {
      // A new window runs this while it is still empty, and then has its opener's origin already.
      if (window !== window.top || self.origin !== ${JSON.stringify(origin)}) return;
      // It shows until its page has come, which is dark.
      if (location.href === "about:blank") document.documentElement.style.colorScheme = "dark";

      const { fetch } = window;
      const request = async (channel, argument = null) => {
        const address = ${JSON.stringify(CHANNELS)} + channel;
        const response = await fetch(address, { method: "POST", body: JSON.stringify(argument) });
        const answer = await response.json();
        if (!response.ok) throw new Error(answer);
        return answer;
      };
      let settled;
      addEventListener("resize", () => {
        clearTimeout(settled);
        settled = setTimeout(request, 200, ${JSON.stringify(RESIZED)});
      });
      (${window.pageScript})(request, { hasTitleBar: true });
    })()`,
  });
}

async function answerPages(browser: CDPSession, origin: string, window: WindowSettings) {
  browser.on("Fetch.requestPaused", ({ requestId, request, frameId }) => {
    const channel = request.url.slice(CHANNELS.length);
    const answer = async () => {
      // The web view tells it of every page that sends such a request, truly.
      if (request.headers.Origin !== origin)
        throw new Error("Only the application's pages may ask.");
      // The window of a page is known by its main frame.
      if (channel === RESIZED) return keepMinimumSize(browser, frameId, window.minimumSize);
      return window.answer(channel, JSON.parse(request.postData ?? "null"));
    };
    answer()
      .then(
        (value) => ({ responseCode: 200, value }),
        (error) => {
          console.error(`No answer to ${request.url}:`, error);
          return { responseCode: 400, value: String(error) };
        },
      )
      .then(({ responseCode, value = null }) =>
        browser.send("Fetch.fulfillRequest", {
          requestId,
          responseCode,
          responseHeaders: [{ name: "Access-Control-Allow-Origin", value: origin }],
          body: Buffer.from(JSON.stringify(value)).toString("base64"),
        }),
      )
      // The page has gone on or its window was closed, and nobody waits for the answer any more.
      .catch(() => {});
  });
  await browser.send("Fetch.enable", { patterns: [{ urlPattern: `${CHANNELS}*` }] });
}
