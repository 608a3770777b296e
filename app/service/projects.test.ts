import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { expectProject, getProject } from "./projects.ts";

const ask = vi.fn<typeof fetch>();

beforeEach(() => {
  vi.useFakeTimers();
  ask
    .mockReset()
    .mockImplementation(async () => Response.json({ name: `${ask.mock.calls.length}` }));
  vi.stubGlobal("fetch", ask);
  vi.stubGlobal("localStorage", { getItem: () => "token" });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("a project that is expected is asked for once, and only its first reader gets that answer", async () => {
  expectProject("a");
  expectProject("a");
  expect(await getProject("a")).toEqual({ name: "1" });
  expect(await getProject("a")).toEqual({ name: "2" });
});

test("an expected answer that is old or a failure is no use", async () => {
  expectProject("a");
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await getProject("a")).toEqual({ name: "2" });

  ask.mockRejectedValueOnce(new TypeError("No network"));
  expectProject("a");
  await vi.advanceTimersByTimeAsync(1);
  expect(await getProject("a")).toEqual({ name: "4" });
});
