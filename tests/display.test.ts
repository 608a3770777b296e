import { spawn } from "node:child_process";
import { once } from "node:events";
import { expect, onTestFinished, test } from "vitest";
import { openApplication } from "./open-application.ts";

/** A screen that nobody sees. */
async function startDisplay(size = "1600x1000") {
  const server = spawn("Xvfb", ["-displayfd", "1", "-screen", "0", `${size}x24`], {
    stdio: ["ignore", "pipe", "ignore"],
  });
  onTestFinished(() => void server.kill());
  const [number] = await once(server.stdout, "data");
  return `:${String(number).trim()}`;
}

test.runIf(process.platform === "linux")(
  "a page learns that its window lost the focus, and got it back",
  async () => {
    const { page, context, close } = await openApplication({ display: await startDisplay() });
    onTestFinished(close);
    const hasFocus = () => page.evaluate(() => document.hasFocus());
    await expect.poll(hasFocus).toBe(true);

    const opened = context.waitForEvent("page");
    await page.evaluate(() => void window.open("/dashboard/login"));
    const other = await opened;
    await expect.poll(hasFocus).toBe(false);
    await other.close();
    await expect.poll(hasFocus).toBe(true);
  },
);

test.runIf(process.platform === "linux")("the whole window is seen on a small screen", async () => {
  const { page, close } = await openApplication({ display: await startDisplay("1366x768") });
  onTestFinished(close);
  const fits = () => page.evaluate(() => outerWidth <= 1366 && outerHeight <= 768);
  await expect.poll(fits).toBe(true);
});
