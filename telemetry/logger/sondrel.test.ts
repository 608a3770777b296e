/*
 * Tests the logger from outside, against a fake page and a fake clock, by what it records and what
 * it sends. start builds a logger whose event listener copies the records and whose sender stores
 * the packages; lastPackage flushes first, so that waiting events are sent before the newest
 * package is read. The two lists can differ: an event may be recorded and yet not leave, as when
 * it is sampled out or refused. A new page is opened for each test and taken away after it.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { fillTelemetrySettings } from "../settings.ts";
import { openFakePage } from "../testing/fake-page.ts";
import type { LogConfig } from "./log-config.ts";
import type { LogPackage } from "./log-package.ts";
import { type LoggedEvent, Sondrel } from "./sondrel.ts";

let page: ReturnType<typeof openFakePage>;

beforeEach(() => {
  vi.useFakeTimers({ now: 1_000_000 });
  for (const channel of ["error", "warn"] as const)
    vi.spyOn(console, channel).mockImplementation(() => {});
  page = openFakePage();
  fillTelemetrySettings({ productionCollector: "https://logs.example/" });
});
afterEach(() => {
  // Pending timers run while the fake page and clock are still there; after unstubAllGlobals a
  // late callback would meet the real globals.
  vi.runAllTimers();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/** A logger whose records and packages the test can read as they are sent. */
function start(config: LogConfig = {}, common: object = { product_name: "lumora" }) {
  const records: LoggedEvent["log"][] = [];
  const packages: LogPackage["data"][] = [];
  const sender = ({ data }: LogPackage) => void packages.push(data);
  const logger = new Sondrel({ sender, ...config }, { ...common });
  // The copy fixes the record as it was at the event, and drops members that are undefined, just
  // as they would be missing from sent JSON.
  logger.on("event", ({ log }) => records.push(JSON.parse(JSON.stringify(log))));
  const lastPackage = () => {
    logger.flush();
    return packages.at(-1);
  };
  return { logger, records, packages, lastPackage };
}

test("each kind of event has its own form", () => {
  const { logger, records } = start();
  logger.collect("click", "export", { format: "SRT" }, { step: 2 });
  logger.collect("SHOW", "banner");
  logger.collect("custom_event", "crash", { error: "E: no" });
  logger.collect("VIDEO", { params: { length: 3 } });
  logger.collect("LAUNCH_EVENT", { cold: true });
  logger.collect("TASK", {
    action: "upload",
    type: "BACKGROUND_TASK_EVENT",
    status: "FAIL",
    eventId: "e1",
  });
  expect(records).toMatchObject([
    {
      time_zone: expect.stringMatching(/^GMT[+-]\d\d:\d\d$/),
      event_package: {
        task_event: {
          type: 1,
          operation_type: 1,
          element_package: { action: "export", params: '{"format":"SRT"}' },
          content_package: '{"step":2}',
          url_package: {
            page: "https://lumora.example/editor",
            params: '{"id":"1"}',
            page_type: 2,
          },
        },
      },
    },
    { event_package: { show_event: { type: 12, element_package: { action: "banner" } } } },
    { stat_package: { custom_stat_event: { key: "crash" } } },
    {
      event_package: {
        task_event: { element_package: { action: "VIDEO", params: '{"length":3}' } },
      },
    },
    { event_id: "", stat_package: { launch_event: { cold: true } } },
    { event_id: "e1", event_package: { task_event: { type: 3, status: 8 } } },
  ]);
  // A click without an eventId has its event_id set to undefined, which JSON drops, while the
  // launch event above keeps the empty default.
  expect(records[0]).not.toHaveProperty("event_id");
  const { value } = Object(records[2]?.stat_package).custom_stat_event;
  expect(JSON.parse(value)).toMatchObject({ url_package: { page_type: 2 }, error: "E: no" });
  // The third record is a custom statistic with its own counter, so it starts at 0 while the
  // others run on from 1 to 2 around it.
  expect(records.map((record) => record.client_increment_id)).toEqual([0, 1, 0, 2, 3, 4]);
});

