export { V3_PATH } from "./logger/addresses.ts";
export type { SondrelPlugin } from "./logger/plugin.ts";
export { type CommonFields, Sondrel } from "./logger/sondrel.ts";
export { Vantrel } from "./monitor/vantrel.ts";
export { fillTelemetrySettings } from "./settings.ts";
export { maskAddresses, splitPageAddress } from "./shared/address.ts";
export { getCookie, parseCookieString, setCookie } from "./shared/cookies.ts";
export {
  getNetworkCode,
  getNetworkInformation,
  getNetworkType,
  getPlatformCode,
  getScreenResolution,
  isHostApp,
  NetworkTypeCode,
} from "./shared/environment.ts";
export { getDeviceId, newDeviceId } from "./shared/identity.ts";
export { parseUserAgent, type UserAgentInfo } from "./shared/user-agent.ts";
