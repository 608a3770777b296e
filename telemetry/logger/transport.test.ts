/*
 * Runs real loggers on a fake page with fake timers, and checks when records leave, how they are
 * grouped, and which are retried, dropped, masked or redirected. A test usually builds a logger
 * with `start`, reports through it or through `send`, then answers the recorded request and looks
 * at what follows. Requests collect in `FakeRequest.sent` and beacons on the page object, so the
 * counts in the tests are totals since the page was opened.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { fillTelemetrySettings } from "../settings.ts";
import { FakeRequest, openFakePage } from "../testing/fake-page.ts";
import type { LogConfig } from "./log-config.ts";
import { Sondrel } from "./sondrel.ts";

let page: ReturnType<typeof openFakePage>;

beforeEach(() => {
  vi.useFakeTimers();
  // Keeps the expected messages out of the test output; one test also reads the recorded calls.
  vi.spyOn(console, "error").mockImplementation(() => {});
  vi.spyOn(console, "log").mockImplementation(() => {});
  page = openFakePage();
  fillTelemetrySettings({
    productionCollector: "https://logs.example/",
    protocol2Collectors: ["https://old.example/"],
    captureServer: "https://capture.example",
    secretQueryNames: ["read", "email"],
  });
});
afterEach(() => {
  // Lets waiting batches and flag resets, such as the one 2000 ms after a leaving, run out while
  // the timers are still fake.
  vi.runAllTimers();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/**
 * `common` is spread last, so a test can replace the product or empty the user id.
 */
const start = (config: LogConfig = {}, common = {}) =>
  new Sondrel(config, { product_name: "lumora", user_id: "ann@example.org", ...common });

const sent = () => FakeRequest.sent;
const last = () => {
  const request = sent().at(-1);
  if (!request) throw new Error("Nothing was sent.");
  return request;
};
/**
 * Searches the record's JSON text for its first action, so it needn't know where each event type
 * keeps it. A record without one gives undefined.
 */
const namesIn = (data: { logs: { event_package?: unknown }[] }) =>
  data.logs.map((log) => /"action":"(\w+)"/.exec(JSON.stringify(log))?.[1]);

/** Reports events and answers the package that they make. */
function send(logger: Sondrel, ...names: string[]) {
  for (const name of names) logger.collect("CLICK", name);
  // Spares the quiet second; the request returned is still unanswered, so the caller chooses its
  // outcome.
  logger.flush();
  return last();
}

test("events leave together, after a quiet second or as soon as fifty wait", () => {
  const logger = start();
  for (let click = 0; click < 49; click++) {
    logger.collect("CLICK", `c${click}`);
    // Each event restarts the 1000 ms wait after only 900 ms, so nothing leaves. The 100 ms after
    // the loop complete the wait of the last one, and all 49 go together.
    vi.advanceTimersByTime(900);
  }
  expect(sent()).toHaveLength(0);
  vi.advanceTimersByTime(100);
  expect(sent()).toHaveLength(1);
  expect(last().data.logs).toHaveLength(49);
  expect(last()).toMatchObject({
    url: "https://logs.example/rest/wd/common/log/collect/misc2?v=3.10.45&qpn=lumora",
    headers: { "Content-Type": "text/plain;charset=UTF-8" },
    timeout: 30_000,
  });
  // 1000 events make 20 full packages of 50, and with the first one that is 21. The timer still
  // left from the last batch finds an empty queue and sends nothing.
  for (let click = 0; click < 1000; click++) logger.collect("CLICK", "burst");
  vi.runAllTimers();
  expect(sent()).toHaveLength(21);
});

