import { expect, test, vi } from "vitest";
import { type Arrival, ArrivalSpeed, levelInTime } from "./arrival.ts";

/** Four seconds at 3000 kbit/s, of which so many kB have come. */
const arrivalOf = (kB: number, fields: Partial<Arrival> = {}): Arrival => ({
  since: 1,
  loaded: 1024 * kB,
  total: 1024 * 1500,
  duration: 4,
  isStreamed: true,
  ...fields,
});

// The levels have 200, 800, 1500 and 3000 kbit/s.
test.each<[name: string, arrival: Arrival, speed: number, playable: number, next?: number]>([
  ["comes as fast as it plays", arrivalOf(100), 3000, 0],
  ["arrives before the buffer is empty", arrivalOf(100), 800, 12],
  ["is too late", arrivalOf(100), 900, 2, 1],
  ["is too late for what has to come whole", arrivalOf(100, { isStreamed: false }), 900, 4, 1],
  ["is too late, and so is every other", arrivalOf(100), 100, 0, 0],
  ["is late, but almost here", arrivalOf(1400), 300, 0],
  ["is too late, and of unknown size", arrivalOf(100, { total: 0 }), 900, 2, 1],
])("a fragment that %s", (_, arrival, speed, playable, next) => {
  expect(levelInTime([200, 800, 1500, 3000], 3, arrival, speed, playable)).toBe(next);
  expect(levelInTime([3000], 0, arrival, speed, playable)).toBeUndefined();
});

test("the speed of a fragment is that of its last bytes", () => {
  vi.useFakeTimers({ toFake: ["performance"] });
  const speed = new ArrivalSpeed();
  const measure = (kB: number, since = 1) => {
    vi.advanceTimersByTime(500);
    return speed.measure(arrivalOf(kB, { since }));
  };
  expect([0, 0, 100, 200, 300].map((kB) => measure(kB))).toEqual([
    undefined,
    undefined,
    undefined,
    1600,
    1600,
  ]);
  // The network breaks down.
  expect([300, 300, 300, 300].map((kB) => measure(kB)).at(-1)).toBe(1);
  expect(measure(400, 2)).toBeUndefined();
  vi.useRealTimers();
});
