import { expect, test } from "vitest";
import { ApiPairing } from "./api-pairing.ts";

test("calls side by side keep their own timing", () => {
  const pairs: unknown[][] = [];
  const pairing = new ApiPairing(({ data }, timing) => pairs.push([data.name, timing?.data.name]));
  const now = performance.now();
  const sight = (name: string, address: string, age = 0) => {
    const begin = now - age;
    return { address, begin, seen: now, data: { name } };
  };

  // Two pages of a list.
  pairing.addRequest(sight("page 1", "/list?page=1"));
  pairing.addTiming(sight("page 2", "/list?page=2"));
  pairing.addTiming(sight("page 1", "/list?page=1"));
  pairing.addRequest(sight("page 2", "/list?page=2"));
  // A slow upload that ends together with a later one.
  pairing.addTiming(sight("slow", "/upload", 8000));
  pairing.addTiming(sight("fast", "/upload"));
  pairing.addRequest(sight("fast", "/upload"));
  pairing.addRequest(sight("slow", "/upload", 8000));

  expect(pairs).toEqual([
    ["page 1", "page 1"],
    ["page 2", "page 2"],
    ["fast", "fast"],
    ["slow", "slow"],
  ]);
  expect([...pairing.logList, ...pairing.perfList]).toHaveLength(0);
});
