import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { BrowserContext, Page } from "playwright-core";
import { startWebService, type WebService } from "#platform/web-service";
import { startChromium } from "#platform/web-view";
import { startShell } from "#shell";
import { TestControl } from "#testing";

/** Where the page keeps that the editor's tutorial has been seen. */
export const TUTORIAL_SEEN = "lumora-guide_editor";

export interface Application {
  /** The application's window. */
  page: Page;
  /** All its windows. */
  context: BrowserContext;
  service: WebService & { control: TestControl };
  /** The user's download folder. */
  downloads: string;
  /** Settles when the application has quit. */
  ended: Promise<void>;
  close(): Promise<void>;
}

export interface ApplicationOptions {
  /**
   * Keeps the user's files, the profile and the service's data. An application that is opened on the
   * same folder again finds them; left out, the application starts afresh.
   */
  folder?: string;
  /** Where its windows are shown, as in ":0". Left out, there are none to see. */
  display?: string;
}

/** Opens the built application as a user finds it, with a web service of its own. */
export async function openApplication(options: ApplicationOptions = {}): Promise<Application> {
  // `npm test` builds the page before.
  const pageFolder = process.env.LUMORA_PAGE_FOLDER ?? "dist/page";
  const folder = options.folder ?? (await mkdtemp(join(tmpdir(), "lumora-")));
  const home = join(folder, "home");

  const control = new TestControl();
  const service = await startWebService({
    gate: control,
    port: 0,
    staticPort: 0,
    dataFolder: join(folder, "service"),
    // For tests that open the page in a browser, or import from a server of their own, on free ports.
    settings: { pageOrigins: ["http://localhost:*"], linkOrigins: ["http://127.0.0.1:*"] },
  });
  const portOf = (address: string) => Number(new URL(address).port);

  const host = await startShell(
    (settings) =>
      startChromium(settings, {
        headless: !options.display,
        environment: { ...process.env, HOME: home, DISPLAY: options.display },
        // The ports for which the page is built.
        localPorts: { 7300: portOf(service.address), 7301: portOf(service.staticAddress) },
        farewellService: service.address,
        standIns: {
          "https://accounts.google.com/gsi/client": `${service.address}/sign-in/google/client.js`,
        },
      }),
    { pageFolder, profileFolder: join(folder, "profile") },
  );
  const [page] = host.context.pages();
  if (!page) throw new Error("The application opened no window.");
  // Long enough for the service to make a film on a busy machine.
  host.context.setDefaultTimeout(60_000);
  await page.waitForLoadState();
  // What greets a new user would open in the middle of a test, over the home page and over the editor.
  await page.evaluate((tutorial) => {
    localStorage.setItem("first_visit_cny_guide", "true");
    localStorage.setItem(tutorial, "true");
  }, TUTORIAL_SEEN);

  return {
    page,
    context: host.context,
    service: { ...service, control },
    downloads: join(home, "Downloads"),
    ended: host.ended,
    async close() {
      await host.quit();
      await service.close();
      // Chromium still writes for a moment after its window is gone.
      if (!options.folder) await rm(folder, { recursive: true, force: true, maxRetries: 10 });
    },
  };
}
