import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { LogPackage } from "../logger/log-package.ts";
import { Sondrel } from "../logger/sondrel.ts";
import { hookFetch } from "./hooks/fetch.ts";
import { parseServerTiming } from "./hooks/server-timing.ts";
import { hookXmlHttpRequest } from "./hooks/xhr.ts";
import { Vantrel, type VantrelOptions } from "./vantrel.ts";

// The real ones wait for a page that was never hidden, which a test's page may have been.
vi.mock("web-vitals", () => ({
  onFCP: (onReport: (vital: object) => void) => onReport({ name: "FCP", value: 12 }),
}));

interface Sent {
  key: string;
  dimension: Record<string, unknown>;
  value: Record<string, string>;
}

const page = { fetch: window.fetch, XMLHttpRequest: window.XMLHttpRequest };
/** Served as it is, by the server of these tests. */
const file = "/package.json";
let monitor: Vantrel | undefined;
let records: Sent[];

beforeEach(() => {
  records = [];
  for (const channel of ["error", "warn"] as const)
    vi.spyOn(console, channel).mockImplementation(() => {});
});
afterEach(() => {
  monitor?.destroy();
  monitor = undefined;
  vi.restoreAllMocks();
  expect({ fetch, XMLHttpRequest }).toEqual(page);
});

function start(options: Partial<VantrelOptions> = {}) {
  // A monitor of an earlier test still sends what waits for its timing.
  const ownRecords = records;
  const sender = ({ data }: LogPackage) => {
    const [log] = Object(data).logs;
    ownRecords.push(...JSON.parse(log.stat_package.custom_stat_event.value).data);
  };
  const sondrel = new Sondrel({ sender }, { product_name: "test" });
  monitor = new Vantrel({ projectId: "test", sondrel, resourceSampling: 1, ...options });
  return monitor;
}

/** The records of a kind, once there are so many. */
const recorded = (key: string, count = 1) =>
  vi.waitFor(
    () => {
      monitor?.core.flush();
      const found = records.filter((record) => record.key === key);
      expect(found.length).toBeGreaterThanOrEqual(count);
      return found;
    },
    { timeout: 10_000 },
  );

const ask = (address: string, prepare?: (request: XMLHttpRequest) => void) =>
  new Promise<XMLHttpRequest>((resolve) => {
    const request = new XMLHttpRequest();
    request.open("GET", address);
    prepare?.(request);
    request.onloadend = () => resolve(request);
    request.send();
  });

test("hooked requests are as before for the page", async () => {
  const before = vi.fn();
  const after = vi.fn();
  const unhook = [hookXmlHttpRequest(before, after), hookFetch(before, after)];
  const request = await ask(file, (request) => {
    request.timeout = 5000; // Refused for a synchronous one.
    request.getAllResponseHeaders = () => "Empty: \r\nContent-Length: 7\r\n";
  });
  expect(after.mock.lastCall?.[1].headers).toEqual({ empty: "", "content-length": "7" });
  expect(request).toBeInstanceOf(XMLHttpRequest);
  expect(XMLHttpRequest.DONE).toBe(4);
  expect(JSON.parse(request.responseText).name).toBe("lumora");
  expect(await (await fetch(file)).json()).toMatchObject({ name: "lumora" });
  // Used again, the object reports nothing: nobody would hear of the end.
  await new Promise((resolve) => {
    request.onload = resolve;
    request.open("GET", file);
    request.send();
  });

  const failure = fetch("http://localhost:1/").catch((error: unknown) => error);
  expect(await failure).toBeInstanceOf(TypeError);
  await expect(fetch("http://[")).rejects.toThrow(TypeError);
  for (const remove of unhook) if (remove) remove();

  expect(before).toHaveBeenCalledTimes(3);
  expect(after.mock.calls).toMatchObject([
    [
      { method: "GET", error_occurred: false },
      { status: 200, data: request.responseText },
    ],
    [
      { _config: "", error_occurred: false },
      { status: 200, data: request.responseText },
    ],
    [{ error_occurred: true, log_entity: [{}] }, { status: 0 }, await failure],
  ]);
});

test("a request goes out with the page's own headers and body, and the trace header", async () => {
  const sent = vi.fn(async (_: unknown, options?: RequestInit) => new Response(options?.body));
  window.fetch = sent;
  start({ enableTracemark: true, tracemarkServiceName: "api", tracemarkBizName: "test" });
  // A stream can be read once only.
  const body = new Blob(["film"]).stream();
  const answer = await fetch("/upload", { method: "POST", headers: [["x-own", "1"]], body });
  monitor?.destroy();
  window.fetch = page.fetch;

  expect(await answer.text()).toBe("film");
  const headers = new Headers(sent.mock.calls[0]?.[1]?.headers);
  expect(headers.get("x-own")).toBe("1");
  const [version, trace = "", , , service] = headers.get("tracemark-str")?.split("|") ?? [];
  expect([version, service, atob(trace).split(".")[1]]).toEqual(["3", "api", "658073"]);
});

