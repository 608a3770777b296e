export { V3_PATH } from "./logger/addresses.ts";
export { type CommonFields, Sondrel } from "./logger/sondrel.ts";
export { Vantrel } from "./monitor/vantrel.ts";
export { fillTelemetrySettings } from "./settings.ts";
export { maskAddresses, splitPageAddress } from "./shared/address.ts";
export { getCookie } from "./shared/cookies.ts";
export { getNetworkCode, getNetworkInformation, getPlatformCode } from "./shared/environment.ts";
export { newDeviceId } from "./shared/identity.ts";
export { parseUserAgent } from "./shared/user-agent.ts";
