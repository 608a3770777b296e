/*
 * Checks that `CallbackList` finishes a round of calls even when one callback drops out during it.
 */
import { expect, test } from "vitest";
import { CallbackList } from "./callback-list.ts";

test("a callback that removes itself keeps none of the others from being called", () => {
  const callbacks = new CallbackList<number>();
  const calls: string[] = [];
  const once = (value: number) => {
    calls.push(`once ${value}`);
    callbacks.remove(once);
  };
  callbacks.add(once);
  callbacks.add((value) => calls.push(`always ${value}`));
  callbacks.call(1);
  // The second round shows that the removal did take effect: only `always` answers.
  callbacks.call(2);
  expect(calls).toEqual(["once 1", "always 1", "always 2"]);
});
