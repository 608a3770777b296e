import { expect, test } from "vitest";
import { mayTakeElement } from "./element-limit.ts";

test.each([
  ["the next one", 0, false, 4, true],
  ["a fourth that would wait", 3, false, 4, false],
  ["one behind another that still reads its header", 1, true, 4, false],
  ["one that is due, whatever the others do", 3, true, 0.4, true],
])("%s", (_, waiting, isReading, secondsToStart, isTaken) => {
  expect(mayTakeElement(waiting, isReading, secondsToStart)).toBe(isTaken);
});
