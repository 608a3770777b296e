import { readUserAgent, UserAgentInfo } from "#player/base";

/** Where browsers differ in the segments that they take. */
export interface BrowserNeeds {
  /** Wants evenly spaced decode times. */
  safari: boolean;
  /** Wants every segment to begin with a sync sample. */
  forceFirstIDR: boolean;
  /** Takes no decode times below zero. */
  forceDTSPositive: boolean;
}

export function findBrowserNeeds(vendor: string): BrowserNeeds {
  const userAgent = readUserAgent();
  const { chrome, version } = UserAgentInfo;
  return {
    safari: vendor.includes("Apple") && userAgent !== "" && !userAgent.includes("CriOS"),
    forceFirstIDR: chrome === true && version.major < 70,
    forceDTSPositive: !(chrome === true && version.major >= 73),
  };
}
