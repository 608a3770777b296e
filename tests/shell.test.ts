import { chmod, mkdir, mkdtemp, readdir, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { type Application, openApplication } from "./open-application.ts";

let folder: string;
let application: Application;
/**
 * Rejects as long as nothing has been opened, since the first call of the script creates the file.
 * That is why it is read within a poll.
 */
const browserLog = () => readFile(join(folder, "opened"), "utf8");

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), "lumora-shell-"));
  // A system browser that notes its arguments.
  const programs = join(folder, "programs");
  await mkdir(programs);
  // Writes one line per call, the number of arguments first. A leading 1 proves that an address
  // came as a single argument.
  await writeFile(join(programs, "xdg-open"), `#!/bin/sh\necho "$#" "$@" >> "${folder}/opened"\n`);
  await chmod(join(programs, "xdg-open"), 0o755);
  // Must come before openApplication, which copies process.env for the browser at its start. The
  // old PATH stays behind it, so other programs are still found.
  vi.stubEnv("PATH", `${programs}:${process.env.PATH}`);
  application = await openApplication({ folder });
});
afterEach(async () => {
  vi.unstubAllEnvs();
  await application.close();
  await rm(folder, { recursive: true, force: true, maxRetries: 10 });
});

describe("the page", () => {
  test("is isolated, its workers too, at every address that is opened or reloaded", async () => {
    const { page } = application;
    // An address deep in the application, with a query, must be answered like the start page, both
    // when opened and when reloaded.
    const deep = new URL("/dashboard/process/long-to-short?from=home", page.url()).href;
    // Whoever isn't signed in is led on to the login page after that.
    expect((await page.goto(deep))?.status()).toBe(200);
    expect((await page.reload())?.status()).toBe(200);
    await page.waitForFunction(() => document.querySelector("#root")?.hasChildNodes());
    const isolated = await page.evaluate(async () => {
      // The worker is made from a blob and reports the value of its own global scope, which need
      // not be the same as the page's.
      const script = URL.createObjectURL(
        new Blob(["postMessage(crossOriginIsolated)"], { type: "text/javascript" }),
      );
      const worker = new Worker(script, { type: "module" });
      const inWorker = await new Promise((resolve) => {
        worker.onmessage = ({ data }) => resolve(data);
      });
      return [crossOriginIsolated, inWorker];
    });
    expect(isolated).toEqual([true, true]);
  });

  test("shows its pictures", async () => {
    const { page } = application;
    await page.goto(new URL("/dashboard/login", page.url()).href);
    const banner = page.locator('img[src*="login_banner"]').first();
    // Attached is enough here, as the picture need not be visible to be decoded.
    await banner.waitFor({ state: "attached" });
    const width = await banner.evaluate(async (picture: HTMLImageElement) => {
      // Rejects if the picture is broken, so a wrong answer in place of the file fails the test.
      await picture.decode();
      return picture.naturalWidth;
    });
    expect(width).toBeGreaterThan(0);
  });

  test("reaches the local service, and gets no start page for a missing script", async () => {
    const { page } = application;
    const answers = await page.evaluate(async () => {
      // 7300 is the port that the page is built for. openApplication maps it to the free port on
      // which the service really listens.
      const service = await fetch("http://localhost:7300/docs/privacy");
      const script = await fetch("/dashboard/assets/missing.js");
      return [service.status, script.status];
    });
    expect(answers).toEqual([200, 404]);
  });

  test("has a bridge that it cannot change, and nothing else of the shell", async () => {
    const { page } = application;
    const bridge = await page.evaluate(async () => {
      const api = window.desktopAPI;
      // Reflect.set returns false when the property can't be replaced, where an assignment in
      // strict mode would throw. Both the object and its place on window have to be fixed.
      return {
        frozen: Object.isFrozen(api) && !Reflect.set(window, "desktopAPI", undefined),
        isDesktopShell: api?.isDesktopShell,
        systems: [api?.isMac, api?.isWindows, api?.isLinux].filter(Boolean).length,
        version: await api?.getAppVersion(),
        platform: await api?.getPlatform(),
        leaked: Object.keys(window).filter((name) => /lumora|bridge$/i.test(name)),
      };
    });
    expect(bridge).toEqual({
      frozen: true,
      isDesktopShell: true,
      systems: 1,
      version: expect.stringMatching(/^\d+\.\d+\.\d+/),
      platform: process.platform,
      leaked: [],
    });
  });
});

