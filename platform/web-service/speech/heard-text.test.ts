import { expect, test } from "vitest";
import { goesInCircles, spell } from "./heard-text.ts";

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

test.each([
  ["♪ And i am going ♪", "And I am going"],
  ["i'm here, i’ll stay, and so will i.", "I'm here, I’ll stay, and so will I."],
  ["i. First, (i) or i) an i/o, i. e. that", "i. First, (i) or i) an i/o, i. e. that"],
  ["a mask, i.e. a hi-fi i-beam from Hawai'i", "a mask, i.e. a hi-fi i-beam from Hawai'i"],
])("%j is spelled %j", (heard, spelled) => {
  expect(spell(heard)).toBe(spelled);
});
