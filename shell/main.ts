import type { HostSettings, WebViewHost } from "#platform/web-view";
import { servePageFiles } from "./page-files.ts";
import { describeWindow } from "./window.ts";

/**
 * Where the built page lives in the window. It never changes, because the page's cookies and local
 * storage belong to it.
 */
const APPLICATION = "https://lumora.internal/dashboard/";

export interface ShellOptions {
  /** Folder of the built page. */
  pageFolder: string;
  profileFolder: string;
  /** Address of a development server, which then serves the page in place of the folder. */
  developmentServer?: string;
}

/** Opens the application in a window and answers with its host. */
export async function startShell<Host extends WebViewHost>(
  startHost: (settings: HostSettings) => Promise<Host>,
  options: ShellOptions,
): Promise<Host> {
  const { developmentServer, pageFolder, profileFolder } = options;
  const application = developmentServer || APPLICATION;

  const host = await startHost({
    name: "Lumora",
    language: "en-US",
    profileFolder,
    developerTools: Boolean(developmentServer),
    site: developmentServer
      ? undefined
      : {
          origin: new URL(APPLICATION).origin,
          respond: await servePageFiles(pageFolder, APPLICATION),
        },
    window: await describeWindow(application),
    onActivate: () => host.createWindow(),
    async onAllWindowsClosed() {
      // On macOS an application lives on without a window until it is activated again.
      if (process.platform !== "darwin") await host.quit();
    },
  });
  await host.createWindow();
  return host;
}