describe("a window that the page asks for", () => {
  test("is refused with null; a web address goes to the system browser as one argument", async () => {
    const { page, context } = application;
    const refused = await page.evaluate(async () => {
      // The first address holds characters that a command line would interpret, "&" and "$(id)".
      // It has to arrive unchanged in the log.
      const addresses = [
        "https://example.org/a?b=1&c=$(id)",
        "mailto:a@b.example",
        "file:///etc",
        "",
      ];
      // A link with a target of its own is the other way to ask for a window, and must end in the
      // system browser too.
      const link = document.createElement("a");
      link.href = "https://example.org/link";
      link.target = "_blank";
      document.body.append(link);
      link.click();
      // The bridge has to refuse a file address as window.open does; the log below would show it
      // otherwise.
      await window.desktopAPI?.openExternal("file:///etc/passwd");
      return addresses.map((address) => window.open(address));
    });
    expect(refused).toEqual([null, null, null, null]);
    // The two programs start independently, so their lines are sorted before they are compared.
    await expect
      .poll(async () => (await browserLog()).trim().split("\n").sort())
      .toEqual(["1 https://example.org/a?b=1&c=$(id)", "1 https://example.org/link"]);
    expect(context.pages()).toHaveLength(1);
  });

  test("opens in the application for its own addresses, with the bridge", async () => {
    const { page, context } = application;
    const opened = context.waitForEvent("page");
    expect(await page.evaluate(() => window.open("/dashboard/asset") !== null)).toBe(true);
    const child = await opened;
    // The window may get its size a moment after it opens, so the size is polled.
    await expect.poll(() => child.evaluate(() => [outerWidth, outerHeight])).toEqual([1440, 900]);
    expect(await child.evaluate(() => window.desktopAPI?.getPlatform())).toBe(process.platform);
    await child.close();
  });

  test("opens small and without the bridge for Google's sign-in", async () => {
    const { page, context } = application;
    // Answers in Google's place with an empty page, so the test needs no network. Set on the
    // context, it also covers the window that is yet to open.
    await context.route("https://accounts.google.com/**", (route) => route.fulfill({ body: "" }));
    const opened = context.waitForEvent("page");
    await page.evaluate(() => window.open("https://accounts.google.com/o/oauth2"));
    const child = await opened;
    await expect.poll(() => child.evaluate(() => [outerWidth, outerHeight])).toEqual([500, 600]);
    // Nor with the driver's own ways, by which a script could end the application.
    const ways = await child.evaluate(() =>
      Reflect.ownKeys(window).filter((name) => /^desktopAPI$|binding/.test(String(name))),
    );
    // Reflect.ownKeys also lists hidden and symbol keys, so a binding can't be missed for not
    // being enumerable.
    expect(ways).toEqual([]);
    await child.close();
  });
});

test("a window made too small grows back to its minimum", async () => {
  const { page, context } = application;
  const session = await context.newCDPSession(page);
  const { windowId } = await session.send("Browser.getWindowForTarget");
  // The width of 900 is below the minimum and grows to 1200, while the height of 800 is allowed
  // and stays.
  const bounds = { width: 900, height: 800 };
  await session.send("Browser.setWindowBounds", { windowId, bounds });
  await expect.poll(() => page.evaluate(() => [outerWidth, outerHeight])).toEqual([1200, 800]);
});

test("downloads keep their names and each other", async () => {
  const { page, downloads } = application;
  await page.evaluate(() => {
    // Both downloads ask for the same name, so the second has to get a number, and the first must
    // keep its content.
    for (const text of ["one", "two"]) {
      const link = document.createElement("a");
      link.href = URL.createObjectURL(new Blob([text]));
      link.download = "My clip.txt";
      link.click();
    }
  });
  await expect.poll(() => readdir(downloads)).toEqual(["My clip (1).txt", "My clip.txt"]);
  expect(await readFile(join(downloads, "My clip.txt"), "utf8")).toBe("one");
});

test("closing the last window quits, and the next start finds cookies and storage", async () => {
  const { page } = application;
  // The max-age makes the cookie last beyond the session; without it, the browser would drop it on
  // quitting.
  await page.evaluate(() => {
    localStorage.setItem("kept", "yes");
    // biome-ignore lint/suspicious/noDocumentCookie: the page keeps its language in one.
    document.cookie = "language=zh; max-age=1000; path=/";
  });
  await page.close();
  await application.ended;
  // The window is gone by now, but the web service still runs and uses the folder until close()
  // stops it.
  await application.close();

  // Assigned to the shared variable, so that afterEach closes this second application.
  application = await openApplication({ folder });
  const kept = await application.page.evaluate(() => [
    localStorage.getItem("kept"),
    document.cookie.includes("language=zh"),
  ]);
  expect(kept).toEqual(["yes", true]);
});
