// What an event and a record of the monitor cost the page thread, from the call to the request.
import { openApplication } from "./open-application.ts";

const { page, close } = await openApplication();
await page.getByPlaceholder("Enter your email address").waitFor();
await page.waitForFunction(
  () => "_SONDREL" in window && Object(window)._SONDREL.instances.length > 0,
);

const costs = await page.evaluate(async () => {
  const { Vantrel, _SONDREL } = Object(window);
  const [logger] = _SONDREL.instances;
  const monitor = new Vantrel({ projectId: "bench", sondrel: logger, unuseErrorPlugin: true });
  const calls: [name: string, call: () => void][] = [
    ["a usage event", () => logger.collect("CLICK", "BENCH", { page: "BENCH_PAGE", detail: 1 })],
    ["a monitor record", () => monitor.event({ name: "bench" }, { duration: 1 })],
  ];
  const count = 1000;
  const costs: [name: string, milliseconds: number][] = [];
  for (const [name, call] of calls) {
    // The best, as other programs of the machine only add to it.
    let best = Number.POSITIVE_INFINITY;
    for (let round = 0; round < 8; round++) {
      const begin = performance.now();
      for (let index = 0; index < count; index++) call();
      logger.flush();
      monitor.core.flush();
      best = Math.min(best, (performance.now() - begin) / count);
      await new Promise((resolve) => setTimeout(resolve, 1000));
    }
    costs.push([name, best]);
  }
  return costs;
});
for (const [name, milliseconds] of costs)
  console.log(`${(milliseconds * 1000).toFixed(1).padStart(7)} µs for ${name}`);
await close();
process.exit();
