export { type ChromiumHost, type ChromiumOptions, startChromium } from "./chromium-host.ts";
