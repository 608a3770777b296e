/** What becomes of a window that the page asks to open. */
type WindowDecision = "sign-in" | "application" | "system-browser" | "refused";

const isWithin = (host: string, domain: string) => host === domain || host.endsWith(`.${domain}`);

/** `application` is the address under which all pages of the application lie. */
export function decideWindow(address: string, application: string): WindowDecision {
  if (!URL.canParse(address)) return "refused";
  const { protocol, hostname, pathname, origin } = new URL(address);

  const isGoogleSignIn =
    hostname === "accounts.google.com" ||
    (isWithin(hostname, "google.com") && pathname.startsWith("/gsi"));
  if (protocol === "https:" && isGoogleSignIn) return "sign-in";

  const own = new URL(application);
  if (origin === own.origin && `${pathname}/`.startsWith(own.pathname)) return "application";

  return isWebAddress(address) ? "system-browser" : "refused";
}

export function isWebAddress(address: string): boolean {
  return URL.canParse(address) && /^https?:$/.test(new URL(address).protocol);
}

const googleDomains = ["google.com", "googleapis.com", "gstatic.com"];

/** Together they isolate a page, which shared memory between its threads needs. */
const isolation = {
  "Cross-Origin-Opener-Policy": "same-origin",
  "Cross-Origin-Embedder-Policy": "require-corp",
};

/** The headers with which a response reaches the web view. */
export function rewriteHeaders(
  address: string,
  headers: Record<string, string>,
): Record<string, string> {
  const { hostname } = new URL(address);
  if (googleDomains.some((domain) => isWithin(hostname, domain))) return headers;

  const replaced = Object.keys(isolation).map((name) => name.toLowerCase());
  const kept = Object.entries(headers).filter(([name]) => !replaced.includes(name.toLowerCase()));
  return { ...Object.fromEntries(kept), ...isolation };
}
