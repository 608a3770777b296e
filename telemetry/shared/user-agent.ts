/*
 * Finds the operating system and device model in a user agent by searching its text. The first
 * bracketed group supplies most details, and the system is chosen by a fixed order of checks.
 * Whatever isn't found is filled in with one word for unknown, so callers get complete results.
 * The page's own result is remembered.
 */
import { attempt, pageWindow } from "./page-window.ts";

export interface UserAgentInfo {
  os: { name: string; version: string };
  model: string;
}

/** Spelt as the collectors know it. */
const UNKNOWN = "unknow";

/**
 * Kept with its text, so a changed user agent is parsed again. Callers share the one object and
 * must not alter it.
 */
let own: { userAgent: string; info: UserAgentInfo } | undefined;

/** Operating system and device, in the words that the collectors' reports are grouped by. */
export function parseUserAgent(userAgent?: string): UserAgentInfo {
  if (userAgent !== undefined) return parse(userAgent);
  const current = pageWindow().navigator.userAgent;
  if (own?.userAgent !== current) own = { userAgent: current, info: parse(current) };
  return own.info;
}

interface System {
  name: string;
  version?: string;
  model?: string;
}

function parse(userAgent: string): UserAgentInfo {
  // The empty version lets the clean-up below run: "10_15_7" becomes "10.15.7", and an empty text
  // becomes unknown.
  const { name = UNKNOWN, version = "", model } = attempt(() => findSystem(userAgent)) ?? {};
  return {
    os: { name, version: version.replaceAll("_", ".").trim() || UNKNOWN },
    model: model ?? UNKNOWN,
  };
}

const firstGroup = (text: string, pattern: RegExp) => pattern.exec(text)?.[1];

/**
 * Order matters: Windows Phone may also name Android, Android names Linux, and iPhones name Mac
 * OS.
 */
function findSystem(userAgent: string): System | undefined {
  const isAndroid = /android/i.test(userAgent);
  const group = firstGroup(userAgent, /\(([^)]*)\)/);
  if (group === undefined) return isAndroid ? { name: "Android" } : undefined;
  // The bracket is put back, so the last part ends with it and has to lose it below.
  const detail = `${group})`;
  const parts = detail.split(";").map((part) => part.trim());

  if (userAgent.includes("Windows Phone"))
    return {
      name: "Windows Phone",
      version: firstGroup(detail, /Windows Phone ([^;) ]*)/),
      model: parts.at(-1)?.replace(")", ""),
    };
  if (isAndroid) {
    const at = parts.findIndex((part) => /android/i.test(part));
    // From "Android 4.4; en-us; Nexus Build/KTU" this takes " en-us; Nexus ", whose last piece is
    // the model. Without a build, the part after Android serves.
    const beforeBuild = firstGroup(detail, /android[^;]*;(.*?)build\//i);
    const builtModel = beforeBuild?.split(";").at(-1)?.trim();
    const nextPart = parts[at + 1]?.replace(/\)$/, "");
    return {
      name: "Android",
      version: parts[at]?.replace(/android/i, "").replace(")", ""),
      model: builtModel || nextPart,
    };
  }
  if (/iPhone|iPad/.test(userAgent))
    return {
      name: "iOS",
      version: firstGroup(detail, /OS (.*?) like/),
      model: userAgent.includes("iPhone") ? "iPhone" : "iPad",
    };
  if (userAgent.includes("Mac OS"))
    return { name: "Mac OS", version: firstGroup(detail, /OS X ([^;) ]*)/), model: "Mac OS" };
  if (userAgent.includes("Windows"))
    return { name: "Windows", version: firstGroup(detail, /Windows ([^;)]*)/), model: "Windows" };
  if (userAgent.includes("Nokia"))
    return {
      name: "Symbian",
      version: firstGroup(userAgent, /Symbian[^/]*\/([^;]*);/),
      model: firstGroup(userAgent, /Nokia([^/]*)\//),
    };
  return detail.includes("Linux") ? { name: "Linux", model: "Linux" } : undefined;
}