test("an immediate event takes along what waits, once its task is over", async () => {
  const logger = start();
  logger.collect("CLICK", "waiting");
  logger.sendImmediately("CLICK", "urgent");
  expect(sent()).toHaveLength(0);
  // Lets the queued microtask run; the fake clock hasn't moved, so the batch timer can't be what
  // sent the package.
  await Promise.resolve();
  expect(namesIn(last().data)).toEqual(["waiting", "urgent"]);
  // The timer of "waiting" still fires, but its event has already gone.
  vi.runAllTimers();
  expect(sent()).toHaveLength(1);
});

test.each([
  { name: "a refusal", answer: (r: FakeRequest) => r.answer({ result: 2, error_msg: "full" }) },
  { name: "a status", answer: (r: FakeRequest) => r.answer({ result: 1 }, 503) },
  { name: "nonsense", answer: (r: FakeRequest) => r.answer("<html>") },
  { name: "no answer", answer: (r: FakeRequest) => r.fail() },
])("after $name the events come once more with the next success", async ({ answer }) => {
  // Request 1 is "lost" and fails, request 2 is "next" and succeeds, which brings "lost" back as
  // request 3. That one fails too and is given up, so "later" makes only request 4.
  const logger = start();
  await answer(send(logger, "lost"));
  await send(logger, "next").answer();
  expect(sent()).toHaveLength(3);
  expect(namesIn(last().data)).toEqual(["lost"]);
  await answer(last());
  await send(logger, "later").answer();
  expect(sent()).toHaveLength(4);
});

test("no more than five failed packages of a hundred events are kept", async () => {
  const logger = start();
  const fail = async (events: number, user: string) => {
    logger.updateCommonPackage({ user_id: user });
    // The events are named after their user, so the check at the end can compare a package's
    // events with its common part.
    const names = Array.from({ length: events }, () => user);
    await send(logger, ...names).fail();
  };
  // Six users make six failed packages; the limit of five pushes out the oldest, that of "u0".
  for (const user of ["u0", "u1", "u2", "u3", "u4", "u5"]) await fail(1, user);
  // Same user and common fields, so these join the package that already failed: 1 + 40 + 49 = 90,
  // still within 100. Both counts stay below 50, where a batch would leave before `send` flushes
  // it.
  await fail(40, "u5");
  await fail(49, "u5");
  logger.updateCommonPackage({ user_id: "u6" });
  expect(logger.logger.errorQueue.map(({ data }) => "logs" in data && data.logs.length)).toEqual([
    90, 1, 1, 1, 1,
  ]);
  // The first request after this count is "next" itself; the slice skips it and keeps the repeated
  // ones.
  const before = sent().length;
  await send(logger, "next").answer();
  const again = sent().slice(before + 1);
  // Each still belongs to the user under whom it failed.
  for (const { data } of again)
    expect(namesIn(data)).toContain(data.common.identity_package.user_id);
  expect(again).toHaveLength(5);
});

test("what waits when the page is left goes by beacon, once", () => {
  const logger = start();
  logger.collect("CLICK", "waiting");
  page.leave();
  // No time has passed since the leaving, so the transport is still draining and this event gets a
  // beacon of its own.
  logger.collect("CLICK", "late");
  expect(page.beacons.map(({ data }) => namesIn(data))).toEqual([["waiting"], ["late"]]);
  vi.runAllTimers();
  expect(sent()).toHaveLength(0);
});

test("an event with a callback leaves alone and tells its outcome", async () => {
  const logger = start();
  const callback = vi.fn();
  logger.collect("CLICK", "waiting");
  // A callback sends its event by itself at once, while "waiting" stays in the queue.
  logger.collect("CLICK", { action: "alone", callback });
  expect(namesIn(last().data)).toEqual(["alone"]);
  await last().answer({ result: 3 });
  expect(callback).toHaveBeenCalledWith("result is 3");
});

test("a package that can't be written fails at its sender", () => {
  const completion = vi.fn();
  // JSON has no form for a BigInt, so writing this package throws a TypeError. It must reach the
  // completion, not the caller.
  start().sendPackage({ url: "https://logs.example/", data: { size: 1n } }, completion);
  expect(completion).toHaveBeenCalledWith(expect.any(TypeError));
});

