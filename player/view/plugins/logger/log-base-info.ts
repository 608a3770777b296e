import { getPlatformCode } from "#telemetry";
import { getPlayerDeviceId } from "../../base/identity.ts";

/** The code of a platform. */
export const DESKTOP = 10;

/** Who and what sends the logs. */
export class LogBaseInfo {
  productName = location.hostname;
  sessionId: string = crypto.randomUUID();
  /** Systems that nobody knows count as desktops here. */
  platform = getPlatformCode() || DESKTOP;
  deviceId = getPlayerDeviceId();
  userId = "";
  globalId = "";
  networkType = "";
  packageName = "";
  versionName = "";
  channel = "";
  subBiz = "";

  /** It names the collector, and isn't sent. */
  constructor(public env: string) {}
}

/** What a page may say about itself. */
const pageFields = [
  "sessionId",
  "deviceId",
  "userId",
  "globalId",
  "networkType",
  "packageName",
  "versionName",
  "channel",
  "subBiz",
] as const;

/** The fields among a page's business data, whose names may be written "user_id" too. */
export function readBaseInfo(data: Readonly<Record<string, unknown>>): Partial<LogBaseInfo> {
  const info: Partial<LogBaseInfo> = {};
  for (const [name, value] of Object.entries(data)) {
    const known = pageFields.find((field) => field === toCamelCase(name));
    if (!known || (typeof value !== "string" && typeof value !== "number")) continue;
    const text = String(value).trim();
    if (text) info[known] = text;
  }
  return info;
}

const toCamelCase = (name: string) =>
  name.replace(/_([a-z])/g, (_, letter: string) => letter.toUpperCase());
