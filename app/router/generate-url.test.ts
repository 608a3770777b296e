import { expect, test } from "vitest";
import { generateUrl } from "./generate-url.ts";

test.each([
  ["/", "", "/"],
  ["/", "?tab=ai&q=a%20b", "/?tab=ai&q=a%20b"],
  ["/asset#top", "?a=1", "/asset?a=1#top"],
  ["/asset?tab=all", "", "/asset?tab=all"],
  ["/asset?tab=all", "?tab=ai&a=1&a=2", "/asset?tab=all&a=1&a=2"],
])("%j carries %j to %j", (path, query, url) => {
  expect(generateUrl(path, query)).toBe(url);
});
