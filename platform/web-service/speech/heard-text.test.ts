import { expect, test } from "vitest";
import { goesInCircles } from "./heard-text.ts";

test.each([
  ["No, no, no! I said one million: 1,000,000.", 4, false],
  ["Wait... Noooo!", 2, false],
  [`He cried no${"o".repeat(90)}`, 9, true],
  [`Moo${"-moo".repeat(30)}`, 9, true],
  ["I know that I know that I know that I know that", 9, true],
  ["far more words than anybody says in a single second", 1, true],
])("%j in %i s goes in circles: %s", (text, seconds, isCircular) => {
  expect(goesInCircles(text, seconds)).toBe(isCircular);
});
