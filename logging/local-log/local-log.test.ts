import { setImmediate as nextTurn } from "node:timers/promises";
import { IDBFactory, IDBKeyRange } from "fake-indexeddb";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { type LocalLogOptions, VeskVideoLocalLog } from "./local-log.ts";

let logs: VeskVideoLocalLog[] = [];

// Never restored: the database answers a log's last tasks after its test has ended.
vi.spyOn(console, "log").mockImplementation(() => {});
vi.spyOn(console, "error").mockImplementation(() => {});

beforeEach(() => {
  vi.stubGlobal("indexedDB", new IDBFactory());
  vi.stubGlobal("IDBKeyRange", IDBKeyRange);
});
afterEach(() => {
  for (const log of logs) log.destroy();
  logs = [];
  vi.unstubAllGlobals();
});

function openLog(options?: Partial<LocalLogOptions>) {
  const log = new VeskVideoLocalLog(options);
  logs.push(log);
  return log;
}

/** What was added by the test, without the package's own lines. */
async function ownLines(log: VeskVideoLocalLog) {
  const text = await log.exportLog();
  return text.split("\n").flatMap((line) => /\|mine\|(.*)/.exec(line)?.[1] ?? []);
}

test("lines outlive their page, in order, stored or not", async () => {
  const first = openLog();
  for (let i = 0; i < 30; i++) first.addLog("mine", i, { i }, null);
  const numbers = Array.from({ length: 30 }, (_, i) => `${i} {"i":${i}} null `);
  expect(await ownLines(first)).toEqual(numbers);

  const second = openLog();
  const kept = await ownLines(second);
  expect(kept.length).toBeGreaterThan(10);
  expect(kept).toEqual(numbers.slice(0, kept.length));
});

test("a line never throws and never grows beyond its limit", async () => {
  const log = openLog({ maxLogLen: 200 });
  const cycle: { self?: unknown } = {};
  cycle.self = cycle;
  log.addLog("mine", cycle, 12n, Symbol("s"), Object.create(null), [3n]);
  log.addLog("mine", "x".repeat(9000));
  const [odd, long] = await ownLines(log);
  expect(odd).toBe("[object Object] 12 Symbol(s) {} 3 ");
  expect(long?.length).toBeLessThan(200);
});

test("a full store loses its older half", async () => {
  const log = openLog({ idbMaxDataCount: 20, idbMaxFoldLog: 1 });
  for (let i = 0; i < 60; i++) {
    log.addLog("mine", i);
    await log.exportLog();
  }
  const kept = (await ownLines(log)).map(Number);
  expect(kept.at(-1)).toBe(59);
  expect(kept.length).toBeLessThan(20);
});

test("logs that share a full store, as those of two windows do, halve it once", async () => {
  const first = openLog({ idbMaxFoldLog: 1 });
  for (let i = 0; i < 1000; i++) first.addLog("mine", i);
  await first.exportLog();
  // One of them counts while another deletes.
  for (let turn = 0; turn < 40; turn++) {
    openLog({ idbMaxDataCount: 1000 });
    await nextTurn();
  }
  const kept = (await ownLines(first)).map(Number);
  expect(kept.at(-1)).toBe(999);
  expect(kept.length).toBeGreaterThan(400);
  expect(kept.length).toBeLessThan(600);
});

test("the last lines before its end are kept", async () => {
  const first = openLog();
  await first.exportLog();
  first.addLog("mine", "last words");
  first.destroy();
  expect(await ownLines(openLog())).toEqual(["last words "]);
});

test("a database that the browser closed is opened again", async () => {
  const open = vi.spyOn(indexedDB, "open");
  const log = openLog();
  await log.exportLog();
  const database: IDBDatabase = open.mock.results[0]?.value.result;
  database.close();
  database.onclose?.(new Event("close"));
  for (let i = 0; i < 30; i++) log.addLog("mine", i);
  expect(await ownLines(log)).toHaveLength(30);
});

test("without a usable database the newest 1000 lines stay in memory", async () => {
  vi.stubGlobal("indexedDB", {
    open: () => {
      throw new Error("refused");
    },
  });
  const log = openLog();
  for (let i = 0; i < 1500; i++) log.addLog("mine", i);
  const kept = await ownLines(log);
  expect(kept.at(-1)).toBe("1499 ");
  expect(kept.length).toBeGreaterThan(990);
  expect(kept.length).toBeLessThanOrEqual(1000);

  vi.stubGlobal("indexedDB", undefined);
  expect(VeskVideoLocalLog.isSupported).toBe(false);
  expect(await openLog().exportLog()).toBe("");
});
