import type { Logger } from "#logging";
import { MonkeyPatched } from "#player/base";

/** A function for requests, and whether it is the browser's own. */
export interface FetchSource {
  fetch: typeof fetch;
  patched: MonkeyPatched;
  /** It came from an inline frame. */
  isReset: boolean;
}

let found: FetchSource | undefined;

/** Monitoring scripts replace a page's `fetch`, and not every one does streamed bodies well. */
export function isPatchedFetch(request: typeof fetch): MonkeyPatched {
  const text = String(request).toLowerCase();
  const isNative = text.includes("[native code]") && text.includes("fetch");
  return isNative ? MonkeyPatched.UNKNOWN : MonkeyPatched.PROBABLY;
}

/** The browser's own function, also where the page has replaced it. Looked for once. */
export function nativeFetch(logger: Logger): FetchSource {
  found ??= findNativeFetch(logger);
  return found;
}

function findNativeFetch(logger: Logger): FetchSource {
  const { fetch } = globalThis;
  const patched = isPatchedFetch(fetch);
  if (patched === MonkeyPatched.UNKNOWN) return { fetch, patched, isReset: false };
  const own = fetchOfFrame();
  logger.i("fetch", "detected io monkey patched. get native io, fetch: ", own !== undefined);
  return { fetch: own ?? fetch, patched, isReset: own !== undefined };
}

/** A new frame has a `fetch` that nobody has touched. Bound to the page, it outlives the frame. */
function fetchOfFrame(): typeof fetch | undefined {
  const frame = document.createElement("iframe");
  document.body.append(frame);
  const own: typeof fetch | undefined = frame.contentWindow?.self.fetch?.bind(window);
  frame.remove();
  return own;
}
