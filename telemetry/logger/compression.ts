import { telemetrySettings } from "../settings.ts";
import { pageWindow } from "../shared/page-window.ts";
import type { LogPackage } from "./log-package.ts";

/** What the outside script installs. It answers the collector's text for a package that it has taken. */
export interface Gzipper {
  sendData(
    logPackage: LogPackage,
    onFailure: (error?: unknown) => void,
  ): Promise<string | undefined>;
}

const requested = new Set<string>();

/** Loads the script once for a page. Answers whether it may come. */
export function requestCompression(): boolean {
  const { address = "", integrity = "" } = telemetrySettings.compressionScript ?? {};
  if (!address || !integrity || !isCompressionCapable()) return false;
  if (requested.has(address)) return true;
  requested.add(address);
  const script = document.createElement("script");
  Object.assign(script, { src: address, integrity, crossOrigin: "anonymous", async: true });
  const first = document.querySelector("script");
  if (first) first.before(script);
  else document.head.append(script);
  return true;
}

/** Telephones and tablets are spared the work. */
function isCompressionCapable(): boolean {
  const { navigator, _SONDREL_MOCKED_WINDOW_ } = pageWindow();
  const { userAgent, platform, maxTouchPoints } = navigator;
  const isTablet = platform === "MacIntel" && maxTouchPoints > 1;
  const isMobile = /mobile|tablet|ipad|iphone|ipod|android|windows phone/i.test(userAgent);
  return !_SONDREL_MOCKED_WINDOW_ && typeof Worker === "function" && !isTablet && !isMobile;
}
