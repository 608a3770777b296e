/*
 * Runs the application on a virtual X display of 1366 by 768, which all tests here share, while
 * each opens its own application. The display has to be up first, because its number is handed to
 * the application.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { beforeAll, beforeEach, describe, expect, onTestFinished, test } from "vitest";
import { type Application, openApplication } from "./open-application.ts";

describe.runIf(process.platform === "linux")("on a small screen", () => {
  let display: string;
  let application: Application;

  beforeAll(async () => {
    // Nobody sees it.
    const server = spawn("Xvfb", ["-displayfd", "1", "-screen", "0", "1366x768x24"], {
      stdio: ["ignore", "pipe", "ignore"],
    });
    // With -displayfd, Xvfb picks a free number itself and writes it to that descriptor once it
    // accepts connections, so 99 becomes ":99".
    const [number] = await once(server.stdout, "data");
    display = `:${String(number).trim()}`;
    return () => void server.kill();
  });
  beforeEach(async () => {
    application = await openApplication({ display });
    return () => application.close();
  });

  test("the whole window is seen", async () => {
    const fits = () => application.page.evaluate(() => outerWidth <= 1366 && outerHeight <= 768);
    await expect.poll(fits).toBe(true);
  });

  test("a page learns that its window lost the focus, and got it back", async () => {
    const { page, context } = application;
    const hasFocus = () => page.evaluate(() => document.hasFocus());
    await expect.poll(hasFocus).toBe(true);

    const opened = context.waitForEvent("page");
    await page.evaluate(() => void window.open("/dashboard/login"));
    const other = await opened;
    // Also closes the second window when an expectation fails before the close below.
    onTestFinished(() => other.close());
    await expect.poll(hasFocus).toBe(false);
    await other.close();
    await expect.poll(hasFocus).toBe(true);
  });
});
