import { DESKTOP_ORIGIN } from "#app/contract";
import type { HostSettings, WebViewHost } from "#shell/contract";
import { servePageFiles } from "./page-files.ts";
import { describeWindow } from "./window.ts";

/** The address of the built page. */
const APPLICATION = `${DESKTOP_ORIGIN}/dashboard/`;

interface ShellOptions {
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
          origin: DESKTOP_ORIGIN,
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
