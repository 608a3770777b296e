import { expect, test } from "vitest";
import { estimateTimes } from "./estimate-times.ts";

test("estimated words begin and end with the speech, and no sentence goes on over a pause", () => {
  const speech = [
    { start: 10.2, end: 11 },
    { start: 13, end: 14.6 },
  ];
  const words = ["Well,", "no.", "We", "made", "a", "film."];
  const times = estimateTimes({ start: 10, end: 15, speech, words });
  expect(times.map(({ begin_time, end_time }) => `${begin_time}-${end_time}`)).toEqual([
    "10200-10680",
    "10680-11000",
    "13000-13300",
    "13300-13800",
    "13800-14000",
    "14000-14600",
  ]);
});
