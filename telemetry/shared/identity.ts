import { getCookie, getCookieDomain, setCookie } from "./cookies.ts";
import { isHostApp } from "./environment.ts";
import { attempt, pageWindow } from "./page-window.ts";

const DEVICE_COOKIE = "sondrel_did";
const SESSION_KEY = "SONDREL_SESSIONID";

export const newId = () => crypto.randomUUID();

/** "web_", digits and seven hexadecimal characters: the form in which collectors know a device. */
export function newDeviceId(): string {
  const digits = Math.floor(Math.random() * 1e9);
  const tail = Array.from({ length: 7 }, () => Math.floor(Math.random() * 16).toString(16));
  return `web_${digits}${tail.join("").toUpperCase()}`;
}

/** The id of this browser profile; empty when something fails. */
export function getDeviceId(): string {
  const known = getCookie("did") || getCookie("_did") || getCookie(DEVICE_COOKIE);
  return known || (attempt(storeNewDeviceId) ?? "");
}

function storeNewDeviceId(): string {
  const id = newDeviceId();
  const expires = new Date();
  expires.setFullYear(expires.getFullYear() + 1);
  setCookie(DEVICE_COOKIE, id, { expires, domain: getCookieDomain() });
  // The browser refuses the shared domain of an address in numbers, or below "co.uk" and the like.
  if (!pageWindow().document.cookie.includes(id)) setCookie(DEVICE_COOKIE, id, { expires });
  return id;
}

/** One for each window, which a reload keeps. */
export function resolveSessionId(explicit?: unknown): string {
  if (typeof explicit === "string" && explicit) return explicit;
  const cookie = getCookie("sid") || (isHostApp() && getCookie("session_id"));
  if (cookie) return cookie;
  const id = newId();
  if (isHostApp()) return id;
  return (
    attempt(() => {
      const store = pageWindow().sessionStorage;
      const stored = store.getItem(SESSION_KEY);
      if (!stored) store.setItem(SESSION_KEY, id);
      return stored || id;
    }) ?? id
  );
}
