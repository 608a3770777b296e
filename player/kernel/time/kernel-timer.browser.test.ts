import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DefaultLogger } from "#logging";
import { KernelTimer } from "./kernel-timer.ts";

let timer: KernelTimer;

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

function hidePage(isHidden: boolean): void {
  vi.spyOn(document, "hidden", "get").mockReturnValue(isHidden);
}

beforeEach(() => {
  timer = new KernelTimer(DefaultLogger);
});

afterEach(() => {
  timer.destroy();
  vi.restoreAllMocks();
});

test("entries of a hidden page run on ticks, and come back when it is seen", async () => {
  const calls: string[] = [];
  timer.addInterval((name) => calls.push(name), 50, "interval");
  hidePage(true);
  expect(timer.backend).toBe("worker");
  await expect.poll(() => calls.length).toBeGreaterThan(1);
  timer.addTimeout((a, b) => calls.push(a + b), 0, "time", "out");
  expect(calls).not.toContain("timeout");
  await expect.poll(() => calls).toContain("timeout");
  hidePage(false);
  const before = calls.length;
  await expect.poll(() => calls.length).toBeGreaterThan(before + 1);
  expect(timer).toMatchObject({ backend: "system", intervalCount: 1, timeoutCount: 0 });
});

test.each([false, true])(
  "what is removed in a callback stays away (hidden: %s)",
  async (isHidden) => {
    hidePage(isHidden);
    let calls = 0;
    const ids = [0, 1].map(() =>
      timer.addInterval(() => {
        calls++;
        hidePage(!isHidden);
        for (const id of ids) timer.removeInterval(id);
      }, 10),
    );
    await expect.poll(() => calls).toBe(1);
    await wait(200);
    expect(calls).toBe(1);
  },
);

test("when the tick worker dies, its entries go on", async () => {
  const start = vi.spyOn(Worker.prototype, "addEventListener");
  hidePage(true);
  let calls = 0;
  timer.addTimeout(() => calls++, 100);
  timer.addInterval(() => calls++, 100);
  const [worker] = start.mock.contexts;
  if (worker instanceof Worker) worker.dispatchEvent(new Event("error"));
  expect(timer.backend).toBe("system");
  timer.backend = "worker";
  expect(timer.backend).toBe("system");
  await expect.poll(() => calls).toBeGreaterThan(2);
});

test("after the end nothing runs", async () => {
  let calls = 0;
  timer.addTimeout(() => calls++, 0);
  timer.destroy();
  timer.addTimeout(() => calls++, 0);
  await wait(50);
  expect(calls).toBe(0);
});
