import { telemetrySettings } from "../settings.ts";
import { getCookie } from "./cookies.ts";
import { attempt, type NetworkInformation, pageWindow } from "./page-window.ts";
import { ownMember } from "./records.ts";
import { parseUserAgent } from "./user-agent.ts";

/** Codes of the connection's type. */
export const NetworkTypeCode: Readonly<Record<string, number>> = {
  unknown: 0,
  none: 1,
  wifi: 2,
  "4g": 3,
  "3g": 4,
  "2g": 5,
  "slow-2g": 5,
  "5g": 7,
};

/** Telephones don't tell their model; these have a screen of the size. */
const IosModelTable: Readonly<Record<string, string>> = {
  "640x1136": "iPhone 5 or iPhone 5s or iPod touch (6th gen) or iPhone SE",
  "750x1334": "iPhone 6 or iPhone 6s or iPhone 7 or iPhone 8",
  "828x1792": "iPhone Xr",
  "1125x2436": "iPhone X or iPhone Xs",
  "1242x2208": "iPhone 6 Plus or iPhone 6s Plus or iPhone 7 Plus or iPhone 8 Plus",
  "1242x2688": "iPhone Xs Max",
  "1536x2048":
    "iPad Air or iPad Mini 2 or iPad Mini 3 or iPad Air 2 or iPad Mini 4 or iPad Pro (1st gen 9.7-inch)",
  "1668x2224": "iPad Pro (2th gen 10.5-inch)",
  "1668x2388": "iPad Pro (3rd gen 11-inch)",
  "2048x2732":
    "iPad Pro (1st gen 12.9-inch) or iPad Pro (2th gen 12.9-inch) or iPad Pro (3rd gen 12.9-inch)",
};

/** Whether the page runs inside one of the maker's own mobile applications. */
export function isHostApp(userAgent = pageWindow().navigator.userAgent): boolean {
  const text = userAgent.toLowerCase();
  return telemetrySettings.hostAppMarkers.some((marker) => text.includes(marker.toLowerCase()));
}

let hostProduct: string | undefined;

/** The product code of the application that the page runs in; empty outside of one. */
export function getDefaultQpn(): string {
  hostProduct ??= findHostProduct();
  return hostProduct;
}

function findHostProduct(): string {
  const { userAgent } = pageWindow().navigator;
  const fromCookie = isHostApp() ? getCookie("qpn") : undefined;
  const known = telemetrySettings.hostProducts.find((host) => host.userAgent.test(userAgent));
  return fromCookie || known?.product || "";
}

let screenResolution: string | undefined;

/** In device pixels, as in "1920x1080". */
export function getScreenResolution(): string {
  screenResolution ??= attempt(() => {
    const { screen, devicePixelRatio } = pageWindow();
    const size = (length: number) => Math.trunc(length * (devicePixelRatio || 1));
    return `${size(screen.width)}x${size(screen.height)}`;
  });
  return screenResolution ?? "";
}

export function getDeviceModel(): string {
  const { os, model } = parseUserAgent();
  const parsed = model || os.name || "unknown";
  if (os.name !== "iOS" || isHostApp()) return parsed;
  return ownMember(IosModelTable, getScreenResolution()) ?? parsed;
}

export function getPlatformCode(): number {
  const { name } = parseUserAgent().os;
  if (name === "Android") return isHostApp() ? 6 : 8;
  if (name === "iOS") return isHostApp() ? 7 : 9;
  return name === "unknow" ? 0 : 10;
}

export function getNetworkInformation(): NetworkInformation | undefined {
  const { connection, mozConnection, webkitConnection } = pageWindow().navigator;
  return connection ?? mozConnection ?? webkitConnection;
}

/** "wifi", "4g" and the like. */
export function getNetworkType(): string | undefined {
  const network = getNetworkInformation();
  return network ? network.type || network.effectiveType : "unknown";
}

export function getNetworkCode(type = getNetworkType()): number {
  return ownMember(NetworkTypeCode, type ?? "") ?? 0;
}

/** A time or size as the whole number that records hold. */
export const absFloor = (value: number) => Math.abs(Math.floor(value));

/** @param minutes offset against UTC, positive in the east */
export function formatTimeZone(minutes: number): string {
  const twoDigits = (value: number) => String(value).padStart(2, "0");
  const offset = Math.abs(minutes);
  const sign = minutes < 0 ? "-" : "+";
  return `GMT${sign}${twoDigits(Math.floor(offset / 60))}:${twoDigits(offset % 60)}`;
}

export const timeZoneLabel = formatTimeZone(-new Date().getTimezoneOffset());