test("compressed packages count like others, and go out plain when the script fails", async () => {
  // The first call succeeds with an answer as text; from the second on it reports a failure and
  // returns nothing.
  const sendData = vi.fn(async (_: unknown, onFailure: (error: unknown) => void) => {
    if (sendData.mock.calls.length > 1) onFailure(new Error("full"));
    return sendData.mock.calls.length > 1 ? undefined : '{"result":1}';
  });
  vi.stubGlobal("Worker", class {});
  const before = vi.fn();
  vi.stubGlobal("document", { querySelector: () => ({ before }), createElement: () => ({}) });
  const compressionScript = { address: "https://content.example/gzip.js", integrity: "sha384-x" };
  // Set only while the logger is being built, so the script insertion checked below comes from the
  // constructor.
  fillTelemetrySettings({ compressionScript });
  const logger = start();
  fillTelemetrySettings({ compressionScript: undefined });
  expect(before).toHaveBeenCalledWith(
    expect.objectContaining({ src: compressionScript.address, integrity: "sha384-x" }),
  );
  Sondrel.Logger.Gzipper = { sendData };
  const callback = vi.fn();
  logger.collect("CLICK", { action: "small", callback });
  await expect.poll(() => callback).toHaveBeenCalledWith(undefined);
  // The compressed package went through `sendData`, so no plain request was made for it.
  expect(sent()).toHaveLength(0);
  // The mock reports its failure before its first pause, so the plain request is already there
  // when `collect` returns.
  logger.collect("CLICK", { action: "plain", callback });
  expect(sent().map(({ data }) => namesIn(data))).toEqual([["plain"]]);
  // The compressor is a static member and would otherwise stay for the tests that follow.
  Sondrel.Logger.Gzipper = undefined;
});

test("the first answer of a page may pause a product, also for later pages", async () => {
  const first = start();
  await send(first, "first").answer({ result: 1, expireSeconds: 3600 });
  first.collect("CLICK", "dropped");
  const later = start();
  vi.advanceTimersByTime(1);
  await Promise.resolve();
  later.collect("VANTREL", { name: "dropped too" });
  vi.advanceTimersByTime(2000);
  expect(sent()).toHaveLength(1);
  // Together with the 2001 ms already passed this exceeds the 3600 seconds of the pause, so
  // sending is possible again.
  vi.advanceTimersByTime(3_600_000);
  await send(later, "next").answer({ result: 1 });
  // Not the first answer of this page any more, so its `expireSeconds` is ignored and "third"
  // still leaves: "first", "next", "second" and "third" make four.
  await send(later, "second").answer({ result: 1, expireSeconds: 3600 });
  send(later, "third");
  expect(sent()).toHaveLength(4);
});

test("nothing is asked of a collector that isn't set", () => {
  fillTelemetrySettings({ productionCollector: undefined, protocol2Collectors: [] });
  const logger = start();
  logger.collect("CLICK", "nowhere");
  logger.collect("VANTREL", { name: "nowhere" });
  vi.runAllTimers();
  // Protocol 2 has collectors of its own, so it is tried separately.
  start({ proto: "v2" }, { product: 7 }).collect("CLICK", "nowhere");
  vi.runAllTimers();
  page.leave();
  expect([...sent(), ...page.beacons]).toEqual([]);
});

test("the monitor's records are dropped where only protocol 2 has a collector", () => {
  fillTelemetrySettings({ productionCollector: undefined });
  const logger = start({ proto: "v2" }, { product: 7 });
  logger.collect("CLICK", "known");
  logger.collect("VANTREL", { name: "nowhere" });
  vi.runAllTimers();
  expect(sent().map(({ url }) => new URL(url).host)).toEqual(["old.example"]);
});

