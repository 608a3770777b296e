import { afterEach, expect, test, vi } from "vitest";
import { WorkerClock } from "./worker-clock.ts";

afterEach(() => {
  vi.restoreAllMocks();
});

test("counts the time that the page's reading was under way", () => {
  vi.spyOn(performance, "now").mockReturnValue(200);
  vi.spyOn(Date, "now").mockReturnValue(5010);
  const clock = new WorkerClock();
  expect(clock.workerToMain(300)).toBe(300);
  clock.init({ perfTime: 1000, dateTime: 5000 });
  expect(clock.workerToMain(300)).toBe(1110);
});
