import { expect, test } from "vitest";
import { readWishes, tellingWords, tellsPrice } from "./words.ts";

test.each([
  ["Keep the part about batteries, remove the greeting and the jokes.", "battery", "greeting joke"],
  ["I don't want silent clips", "", ""],
  ["Find all the funny clips", "funny", ""],
  ["No music but the dog. Don’t cut the cat!", "dog cat", "music"],
  ["不要 iPhone", "", "iphone"],
])("%j", (text, wanted, unwanted) => {
  const wishes = { wanted: tellingWords(wanted), unwanted: tellingWords(unwanted) };
  expect(readWishes(text)).toEqual(wishes);
});

test.each([
  ["It costs $29.99 today.", true],
  ["You pay twenty dollars.", true],
  ["Everything is 50% off.", true],
  ["50% of it is water.", false],
  ["My sense of humour is priceless.", false],
])("%j tells a price: %s", (sentence, expected) => {
  expect(tellsPrice(sentence)).toBe(expected);
});
