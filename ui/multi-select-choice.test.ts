/*
 * Checks the rules of choosing: what one press makes of a selection under a limit of three, and
 * which of its three states Select All takes.
 */
import { expect, test } from "vitest";
import { selectAllState, toggleChoice } from "./multi-select-choice.ts";

const options = ["a", "b", "c", "d"].map((value) => ({ value, label: value }));

test.each([
  { chosen: ["a", "b", "c"], pressed: "d", next: undefined, why: "the limit is reached" },
  { chosen: ["a", "b", "c"], pressed: "b", next: ["a", "c"], why: "it was chosen" },
  { chosen: ["gone", "b", "a"], pressed: "d", next: ["b", "a", "d"], why: "a lost one counts not" },
])("pressing $pressed with $chosen gives $next: $why", ({ chosen, pressed, next }) => {
  expect(toggleChoice(options, chosen, pressed, 3)).toEqual(next);
});

test("all are chosen, some or none", () => {
  expect(selectAllState(options, ["d", "c", "b", "a"])).toBe(true);
  expect(selectAllState(options, ["a"])).toBe("indeterminate");
  // Four values against four options, so the lengths agree; but d is missing, so this is not all.
  expect(selectAllState(options, ["a", "b", "c", "gone"])).toBe("indeterminate");
  expect(selectAllState(options, [])).toBe(false);
  expect(selectAllState([], [])).toBe(true);
});
