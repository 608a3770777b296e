import "./write-text-packs.ts";
import { createServer, preview } from "vite";
import { FolderUnusable, startWebService } from "#platform/web-service";
import { startChromium } from "#platform/web-view";
import { startShell } from "#shell";
import { buildPage } from "./build-page.ts";

/** Serves the page to a browser, with or without reload on change; its port is that of vite.config.ts. */
const PAGE_SERVER = "http://localhost:3000";
const PAGE_FOLDER = "dist/page";

/** What was started, in order. */
const running: { close(): Promise<unknown> }[] = [];

/** Runs the services that the application needs on this machine, and its window. */
export async function runApplication({ development = false } = {}) {
  endOnSignals();
  endWithParent();
  endAfterErrors();
  try {
    const { LUMORA_DEV_SERVER } = process.env;
    const isServed = development || Boolean(LUMORA_DEV_SERVER) || !hasDisplay();
    const served = isServed ? [new URL(LUMORA_DEV_SERVER || PAGE_SERVER).origin] : [];
    const service = await startWebService({
      dataFolder: ".data/web-service",
      settings: { pageOrigins: served },
    });
    running.push(service);
    console.log(`Mails arrive in ${service.outboxFolder}`);

    const developmentServer = LUMORA_DEV_SERVER || (development ? await serveSources() : undefined);
    if (!developmentServer) await buildPage(PAGE_FOLDER);
    if (hasDisplay()) await openWindow(service.address, developmentServer);
    else if (!developmentServer) await servePage();
  } catch (error) {
    console.error(explain(error));
    await end(1);
  }
}

/** With reload on change. */
async function serveSources() {
  const server = await createServer();
  running.push(server);
  await server.listen();
  endOnSignals();
  server.printUrls();
  return server.resolvedUrls?.local[0];
}

/** For a browser elsewhere, as there is no window here. */
async function servePage() {
  const server = await preview();
  running.push(server);
  endOnSignals();
  server.printUrls();
}

async function openWindow(service: string, developmentServer?: string) {
  console.log("Opening the window");
  // Google signs nobody in to an application that it doesn't know.
  const standIns = process.env.VITE_GOOGLE_CLIENT_ID
    ? undefined
    : { "https://accounts.google.com/gsi/client": `${service}/sign-in/google/client.js` };
  const host = await startShell(
    (settings) => startChromium(settings, { standIns, farewellService: service }),
    {
      pageFolder: PAGE_FOLDER,
      profileFolder: ".data/profile",
      developmentServer,
    },
  );
  running.push({ close: () => host.closeWindows() });
  void host.ended.then(() => end(0));
}

function hasDisplay() {
  const { DISPLAY, WAYLAND_DISPLAY } = process.env;
  return process.platform !== "linux" || Boolean(DISPLAY || WAYLAND_DISPLAY);
}

/** Called again after each start of Vite, which would end the process before the rest is closed. */
function endOnSignals() {
  for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"]) {
    process.removeAllListeners(signal);
    // A terminal that is closed says so twice. Who presses Ctrl C again doesn't want to wait.
    process[signal === "SIGHUP" ? "on" : "once"](signal, () => void end(0));
  }
}

/** A signal to npm ends the shell between npm and this process, and does not come further. */
function endWithParent() {
  const parent = process.ppid;
  setInterval(() => {
    if (process.ppid !== parent) void end(0);
  }, 500).unref();
}

/** One that nobody has caught, in a service for instance, must not take away what the editor hasn't saved. */
function endAfterErrors() {
  process.on("uncaughtException", (error) => {
    console.error(error);
    void end(1);
  });
  // A closed terminal refuses every line. Each refusal would be such an error, and be written there, too.
  for (const output of [process.stdout, process.stderr]) output.on("error", () => {});
}

let ending: Promise<void> | undefined;

/** Once: a window that is closed here tells of its end too, and the service has yet to stop its jobs. */
function end(code: number): Promise<void> {
  ending ??= closeAll().then(() => process.exit(code));
  return ending;
}

async function closeAll() {
  for (const part of running.splice(0).reverse())
    await part.close().catch((error) => console.error(error));
}

function explain(error: unknown) {
  if (error instanceof FolderUnusable) return error.message;
  if (error instanceof Error && "code" in error && error.code === "EADDRINUSE")
    return `${error.message}\nLumora may be running already.`;
  return error;
}
