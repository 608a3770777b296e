/** Who and what sends the logs. */
export interface LogBaseInfo {
  /** Names the collector; isn't sent. */
  env: string;
  productName: string;
  sessionId: string;
  platform: number;
  deviceId: string;
  userId: string;
  globalId: string;
  networkType: string;
  packageName: string;
  versionName: string;
  channel: string;
  subBiz: string;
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
