import type { BrowserContext, CDPSession, Page } from "playwright-core";

/**
 * Has pages do without see-through effects on a machine that draws without a graphics processor, as when
 * the system's settings ask for it. There a blurred ground alone keeps a core busy while anything moves.
 */
export async function spareSlowDrawing(context: BrowserContext, browser: CDPSession) {
  const { gpu } = await browser.send("SystemInfo.getInfo");
  if (!gpu.featureStatus?.gpu_compositing?.startsWith("disabled")) return;

  const feature = { name: "prefers-reduced-transparency", value: "reduce" };
  async function spare(page: Page) {
    // It holds for as long as the session, so for as long as the window.
    const session = await context.newCDPSession(page);
    await session.send("Emulation.setEmulatedMedia", { features: [feature] });
  }
  // A window may close at any time.
  const ignoreClosed = () => {};

  context.on("page", (page) => void spare(page).catch(ignoreClosed));
  await Promise.all(context.pages().map((page) => spare(page).catch(ignoreClosed)));
}
