import {
  chromiumArguments,
  chromiumSandbox,
  findChromium,
} from "../platform/web-view/chromium.mjs";

/**
 * An empty page in Chromium that can import the application's sources, for benchmarks. The test media
 * are there at "/test-media/".
 */
export async function openSourcePage() {
  const [{ createServer }, { chromium }] = await Promise.all([
    import("vite"),
    import("playwright-core"),
  ]);
  const server = await createServer({
    server: { port: 0, strictPort: false, hmr: false },
    logLevel: "warn",
  });
  await server.listen();
  const program = findChromium();
  const browser = await chromium.launch({
    ...(program && { executablePath: program }),
    args: chromiumArguments,
    chromiumSandbox,
  });
  const page = await browser.newPage({ viewport: { width: 800, height: 600 } });
  page.on("pageerror", (error) => console.error(error));
  // A file of the server without scripts of its own.
  await page.goto(`${server.resolvedUrls?.local[0]}package.json`);
  return {
    page,
    async close() {
      await browser.close();
      await server.close();
    },
  };
}