test("no address in a package opens a file or names a person", async () => {
  // `read` is one of the secret names from the setup. Below, the address stands once as it is and
  // once encoded inside another address, so masking has to reach both.
  const film = "https://files.example/a.mp4?x=1&read=SeCrEt&y=2";
  const logger = start({}, { user_id: "" });
  logger.collect("CUSTOM", "download", {
    film,
    page: `https://l.example/?to=${encodeURIComponent(film)}`,
  });
  logger.updateReferUrlPackage("https://l.example/questions?email=ann%40example.org&step=2");
  logger.collect("CLICK", "film", { film });
  logger.flush();
  // The failure makes the logger print, so the console output is checked along with the body.
  await last().fail();
  const printed = JSON.stringify(vi.mocked(console.error).mock.calls);
  for (const text of [last().body, printed]) {
    expect(text).not.toMatch(/SeCrEt|ann/);
    // The harmless parameter must survive, which shows that only the secret value is masked and
    // not the whole address.
    expect(text).toContain("y=2");
  }
  expect(last().data.logs[1].event_package.task_event.refer_url_package.params).toBe(
    '{"email":"***","step":"2"}',
  );
});

test("protocol 2 packs each record with its own common part", () => {
  // Switched off so that a page named by a web address wouldn't be refused under protocol 2.
  const logger = start({ proto: "v2", forbidV2HttpUrlPage: false }, { product: 7 });
  logger.collect("CLICK", "one");
  logger.collect("VANTREL", { name: "monitor" });
  vi.runAllTimers();
  // The monitor's record isn't queued, so it leaves before the click that was reported first.
  const [monitor, clicks] = sent();
  expect(monitor?.url).toContain("logs.example/rest/wd/common/log/collect/vantrel?v=3.10.45&qpn=7");
  expect(clicks?.url).toBe("https://old.example/rest/kd/log/collect?v=3.10.45&qpn=7&_json=1&biz=");
  expect(clicks?.data.log.event).toMatchObject([
    {
      event_package: { click_event: { element_package: { action2: "one" } } },
      common_package: {
        app_package: { product: 7 },
        additional_seq_id_package: { channel: 3, custom_type: "clickEvent" },
      },
    },
  ]);
});

test("a broken switch in the address is ignored", () => {
  // Three ways to break it: a lone surrogate, which is valid JSON but can't be encoded into an
  // address; a cut-off percent sequence; and a single brace that isn't complete JSON.
  const half = capture("https://capture.example").replace("s%201", "%5Cud800");
  for (const broken of [half, "%E0%A4", "%7B"]) {
    page = openFakePage({ address: `https://lumora.example/?sondrelSwitch=${broken}` });
    send(start(), "event");
    expect(last().url).toContain("https://logs.example/");
  }
});

/**
 * The space in the default id shows that it is encoded again for the path, as "s%201".
 */
const capture = (reportHost: string, loggerSessionId = "s 1") =>
  encodeURIComponent(JSON.stringify({ loggerSessionId, reportHost }));

// Only the exact origin counts: a longer host name, another host after an @ and plain http all
// leave the logs with the usual collector.
test.each([
  ["https://capture.example", "https://capture.example/s%201/rest/wd/common/log/collect/misc2"],
  ["https://capture.example.evil.example", "https://logs.example/"],
  ["https://capture.example@evil.example", "https://logs.example/"],
  ["http://capture.example", "https://logs.example/"],
])("a link may send the logs to a known capture server only: %s", (host, expected) => {
  page = openFakePage({ address: `https://lumora.example/?sondrelSwitch=${capture(host)}` });
  send(start(), "event");
  expect(last().url).toContain(expected);
  // An accepted switch makes two requests for one event, the last of them to the capture server.
  expect(sent()).toHaveLength(expected.includes("capture") ? 2 : 1);
  // The switch is stored for the session only when it was accepted.
  expect(page.sessionStorage.getItem("sondrel_switch") !== null).toBe(sent().length === 2);
});
