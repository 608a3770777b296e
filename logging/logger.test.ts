import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Logger, LogLevel, replayWorkerLog, VeskLocalStorage } from "./index.ts";
import { WorkerLogSink } from "./worker-log.ts";

const stored = new Map<string, string>();

beforeEach(() => {
  stored.clear();
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  });
  vi.spyOn(console, "log").mockImplementation(() => {});
  vi.spyOn(console, "error").mockImplementation(() => {});
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

function writeAllLevels(logger: Logger) {
  const lines: string[] = [];
  const add = (head: unknown) => lines.push(String(head));
  logger.setOutput({ e: add, w: add, i: add, d: add, v: add });
  for (const level of ["e", "w", "i", "d", "v"] as const) logger[level]("tag");
  return lines.map((line) => line[0]).join("");
}

test.each([
  [LogLevel.NONE, ""],
  [LogLevel.WARN, "EW"],
  [LogLevel.VERBOSE, "EWIDV"],
])("level %s writes the lines %j", (level, letters) => {
  expect(writeAllLevels(new Logger().setLevel(level))).toBe(letters);
});

test("a line names its logger, its id at that moment, its thread and its class", () => {
  let id = 3;
  const logger = new Logger("mux").setName("vesk-k").setId(() => id++);
  const sink = vi.fn(() => {
    throw new Error("a failing sink is ignored");
  });
  logger.setOutput({ e: sink, w: sink, i: sink, d: sink, v: sink });
  class Remuxer {}
  logger.e(new Remuxer(), 1, "two");
  logger.e("plain");
  expect(sink.mock.calls).toEqual([
    ["E|vesk-k[3][mux]::Remuxer", 1, "two"],
    ["E|vesk-k[4][mux]::plain"],
  ]);
});

test.each([
  ["blob:https://app/1f2e3d-77", "mux", "[mux-1f2e3d]"],
  ["blob:https://app/1f2e3d-77", undefined, "[1f2e3d]"],
  ["blob:https://app/plain", "mux", "[main]"],
  ["https://app/1f2e3d-77", "mux", "[mux]"],
])("a thread at %s named %s logs as %s", (href, name, label) => {
  vi.stubGlobal("location", { href, protocol: new URL(href).protocol });
  new Logger(name).e("tag");
  expect(vi.mocked(console.error).mock.calls[0]?.[0]).toContain(label);
});

test("the page address decides the level, then the value stored in the last 7 days", () => {
  const key = "vesk-kernel-log";
  const at = (href: string) => vi.stubGlobal("location", { href, protocol: "https:" });
  vi.useFakeTimers();
  new VeskLocalStorage().write(key, "d");
  at("https://app/?vesk-kernel-log=v");
  expect(Logger.loadLogLevel(key)).toBe("v");
  at("https://app/?vesk-kernel-log=x");
  expect(Logger.loadLogLevel(key)).toBe("d");
  vi.advanceTimersByTime(8 * 24 * 60 * 60 * 1000);
  expect(Logger.loadLogLevel(key)).toBeUndefined();
  expect(Logger.loadLogLevel(key, false)).toBe("d");
  stored.set(key, "{broken");
  expect(Logger.loadLogLevel(key)).toBeUndefined();
});

test("a worker's line reaches the logger of the page's host", () => {
  const host = { e: vi.fn(), w: vi.fn(), i: vi.fn(), d: vi.fn(), v: vi.fn() };
  const scope = {
    postMessage: ({ data }: Parameters<WorkerLogSink["scope"]["postMessage"]>[0]) =>
      replayWorkerLog(host, structuredClone(data)),
  };
  const sink = new WorkerLogSink(scope);
  sink.i("remuxer", 1, { a: 2 });
  sink.i("remuxer", { a: 2, method() {} });
  expect(host.i.mock.calls).toEqual([
    ["remuxer", 1, { a: 2 }],
    ["remuxer", '{"a":2}'],
  ]);
});
