import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { startChromium } from "./chromium-host.ts";

test("a page stores its user's work before the application's end closes it", async () => {
  const profileFolder = await mkdtemp(join(tmpdir(), "web-view-"));
  onTestFinished(() => rm(profileFolder, { recursive: true, force: true, maxRetries: 10 }));
  const body = new TextEncoder().encode("<button>Write</button>");
  const size = { width: 800, height: 600 };
  const settings = {
    name: "Test",
    language: "en-US",
    profileFolder,
    developerTools: false,
    site: {
      origin: "https://app.example",
      respond: async () => ({ status: 200, headers: { "Content-Type": "text/html" }, body }),
    },
    window: {
      address: "https://app.example/",
      size,
      minimumSize: size,
      backgroundColor: "#000",
      pageScript: "() => {}",
      answer: async () => {},
      sizeOfOpened: () => size,
    },
    onActivate: async () => {},
    onAllWindowsClosed: async () => {},
  };
  const host = await startChromium(settings, { headless: true });
  await host.createWindow();

  const said: string[] = [];
  const [page] = host.context.pages();
  page?.on("console", (line) => said.push(line.text()));
  // Only a page that was used may ask to stay.
  await page?.getByRole("button").click();
  await page?.evaluate(() => {
    const stay = (leave: BeforeUnloadEvent) => {
      leave.preventDefault();
      setTimeout(() => {
        console.log("stored");
        removeEventListener("beforeunload", stay);
      }, 300);
    };
    addEventListener("beforeunload", stay);
  });
  await host.closeWindows();
  expect(said).toContain("stored");
  await host.ended;
});
