import { expect, test } from "vitest";
import { Patience, type Surroundings } from "./patience.ts";

const url = "https://films.example/a.mp4";

/** Asks again and again until it is told to stop. `bufferedSec` was left when the network broke. */
function ask(
  bufferedSec: number,
  around: Partial<Surroundings> = {},
  status = 0,
  patientSec = 1e3,
) {
  const patience = new Patience();
  const waits: number[] = [];
  let time = 5000;
  while (time < 5000 + 1000 * patientSec) {
    const spareSec = Math.max(0, bufferedSec - (time - 5000) / 1000);
    const surroundings: Surroundings = {
      spareSec,
      isLive: false,
      refusedAtSec: -5,
      knownHosts: new Set(["films.example"]),
      detourAfter: () => Number.POSITIVE_INFINITY,
      ...around,
    };
    const wait = patience.next({ url, status, time }, surroundings);
    if (wait === undefined) break;
    waits.push(wait);
    time += wait;
  }
  return { waits, sec: (time - 5000) / 1000 };
}

test("a film is asked for ever less often, and in time before its buffer is empty", () => {
  const { waits, sec } = ask(30);
  expect(waits.slice(0, 5)).toEqual([500, 1000, 2000, 4000, 8000]);
  expect(waits.slice(-20).every((wait) => wait === 1000)).toBe(true);
  expect(sec).toBeGreaterThanOrEqual(60);
  expect(sec).toBeLessThan(62);
});

test("around the moment when the buffer is empty no second goes by without several tries", () => {
  const { waits } = ask(5);
  let time = 0;
  const tries = waits.map((wait) => {
    time += wait / 1000;
    return time;
  });
  for (const second of [4.5, 5, 5.5])
    expect(tries.filter((at) => at >= second && at < second + 1).length).toBeGreaterThan(2);
});

test("a host that answers, but is in trouble, isn't asked several times a second", () => {
  const [first, ...others] = ask(5, {}, 503).waits;
  expect(first).toBe(500);
  expect(Math.min(...others)).toBe(1000);
});

test("a refusal is final when the time for it is up", () => {
  const secFor = (refusedAtSec: number) => Math.round(ask(20, { refusedAtSec }, 404).sec);
  expect([1, -5, Number.POSITIVE_INFINITY].map(secFor)).toEqual([19, 25, 0]);
});

test("who has stopped the film on the way isn't given up", () => {
  expect(ask(0, { spareSec: 3 }).sec).toBeGreaterThanOrEqual(1000);
});

test.each<[string, number, Partial<Surroundings>, number]>([
  ["nothing buffered", 0, {}, 30],
  ["a live stream", 0, { isLive: true }, 60],
  ["a host in trouble", 503, {}, 30],
  ["a host that has never answered", 0, { knownHosts: new Set() }, 0],
  ["a file that isn't there", 404, {}, 0],
  ["a backup address", 0, { detourAfter: () => 0 }, 0],
  ["another level", 500, { detourAfter: () => 6000 }, 6],
])("with %s (status %i) the end comes in time", (_, status, around, expected) => {
  const { sec } = ask(0, around, status);
  expect(sec).toBeGreaterThanOrEqual(expected);
  expect(sec).toBeLessThanOrEqual(expected + 1);
});
