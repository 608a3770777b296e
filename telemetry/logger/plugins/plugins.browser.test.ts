/*
 * Runs AutoPV and TimingMonitor on a real logger in the browser, with a sender that drops the
 * packages. What the plugins report is read from the logger's "event" listener, which startLogger
 * turns into a list. The first test moves through the history and compares the page views that
 * come of it. The second fires a load event and then sets a mark by hand.
 */
import { afterEach, expect, onTestFinished, test, vi } from "vitest";
import type { LogPackage } from "../log-package.ts";
import { Sondrel } from "../sondrel.ts";
import { AutoPV, TimingMonitor } from "./index.ts";

const { pushState } = history;
const address = location.href;
afterEach(() => history.replaceState(null, "", address));

function startLogger() {
  const sender = (_: LogPackage) => {};
  const logger = new Sondrel({ sender }, { product_name: "test", user_id: "ann" });
  const records: { event_package?: object; stat_package?: object }[] = [];
  logger.on("event", ({ log }) => records.push(JSON.parse(JSON.stringify(log))));
  return { logger, records };
}

test("page views follow the address", () => {
  // Just setTimeout is faked, so runOnlyPendingTimers decides when AutoPV looks at the address
  // after a history call.
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  onTestFinished(() => {
    // For a while the page counts as left.
    vi.runOnlyPendingTimers();
    vi.useRealTimers();
  });
  const { logger, records } = startLogger();
  logger.plug(AutoPV);
  // The page name leaves out the query, so this updates the current parameters and adds no view to
  // the list below.
  history.replaceState(null, "", "?other=1");
  vi.runOnlyPendingTimers();
  expect(logger.currentUrlPackage.params).toMatchObject({ other: "1" });
  history.pushState(null, "", "/next");
  vi.runOnlyPendingTimers();
  logger.beforeUnload(new Event("pagehide"));
  // The document is still visible, so this clears the unloading state that beforeUnload has set
  // and gives the last view, with sub_action 3.
  document.dispatchEvent(new Event("visibilitychange"));
  logger.unplug("autoPV");
  // The native function is back by now, so no timer is set and no sixth view appears.
  history.pushState(null, "", "/after");
  vi.runOnlyPendingTimers();

  const views = records.map(({ event_package }) => Object(event_package).show_event);
  expect(
    views.map(({ sub_action, type, url_package }) => [sub_action, type, url_package.page]),
  ).toEqual([
    [1, 10, address.replace(/\?.*/, "")],
    [2, 10, address.replace(/\?.*/, "")],
    [1, 10, `${location.origin}/next`],
    [2, 10, `${location.origin}/next`],
    [3, 10, `${location.origin}/next`],
  ]);
  expect(views[2].refer_url_package.page).toBe(views[0].url_package.page);
  expect(history.pushState).toBe(pushState);
});

test("load times are reported once the page has loaded, and marks when they are set", async () => {
  const { logger, records } = startLogger();
  logger.plug(TimingMonitor);
  window.dispatchEvent(new Event("load"));
  await expect.poll(() => records).toHaveLength(6);
  const monitor = logger.plugins.get("timingMonitor");
  if (!(monitor instanceof TimingMonitor)) throw new Error("The plugin is missing.");
  monitor.mark("firstScreen", { endPoint: performance.timing.fetchStart + 42 });
  expect(() => monitor.mark("constructor")).toThrow("The perf key is not correct!");
  logger.destroy();

  const events = records.map(({ stat_package }) => Object(stat_package).custom_stat_event);
  expect(events.map(({ key }) => key)).toEqual([
    "total_download_cost",
    "operational_cost",
    "dns_query_cost",
    "tcp_cost",
    "js_cost",
    "ttfb_cost",
    "first_screen_cost",
  ]);
  expect(JSON.parse(events.at(-1).value)).toMatchObject({ first_screen_cost: 42 });
});