test("each request is one record, with its own timing", async () => {
  start({ APIHook: () => ({ response_msg: "x".repeat(150) }) });
  await fetch("/absent.json", { signal: AbortSignal.abort() }).catch(() => {});
  await fetch(`${file}?a=1`);
  await ask(`${file}?b=2`);
  await fetch(URL.createObjectURL(new Blob(["{}"], { type: "application/json" })));
  /** By their addresses: what earlier tests have left in the page may ask for something too. */
  const found = () => {
    monitor?.core.flush();
    return ["absent", "a=1", "b=2", "blob:"].map((part) =>
      records.filter(({ dimension }) => String(dimension.api).includes(part)),
    );
  };
  const oneEach = Array(4).fill([expect.anything()]);
  await expect.poll(found).toEqual(oneEach);
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(found()).toEqual(oneEach);
  const [[aborted], [fetched], [asked], [local]] = found();
  expect(aborted).toMatchObject({ dimension: { status: 0, custom_failed: true } });
  for (const record of [fetched, asked]) {
    expect(record).toMatchObject({
      dimension: { status: 200, protocol: expect.any(String), response_msg: `"${"x".repeat(99)}` },
    });
    expect(Number(record?.value.total)).toBeGreaterThan(0);
    expect(JSON.stringify(record)).not.toContain("dependencies");
  }
  expect(local?.value).not.toHaveProperty("total");
});

test("a picture that fails and an error that is thrown are told apart", async () => {
  start();
  const image = document.createElement("img");
  image.className = "avatar small";
  image.src = "/absent.png";
  document.body.append(image);
  window.dispatchEvent(new ErrorEvent("error", { message: "Script error." }));
  window.dispatchEvent(new ErrorEvent("error", { message: "Script error." }));
  monitor?.captureException("oops");
  monitor?.captureException({ reason: "full", stack: "at save" });
  const [uncaught, captured, thrown, ...more] = await recorded("error", 3);
  expect(uncaught?.dimension).toMatchObject({
    error_cons_type: "CrossOriginError",
    msg: "Global Uncaught Exception - message: Script error.",
  });
  expect(captured?.dimension.msg).toBe("Captured Exception - value: oops");
  expect(thrown?.dimension).toMatchObject({ error_cons_type: "object", stack: "at save" });
  expect(more).toHaveLength(0);
  await expect
    .poll(async () => (await recorded("resource")).filter(({ dimension }) => dimension.failed))
    .toMatchObject([{ dimension: { file: image.src, res_path: "IMG.avatar.small,BODY,HTML" } }]);
  image.remove();
});

test("the page load is recorded, and its first meaningful paint once", async () => {
  start({ mainApi: "package" });
  monitor?.fmp({ timestamp: 1 });
  monitor?.fmp();
  monitor?.fmp();
  for (const stage of ["a", "b", "b", "c", "d"]) monitor?.customStage(stage);
  await fetch(file);
  const loads = await recorded("load", 6);
  expect(
    loads.map(({ dimension }) => dimension.custom_metric_name ?? dimension.event_name),
  ).toEqual(["vantrel_init", "h5_load", "fmp", "a", "b", "c"]);
  expect(Number(loads[2]?.value.fmp)).toBeGreaterThan(0);
  const [event] = await recorded("event");
  expect(event?.dimension).toMatchObject({ name: "vantrel_error", message: "【210】fmp" });
});

test("named events follow their own rates", async () => {
  start({ eventNameSample: { never: 0, always: 1 } });
  monitor?.event({ name: "never" });
  monitor?.event({ name: "always", extra_info: { a: 1 } }, { duration: 2 });
  monitor?.action.start({ name: "upload" });
  expect(() => monitor?.event({})).toThrow("vantrel error 402");
  expect(() => monitor?.event({ name: "a" }, { duration: -1 })).toThrow("vantrel error 404");
  expect(() => monitor?.action.end({ name: "a", extra_info: "text" })).toThrow("406");
  const events = await recorded("event", 2);
  expect(events.map(({ dimension }) => [dimension.name, dimension.extra_info])).toEqual([
    ["always", '{"a":1}'],
    ["upload", undefined],
  ]);
});

test("what an early script kept is replayed once", async () => {
  const queue = [
    { key: "event", dimension: { name: "early" } },
    { key: "error", data: new Error("before") },
    { key: "other" },
  ];
  Object.assign(window, {
    __vantrelSeedStore__: { projectId: "test", vantrel_init_time: 5, queue },
  });
  start();
  monitor?.destroy();
  start();
  Reflect.deleteProperty(window, "__vantrelSeedStore__");
  expect((await recorded("event")).map(({ dimension }) => dimension.name)).toEqual(["early"]);
  expect((await recorded("error")).map(({ dimension }) => dimension.msg)).toEqual(["before"]);
  const loads = await recorded("load");
  expect(loads[0]?.dimension.event_name).toBe("h5_load");
});

test("a web vital is measured when it is asked for", async () => {
  start({ fcp: true });
  const [record] = await recorded("event");
  expect(record).toMatchObject({ dimension: { name: "fcp" }, value: { duration: "12" } });
});

test.each([
  ["cdn-cache;desc=HIT", [{ name: "cdn-cache", description: "HIT" }]],
  [
    "edge;dur=12.5;dur=3, total ; dur=1.2; unit=sec",
    [
      { name: "edge", duration: 12.5 },
      { name: "total", duration: 1200 },
    ],
  ],
  ['a;desc="x \\"y\\", z";n=1', [{ name: "a", description: 'x "y", z', n: "1" }]],
  ["", undefined],
])('the header "%s" is read', (header, metrics) => {
  expect(parseServerTiming(header)).toEqual(metrics);
});
