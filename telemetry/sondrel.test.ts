/*
 * Checks that the logger drops its oldest event once it is over its limit.
 */
import { expect, test } from "vitest";
import { Sondrel } from "./sondrel.ts";

test("the logger keeps the newest events only", () => {
  const logger = new Sondrel();
  // Runs once more than the limit.
  for (let i = 0; i <= Sondrel.limit; i++) logger.collect("CUSTOM", String(i));
  expect(logger.events).toHaveLength(Sondrel.limit);
  expect(logger.events.at(-1)?.action).toBe(String(Sondrel.limit));
});
