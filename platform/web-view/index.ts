export { startChromium } from "./chromium-host.ts";
