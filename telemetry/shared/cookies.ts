import { attempt, pageWindow } from "./page-window.ts";

interface CookieOptions {
  /** A date, or seconds from now. */
  expires?: Date | number;
  path?: string;
  domain?: string;
  secure?: boolean;
  /** Leaves the value unencoded. */
  raw?: boolean;
}

let cache = new Map<string, string>();
let cachedText = "";

/** @param force reads past the cache, for a cookie that others change */
export function getCookie(name: string, options?: CookieOptions, force = false) {
  if (!force && cache.has(name)) return cache.get(name);
  return attempt(() => {
    const text = pageWindow().document.cookie;
    if (text !== cachedText) {
      cache = parseCookies(text, !options?.raw);
      cachedText = text;
    }
    return cache.get(name);
  });
}

export function setCookie(name: string, value: string, options: CookieOptions = {}): void {
  const { expires, path = "/", domain, secure, raw } = options;
  attempt(() => {
    let text = `${encodeURIComponent(name)}=${raw ? value : encodeURIComponent(value)}`;
    if (expires instanceof Date) text += `; expires=${expires.toUTCString()}`;
    else if (typeof expires === "number") text += `; max-age=${expires}`;
    text += `; path=${path}`;
    if (domain) text += `; domain=${domain}`;
    if (secure) text += "; secure";
    pageWindow().document.cookie = text;
    cache.set(name, value);
  });
}

/** Cookies by name, without those that can't be decoded. */
export function parseCookieString(text: string, decode = true): Record<string, string> {
  return Object.fromEntries(parseCookies(text, decode));
}

function parseCookies(text: string, decode: boolean): Map<string, string> {
  const cookies = new Map<string, string>();
  if (text === "") return cookies;
  for (const piece of text.split(/;\s/)) {
    const end = piece.includes("=") ? piece.indexOf("=") : piece.length;
    const value = piece.slice(end + 1);
    attempt(() =>
      cookies.set(
        decodeURIComponent(piece.slice(0, end)),
        decode ? decodeURIComponent(value) : value,
      ),
    );
  }
  return cookies;
}

/** The domain that all sub-domains of a site share; empty for a host that has none. */
export function getCookieDomain(hostName = pageWindow().location.hostname): string {
  const labels = hostName.split(".");
  return labels.length > 2 ? `.${labels.slice(-2).join(".")}` : "";
}

/** A switch that is "1" or "0", read anew each time. */
export function readCookieFlag(name: string): boolean | undefined {
  const text = attempt(() => pageWindow().document.cookie) ?? "";
  const [, flag] = new RegExp(`(?:^|; ?)${name}=([01])(?:;|$)`).exec(text) ?? [];
  return flag === undefined ? undefined : flag === "1";
}