test("the common part holds the user, the device and the page", () => {
  const { logger, lastPackage } = start(
    {},
    { product_name: "lumora", h5_extra_attr: { shell: 1 } },
  );
  // Values find their place by name: the version in app_package beside the channel, the network
  // type as a number. Plain objects inherit constructor and toString, and like experiment these
  // must not show up as members of the common part.
  logger.updateCommonPackage({
    user_id: "ann@example.org",
    version_name: "1.2.3",
    app_package: { channel: "beta" },
    experiment: { a: 1 },
    constructor: "x",
    toString: "x",
    network_type: "4g",
  });
  logger.collect("CLICK", "one");
  const { common } = Object(lastPackage());
  const { h5_extra_attr, ...rest } = common;
  // h5_extra_attr is JSON text and is checked apart, by members; the rest has to match in full.
  // The version_code of 3 is nowhere given: it comes from the last part of "1.2.3".
  expect(rest).toEqual({
    identity_package: {
      device_id: expect.stringMatching(/^web_\d{1,9}[0-9A-F]{7}$/),
      global_id: "",
      user_id: "ann@example.org",
    },
    app_package: {
      language: "en-US",
      platform: 10,
      container: "WEB",
      product_name: "lumora",
      version_name: "1.2.3",
      channel: "beta",
      version_code: 3,
    },
    device_package: {
      os_version: "NT 10.0",
      model: "Windows",
      ua: page.page.navigator.userAgent,
    },
    need_encrypt: false,
    network_package: { type: 3 },
    global_attr: "{}",
  });
  expect(JSON.parse(h5_extra_attr)).toMatchObject({
    sdk_version: "3.10.45",
    screen_width: 1920,
    app_version_name: "1.2.3",
    shell: 1,
  });
  logger.updateCommonPackage({ user_id: "" });
  logger.collect("CLICK", "two");
  expect(Object(lastPackage()).common.identity_package).not.toHaveProperty("user_id");
});

// A given code holds only while there is no version name. With a name, the code is its third part,
// so "1.2.3" gives 3 in place of 42, and "2.0" has none.
test.each([
  [{ version_code: 42 }, { version_code: 42 }],
  [
    { version_name: "1.2.3", version_code: 42 },
    { version_name: "1.2.3", version_code: 3 },
  ],
  [{ version_name: "2.0", version_code: 42 }, { version_name: "2.0" }],
])("of the version %j the common part holds %j", (given, held) => {
  const { logger, lastPackage } = start({}, { product_name: "lumora", ...given });
  logger.collect("CLICK", "one");
  const { version_name, version_code } = Object(lastPackage()).common.app_package;
  expect({ version_name, version_code }).toEqual(held);
});

test("a common value that can't be written is left out, and the events still leave", () => {
  const circle: Record<string, unknown> = { one: 1 };
  // JSON.stringify throws on an object that contains itself, and on a bigint such as 1n or 2n.
  circle.self = circle;
  const { logger, lastPackage } = start({}, { product_name: "lumora", experiment: 1n });
  logger.updateCommonPackage({ user_id: 2n, language: "pt", sub_biz: [circle] });
  logger.updateCommonPackage({ h5_extra_attr: circle });
  logger.commonPackage.updateGlobalAttr({ circle, tab: "new" });
  logger.collect("CLICK", "one");
  const { common } = Object(lastPackage());
  expect(common).toMatchObject({ app_package: { language: "pt" }, global_attr: '{"tab":"new"}' });
  expect(common.identity_package).not.toHaveProperty("user_id");
  expect(JSON.parse(common.h5_extra_attr)).toMatchObject({ one: 1 });
  expect(console.warn).toHaveBeenCalledWith('"user_id" can\'t be logged:', expect.any(TypeError));
});

test("a page view begins a visit, and its end tells how long it was", () => {
  const { logger, records } = start();
  logger.collect("PV", "editor", { id: 1 });
  // The same page again stays in the same visit: its parameters are merged and its identity is
  // kept.
  logger.collect("PV", "editor", { tab: 2 });
  vi.advanceTimersByTime(5000);
  logger.collect("PV", { type: "leave" });
  // The first leave has used up the 5000 ms, so a second one measures 0.
  logger.collect("PV", { type: "leave" });
  logger.collect("PV", "home");
  const views = records.map((record) => Object(record.event_package).show_event);
  expect(views.map((view) => [view.action, view.stay_length])).toEqual([
    [1, 0],
    [1, 0],
    [2, 5000],
    [2, 0],
    [1, 0],
  ]);
  const [first, same, , , next] = views.map((view) => view.url_package);
  expect(same).toEqual({ ...first, params: '{"id":1,"tab":2}' });
  expect(next.identity).not.toBe(first.identity);
  // Of all page views of the page, whichever logger reports them.
  const other = start();
  other.logger.collect("PV", "home");
  expect(Object(other.records[0]?.event_package).show_event.first_load).toBe(false);
});

