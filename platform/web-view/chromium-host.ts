import { existsSync } from "node:fs";
import { chmod, mkdir, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { type BrowserContext, type CDPSession, chromium } from "playwright-core";
import type { HostSettings, WebViewHost } from "#shell/contract";
import { chromiumArguments, chromiumSandbox, findChromium } from "./chromium.mjs";
import { addPageScript } from "./page-script.ts";
import { type SiteServer, startSiteServer } from "./site-server.ts";
import { spareSlowDrawing } from "./software-drawing.ts";
import { redirectToStandIns } from "./stand-ins.ts";
import { followFocus } from "./window-focus.ts";
import { watchWindows } from "./windows.ts";

interface ChromiumOptions {
  headless?: boolean;
  /** Where to find a port of "localhost" that the page knows: its number here, by its own. */
  localPorts?: Record<number, number>;
  /** Addresses that can't be reached or used from here, each with the one that answers for it. */
  standIns?: Record<string, string>;
  /** A service of this machine that takes what a page sends while it closes. */
  farewellService?: string;
  environment?: NodeJS.ProcessEnv;
}

interface ChromiumHost extends WebViewHost {
  readonly context: BrowserContext;
}

/** The installed Chromium as window host: one application window without tabs or address bar. */
export async function startChromium(
  settings: HostSettings,
  options: ChromiumOptions = {},
): Promise<ChromiumHost> {
  const { headless = false, localPorts = {}, standIns, environment = process.env } = options;
  const farewellHost = options.farewellService && new URL(options.farewellService).host;
  const { size } = settings.window;
  await prepareProfile(settings);
  const site = settings.site && (await startSiteServer(settings.site, settings));

  const mapped = Object.entries(localPorts).map(
    ([known, actual]) => `MAP localhost:${known} 127.0.0.1:${actual}`,
  );
  if (site) mapped.push(...site.rules);
  const context = await chromium.launchPersistentContext(settings.profileFolder, {
    executablePath: findChromium(),
    chromiumSandbox,
    headless,
    viewport: null,
    // The system's own settings, in place of the driver's.
    colorScheme: null,
    contrast: null,
    forcedColors: null,
    reducedMotion: null,
    // The colour in which the system fills a new window is that of the toolkit's theme.
    env: { GTK_THEME: "Adwaita:dark", ...environment },
    // Whoever started the application ends it.
    handleSIGINT: false,
    handleSIGTERM: false,
    handleSIGHUP: false,
    // No notice of automation, and the screen's own colours.
    ignoreDefaultArgs: ["--enable-automation", "--force-color-profile=srgb", "about:blank"],
    args: [
      ...chromiumArguments,
      `--app=${site?.emptyPage ?? "about:blank"}`,
      `--window-size=${size.width},${size.height}`,
      // Without a screen Chromium imagines one of 800 by 600, on which the window wouldn't fit.
      ...(headless ? [`--screen-info={${size.width}x${size.height}}`] : []),
      // The application is dark: so is what Chromium itself shows until a page has painted.
      "--force-dark-mode",
      `--class=${settings.name}`,
      `--lang=${settings.language}`,
      "--hide-crash-restore-bubble",
      ...(settings.developerTools ? ["--auto-open-devtools-for-tabs"] : []),
      ...(mapped.length > 0 ? [`--host-resolver-rules=${mapped.join(",")}`] : []),
      // Chromium holds the requests of a closing page to this machine, whatever was permitted before.
      ...(farewellHost ? [`--ip-address-space-overrides=${farewellHost}=public`] : []),
      // Else a bar in the window warns of these switches.
      ...(mapped.length > 0 || !chromiumSandbox ? ["--test-type"] : []),
    ],
  });

  if (!headless) {
    // With a listener the driver leaves a page's dialogs to the user, who may so leave a page that
    // would rather stay. Without a window nobody could answer.
    context.on("dialog", () => {});
    followFocus(context);
  }

  context.once("close", () => site?.close());
  const browser = context.browser();
  if (!browser) throw new Error("Chromium has no browser session.");
  const session = await browser.newBrowserCDPSession();
  // The browser's own way: into the user's download folder, never over a file.
  await session.send("Browser.setDownloadBehavior", { behavior: "default", eventsEnabled: true });
  await spareSlowDrawing(context, session);
  if (settings.site && site) await serveSite(session, settings.site.origin, site);
  if (standIns) await redirectToStandIns(await browser.newBrowserCDPSession(), standIns);

  await addPageScript(context, await browser.newBrowserCDPSession(), settings.window);
  return { context, ...watchWindows(context, settings) };
}

async function prepareProfile({ profileFolder }: HostSettings) {
  await mkdir(join(profileFolder, "Default"), { recursive: true });
  // It holds the user's sign-in.
  await chmod(profileFolder, 0o700).catch((error: Error) =>
    console.warn(`Others may read the user's sign-in: ${error.message}`),
  );
  const file = join(profileFolder, "Default", "Preferences");
  // A first start must not ask about what an application does as a matter of course.
  const preferences = {
    profile: { default_content_setting_values: { automatic_downloads: 1 } },
    credentials_enable_service: false,
    download_bubble: { partial_view_enabled: false },
    translate: { enabled: false },
  };
  if (!existsSync(file)) await writeFile(file, JSON.stringify(preferences));
}

/**
 * Sends the site's requests of all windows and workers to its server. The driver's own routes would send
 * every request of every page through this process and switch the web view's cache off.
 */
async function serveSite(browser: CDPSession, origin: string, site: SiteServer) {
  browser.on("Fetch.requestPaused", ({ requestId, request }) => {
    browser
      .send("Fetch.continueRequest", { requestId, url: site.addressOf(request.url) })
      // The page has gone on or its window was closed, and nobody waits for the answer any more.
      .catch(() => {});
  });
  await browser.send("Fetch.enable", { patterns: [{ urlPattern: `${origin}/*` }] });
  // Without them Chromium holds every call to a service on this machine. A version knows one name or
  // the other.
  for (const name of ["local-network-access", "loopback-network"]) {
    const permission = { origin, permission: { name }, setting: "granted" } as const;
    await browser.send("Browser.setPermission", permission).catch(() => {});
  }
}
