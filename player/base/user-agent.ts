/** The parsed description of a browser. Flags that do not apply are absent. */
export interface BrowserInfo {
  /** Empty when no browser was recognised. */
  name: string;
  version: BrowserVersion;
  /** The word of the platform, empty when none was recognised. */
  platform: string;
  /** The major version of iOS, or the version of Android; empty elsewhere. */
  platformVersion: string;
  /** The device name that Android gives, "ipad" or "iphone"; empty elsewhere. */
  model: string;

  chrome?: true;
  safari?: true;
  firefox?: true;
  msie?: true;
  msedge?: true;
  opera?: true;
  /** Also true for the Chrome family and Safari. */
  webkit?: true;
  /** The X5 and XWeb web views. */
  x5: boolean;
  xweb: boolean;

  mobile: boolean;
  ios: boolean;
  /** The platform, and the name of its own browser. */
  android?: true;
  ipad?: true;
  ipod?: true;
  iphone?: true;
  "windows phone"?: true;
  kindle?: true;
  windows?: true;
  mac?: true;
  linux?: true;
  cros?: true;
}

export interface BrowserVersion {
  major: number;
  string: string;
  minor?: number;
  build?: number;
}

type BrowserName = "chrome" | "safari" | "firefox" | "msie" | "msedge" | "opera" | "webkit";
type Platform = (typeof platforms)[number];

const platforms = [
  "ipad",
  "ipod",
  "windows phone",
  "iphone",
  "kindle",
  "android",
  "windows",
  "mac",
  "linux",
  "cros",
] as const;

interface BrowserRule {
  name: BrowserName;
  /** `major` holds the browser's version, `string` the text to show when that is another one. */
  pattern: RegExp;
}

/** The first match wins, so those that also name another browser come before it. */
const browserRules: BrowserRule[] = [
  { name: "msedge", pattern: /edge?\/(?<major>[\w.]+)/ },
  { name: "opera", pattern: /opr\/(?<major>[\w.]+)/ },
  { name: "chrome", pattern: /chrome[ /](?<major>[\w.]+)/ },
  { name: "msie", pattern: /iemobile\/(?<major>[\w.]+)/ },
  {
    name: "safari",
    pattern: /versionapplewebkit[ /](?<string>[\w.]+).*safari[ /](?<major>[\w.]+)/,
  },
  {
    name: "safari",
    pattern: /webkit[ /](?<string>[\w.]+).*version[ /](?<major>[\w.]+).*safari[ /][\w.]+/,
  },
  { name: "webkit", pattern: /webkit[ /](?<major>[\w.]+)/ },
  { name: "opera", pattern: /opera(?:.*version)?[ /](?<major>[\w.]+)/ },
  { name: "msie", pattern: /msie (?<major>[\w.]+)/ },
  { name: "msie", pattern: /trident.*rv[: ](?<major>[\w.]+)/ },
  { name: "firefox", pattern: /^(?!.*compatible).*firefox[ /](?<major>[\w.]+)/ },
];

export function parseUserAgent(userAgent: string): BrowserInfo {
  const text = userAgent.toLowerCase();
  const browser = matchBrowser(text);
  const platform = platforms.find((word) => text.includes(word));
  const ios = platform === "ipad" || platform === "iphone";
  // The browser that comes with Android calls itself Safari.
  const name = browser?.name === "safari" && platform === "android" ? "android" : browser?.name;
  const webkit = ["chrome", "opera", "safari"].includes(browser?.name ?? "");
  return {
    name: name ?? "",
    version: browser?.version ?? { major: 0, string: "" },
    platform: platform ?? "",
    platformVersion: platformVersion(text, platform),
    model: deviceModel(text, platform),
    x5: text.includes(" tbs/"),
    xweb: text.includes(" xweb/"),
    mobile: ios || platform === "android",
    ios,
    ...(name && { [name]: true }),
    ...(platform && { [platform]: true }),
    ...(webkit && { webkit }),
  };
}

function matchBrowser(text: string): { name: BrowserName; version: BrowserVersion } | undefined {
  for (const { name, pattern } of browserRules) {
    const found = pattern.exec(text)?.groups;
    if (!found) continue;
    const [major = 0, minor, build] = found.major.split(".").map((part) => parseInt(part, 10) || 0);
    return { name, version: { major, string: found.string ?? found.major, minor, build } };
  }
  return undefined;
}

function platformVersion(text: string, platform?: Platform): string {
  const pattern =
    platform === "android" ? /android ([\d.]+)/ : /(?:iphone os|ipad os|cpu os) (\d+)/;
  return pattern.exec(text)?.[1] ?? "";
}

function deviceModel(text: string, platform?: Platform): string {
  if (platform === "ipad" || platform === "iphone") return platform;
  if (platform !== "android") return "";
  return /android [\d.]+;\s*(.*?)\s*build/.exec(text)?.[1] ?? "";
}

/** Empty where no browser runs this thread. */
export function readUserAgent(): string {
  return typeof navigator === "undefined" ? "" : navigator.userAgent;
}

/** The browser that runs this thread. */
export const UserAgentInfo: Readonly<BrowserInfo> = parseUserAgent(readUserAgent());
