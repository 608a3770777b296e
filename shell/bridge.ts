// Runs in the page, before its own scripts. `page-script.ts` bundles it.
import type { DesktopApi } from "#app/contract";
import type { PageRequest, WindowFrame } from "#shell/contract";
import type { BridgeSettings } from "./bridge-settings.ts";
import { openWindowsByPolicy } from "./page-windows.ts";

export function installBridge(request: PageRequest, frame: WindowFrame, settings: BridgeSettings) {
  const { platform } = settings;
  // Frozen, so that no page script can swap one of its methods.
  const desktopAPI: DesktopApi = Object.freeze({
    isDesktopShell: true,
    isMac: platform === "darwin",
    isWindows: platform === "win32",
    isLinux: platform === "linux",
    hasTitleBar: frame.hasTitleBar,
    // An answer arrives as unknown, and String turns it into the promised type.
    getAppVersion: async () => String(await request("get-app-version")),
    getPlatform: async () => String(await request("get-platform")),
    openExternal: async (address: string) => {
      await request("open-external", address);
    },
  });
  // Without writable or configurable, the property can be neither reassigned nor redefined later.
  Object.defineProperty(window, "desktopAPI", { value: desktopAPI, enumerable: true });
  // Needs the finished API, because the replaced window.open hands web addresses to its
  // openExternal.
  openWindowsByPolicy(settings, desktopAPI);
}
