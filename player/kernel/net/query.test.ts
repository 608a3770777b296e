import { expect, test } from "vitest";
import { getQuery, setQuery } from "./query.ts";

test.each([
  ["a.flv", "a.flv?k=-5"],
  ["a.flv?", "a.flv?k=-5"],
  ["a.flv?sign=%7e+a&k=1&b#top", "a.flv?sign=%7e+a&k=-5&b#top"],
  ["https://a.example/x?kk=1", "https://a.example/x?kk=1&k=-5"],
])("%s gets a key and keeps the rest to the letter", (address, changed) => {
  expect(setQuery(address, "k", -5)).toBe(changed);
  expect(getQuery(changed, "k")).toBe("-5");
});

test("a value is read as it was meant", () => {
  expect(getQuery("a?x=a%20b+c=d", "x")).toBe("a b c=d");
  expect(getQuery("a?x=100%", "x")).toBe("100%");
  expect(getQuery("a?x", "y")).toBeUndefined();
});
