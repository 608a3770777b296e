// Runs in the page, before its own scripts. `page-script.ts` bundles it.
import type { DesktopApi } from "#app/contract";
import type { PageRequest, Size } from "#platform/web-view";
import { openWindowsByPolicy } from "./page-windows.ts";

export interface BridgeSettings {
  platform: NodeJS.Platform;
  /** The address under which all pages of the application lie. */
  application: string;
  windowSize: Size;
  signInSize: Size;
}

export function installBridge(request: PageRequest, settings: BridgeSettings) {
  const { platform } = settings;
  const desktopAPI: DesktopApi = Object.freeze({
    isDesktopShell: true,
    isMac: platform === "darwin",
    isWindows: platform === "win32",
    isLinux: platform === "linux",
    getAppVersion: async () => String(await request("get-app-version")),
    getPlatform: async () => String(await request("get-platform")),
    openExternal: async (address: string) => {
      await request("open-external", address);
    },
  });
  Object.defineProperty(window, "desktopAPI", { value: desktopAPI, enumerable: true });
  openWindowsByPolicy(settings, desktopAPI);
}
