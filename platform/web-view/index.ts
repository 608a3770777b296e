export { type ChromiumHost, type ChromiumOptions, startChromium } from "./chromium-host.ts";
export type {
  HostSettings,
  PageRequest,
  Site,
  SiteRequest,
  SiteResponse,
  Size,
  WebViewHost,
  WindowSettings,
} from "./host.ts";
