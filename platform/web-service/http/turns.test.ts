import { setTimeout as pause } from "node:timers/promises";
import { expect, test } from "vitest";
import { Turns } from "./turns.ts";

test("only so much runs at a time, in order, also when some of it fails", async () => {
  const turns = new Turns(2);
  const begun: number[] = [];
  let running = 0;
  let most = 0;
  const work = async (index: number) => {
    begun.push(index);
    most = Math.max(most, ++running);
    await pause(5);
    running--;
    if (index % 2) throw new Error("It failed");
  };
  const all = [0, 1, 2, 3, 4, 5].map((index) => turns.take(() => work(index)));
  const ends = await Promise.allSettled(all);
  expect(ends.filter(({ status }) => status === "rejected")).toHaveLength(3);
  expect([begun, most]).toEqual([[0, 1, 2, 3, 4, 5], 2]);
  await turns.take(async () => {});
});