test("sampling and silence keep events back, and say so to nobody", () => {
  const unsampled = start({ sampleRate: 0 });
  unsampled.logger.collect("CLICK", "one");
  // Sampling comes after the listeners: the event is recorded, but no package holds it.
  expect(unsampled.records).toHaveLength(1);
  expect(unsampled.lastPackage()).toBeUndefined();
  unsampled.logger.collect("VANTREL", { name: "monitor" });
  expect(unsampled.packages).toHaveLength(1);

  // The answer "yes" counts as chosen and outweighs the rate of 0. Silence goes further than
  // sampling, as listeners hear nothing either.
  const chosen = start({ sampleRate: 0, sampleRateFn: () => "yes" });
  chosen.logger.silence(true);
  chosen.logger.collect("CLICK", "silent");
  expect(chosen.records).toHaveLength(0);
  chosen.logger.silence(false);
  chosen.logger.collect("CLICK", "heard");
  expect(chosen.lastPackage()).toBeDefined();
});

test("protocol 2 names its members otherwise and wants pages with a name", () => {
  const { logger, records, lastPackage } = start({ proto: "v2" }, { product: 7 });
  // No page name has been set yet, so protocol 2 refuses the event. It is recorded all the same,
  // which is why the accepted one is records[1].
  logger.collect("CLICK", "refused");
  expect(lastPackage()).toBeUndefined();
  expect(console.error).toHaveBeenCalledWith("[error 108]", expect.any(String));
  logger.updateCurrentUrlPackage({ page: "EDITOR" });
  logger.collect("CLICK", "one");
  expect(records[1]?.event_package).toMatchObject({
    click_event: { url_package: { page2: "EDITOR" }, element_package: { action2: "one" } },
  });
  expect(records[1]).not.toHaveProperty("time_zone");
  expect(lastPackage()).toBeDefined();
});

test("plugins come and go with their logger", () => {
  const { logger } = start();
  class Plugin {
    static readonly key = "test";
    destroy = vi.fn();
    beforeUnload = vi.fn();
  }
  logger.plug(Plugin);
  logger.plug(Plugin);
  expect(console.error).toHaveBeenCalledWith("[code 301]", "test 插件重复加载！");
  const plugin = logger.plugins.get("test");
  page.leave();
  expect(plugin?.beforeUnload).toHaveBeenCalledOnce();
  logger.destroy();
  logger.destroy();
  expect(plugin?.destroy).toHaveBeenCalledOnce();
});

test("a host application's bridge tells the device and takes logs", async () => {
  const answers: Record<string, object> = {
    "system.getDeviceInfo": { mod: "Pixel" },
    "system.getAppInfo": { did: "device-1", userId: "u1", appver: "2.1.0" },
    "tool.canIUse": { canUse: true },
  };
  const invoke = vi.fn(async (method: string) => {
    // A method without an answer rejects. setClientLog is such a method, and its failure is logged
    // while its promise still resolves.
    if (!answers[method]) throw new Error("unknown");
    return answers[method];
  });
  Object.assign(page.page, { __pirelBridge__: { invoke }, pirel: { invoke } });
  const { logger } = start();
  // The bridge answers asynchronously, so the id has to be waited for; did becomes device_id and
  // mod becomes model.
  await expect.poll(() => logger.commonPackage.identity_package.device_id).toBe("device-1");
  expect(logger.commonPackage.device_package.model).toBe("Pixel");
  expect(await logger.Utils.pirel?.isSupportBridgeLog()).toBe(true);
  expect(await logger.Utils.pirel?.setClientLog("a", {})).toBeUndefined();
  expect(console.error).toHaveBeenCalledWith(
    "[error 206]",
    "pirel.tool.setClientLog() 报错: unknown",
  );
});
