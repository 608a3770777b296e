import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { LogPackage } from "../../logger/log-package.ts";
import { Sondrel } from "../../logger/sondrel.ts";
import { fillTelemetrySettings } from "../../settings.ts";
import { openFakePage } from "../../testing/fake-page.ts";
import { type CoreConfig, VantrelCore } from "./core.ts";

interface Report {
  service: string;
  data: { key: string; dimension: Record<string, unknown>; value: Record<string, string> }[];
}

let page: ReturnType<typeof openFakePage>;
let reports: Report[];

beforeEach(() => {
  vi.useFakeTimers();
  for (const channel of ["error", "warn"] as const)
    vi.spyOn(console, channel).mockImplementation(() => {});
  page = openFakePage();
  reports = [];
  fillTelemetrySettings({
    productionCollector: "https://logs.example/",
    whiteUserService: undefined,
    whiteUserToken: "a/b/c",
  });
});
afterEach(() => {
  vi.runAllTimers();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

function startLogger(user = "") {
  const sender = ({ data }: LogPackage) => {
    const { common, logs } = Object(data);
    const { value } = logs[0].stat_package.custom_stat_event;
    reports.push({ service: common.service_name, data: JSON.parse(value).data });
  };
  return new Sondrel({ sender }, { product_name: "lumora", user_id: user });
}

const start = (config: Partial<CoreConfig> = {}) =>
  new VantrelCore({ projectId: "test", sondrel: startLogger(), ...config });

const event = (name: string, rate = 1) => ({ name, sample_rate: rate });
const load = { event_name: "vantrel_init" };

test("records leave in a second, those of the page load first", () => {
  const core = start();
  core.collect("event", event("one"), { duration: 12.5 });
  core.collect("load", load, { total: 3 });
  vi.advanceTimersByTime(999);
  expect(reports).toHaveLength(0);
  vi.advanceTimersByTime(1);
  expect(reports).toMatchObject([
    { service: "vantrelSDK", data: [{ key: "load", value: { total: "3" } }] },
    {
      service: "vantrelSDKSupplement",
      data: [
        {
          dimension: { name: "one", sample_rate: 1, other_session_increase_id: 0 },
          value: { duration: "12.5" },
          url_package: { page: "https://lumora.example/editor" },
          project_id: "test",
        },
      ],
    },
  ]);
  for (let index = 0; index < 200; index++) core.collect("event", event("many"));
  expect(reports[2]?.data).toHaveLength(200);
});

test("records that were sent don't leave again when the rest fails", () => {
  const logger = startLogger();
  const core = start({ sondrel: logger });
  const listener = vi.fn().mockReturnValueOnce(undefined);
  listener.mockImplementationOnce(() => {
    throw new Error("A listener's fault");
  });
  logger.on("event", listener);
  core.collect("event", event("one"));
  core.collect("load", load, { total: 3 });
  expect(() => core.flush()).toThrow("A listener's fault");
  core.flush();
  expect(reports).toMatchObject([{ service: "vantrelSDK" }]);
});

test("a record that the service can't use is told of in its place", () => {
  const core = start();
  core.collect("load", { event_name: "fmp", sample_rate: 1 }, { fmp: 10, fmp_time: 0 });
  core.flush();
  expect(reports.flatMap(({ data }) => data)).toMatchObject([
    { key: "event", dimension: { name: "vantrel_log_error", extra_info: expect.any(String) } },
  ]);
  expect(console.error).toHaveBeenCalledWith("Vantrel:", "107", "key: load");
});

test("records wait for their logger, and each arrives once", () => {
  const core = new VantrelCore({ projectId: "test" });
  core.collect("event", event("early"));
  vi.advanceTimersByTime(5000);
  void core.bindSondrel(startLogger());
  void core.bindSondrel(startLogger());
  core.collect("event", event("late"));
  vi.runAllTimers();
  expect(reports.flatMap(({ data }) => data.map(({ dimension }) => dimension.name))).toEqual([
    "early",
    "late",
  ]);
});

test.each([
  { drawn: 0.4, sampling: 1, rate: 0.5, isSent: true },
  { drawn: 0.6, sampling: 1, rate: 0.5, isSent: false },
  { drawn: 0.6, sampling: 0.5, rate: 0.5, isSent: false },
])("a page that draws $drawn sends at $rate: $isSent", ({ drawn, sampling, rate, isSent }) => {
  vi.spyOn(Math, "random").mockReturnValue(drawn);
  const core = start({ sampling });
  for (let index = 0; index < 3; index++) core.collect("event", event("one", rate));
  core.flush();
  expect(reports.flatMap(({ data }) => data)).toHaveLength(isSent ? 3 : 0);
  expect(core.preStoredLogQueue).toHaveLength(0);
});

test.each([
  { answer: { code: 0, data: true }, names: ["rare"] },
  { answer: { code: 0, data: false }, names: [] },
  { answer: undefined, names: [] },
])("the records of a white user are all kept: $answer", async ({ answer, names }) => {
  fillTelemetrySettings({ whiteUserService: "https://monitor.example" });
  const ask = vi.fn(async () => Response.json(answer));
  vi.stubGlobal("fetch", answer ? ask : vi.fn(() => new Promise(() => {})));
  const core = start({ sampling: 0, sondrel: startLogger("a+b&c@example.org") });
  core.collect("event", event("rare"));
  await vi.advanceTimersByTimeAsync(1000);
  expect(reports.flatMap(({ data }) => data.map(({ dimension }) => dimension.name))).toEqual(names);
  expect(vi.mocked(fetch)).toHaveBeenCalledWith(
    "https://monitor.example/dp/platform/da/vantrel/api/uid/a/b/c?uid=a%2Bb%26c%40example.org",
  );
});

test("records of one page don't leave with those of the next", () => {
  const logger = startLogger();
  const core = start({ sondrel: logger });
  core.setCommonDimension("happen_stage", "during_fmp");
  core.collect("event", event("old"));
  logger.updateReferUrlPackage();
  logger.updateCurrentUrlPackage("https://lumora.example/home");
  core.collect("event", { ...event("new"), happen_stage: "own" });
  expect(reports).toHaveLength(1);
  core.flush();
  const editor = { page: "https://lumora.example/editor" };
  const home = { page: "https://lumora.example/home" };
  expect(reports.map(({ data }) => data[0])).toMatchObject([
    { dimension: { happen_stage: "during_fmp" }, url_package: editor },
    { dimension: { happen_stage: "own" }, url_package: home, refer_url_package: editor },
  ]);
});

test("what waits when the page is left goes by beacon", () => {
  const logger = new Sondrel({}, { product_name: "lumora" });
  Object.assign(page.page, { onpagehide: null });
  const core = start({ sondrel: logger });
  core.collect("event", event("last"));
  page.leave();
  expect(page.beacons.map(({ url }) => url)).toEqual([
    "https://logs.example/rest/wd/common/log/collect/vantrel?v=3.10.45&qpn=lumora",
  ]);
});

test("a host application takes the records and pushes its own rates", async () => {
  const invoke = vi.fn(async (_method: string, _params?: unknown) => ({}));
  const bridge = {
    invoke,
    invokeCallback(_space: string, _method: string, _params: string, callback: string) {
      Reflect.get(page.page, callback)({ result: 1, canUse: true });
    },
  };
  const hostFunctions = { updatePirelSampleRateWithParams: vi.fn() };
  Object.assign(page.page, { __pirelBridge__: bridge, pirel: bridge }, hostFunctions);
  vi.spyOn(console, "log").mockImplementation(() => {});
  const core = start();
  void core.bindSondrel(startLogger());
  expect(console.warn).toHaveBeenCalledWith("Vantrel:", "122");
  core.collect("load", load, { total: 3 });
  core.collect("event", event("one"));
  await expect.poll(() => core.sondrel).toBeDefined();
  const sent = invoke.mock.calls.filter(([method]) => /send/.test(method));
  expect(sent).toMatchObject([
    ["tool.sendSummarizedLog", { key: "h5_load", data: { key: "load" } }],
    ["tool.sendVantrelLog", { data: [{ dimension: { name: "one" } }] }],
  ]);
  Reflect.get(page.page, "updatePirelSampleRateWithParams")('{"load":0.5,"extra":{"api":0.2}}');
  expect(core.sampleData).toMatchObject({ isHit: true, core: 0.5, api: 0.2 });
  expect(hostFunctions.updatePirelSampleRateWithParams).toHaveBeenCalledOnce();
  expect(reports).toHaveLength(0);
});
