import { expect, test } from "vitest";
import { leavePause } from "./word-times.ts";

const speech = [
  { start: 1, end: 2 },
  { start: 4, end: 5 },
];

test.each([
  ["one that goes on over a pause", [1500, 3900], [1500, 2000]],
  ["one that begins in a pause", [2300, 4600], [4000, 4600]],
  ["one that ends a little late", [1500, 2300], [1500, 2300]],
  ["one where no speech was found", [2500, 3000], [2500, 3000]],
])("words leave long pauses: %s", (_, [begin_time, end_time], [begin, end]) => {
  expect(leavePause({ begin_time, end_time }, speech)).toEqual({
    begin_time: begin,
    end_time: end,
  });
});
