import { expect, test } from "vitest";
import { thumbnailSize } from "./read-film.ts";

test.each([
  ["1920x1080", "640x360"],
  ["3840x2160", "640x360"],
  ["1080x1920", "360x640"],
  ["640x360", "213x120"],
  ["1000x1000", "333x333"],
])("a film of %s gets a thumbnail of %s", (film, expected) => {
  const [width = 0, height = 0] = film.split("x").map(Number);
  const size = thumbnailSize(width, height);
  expect(`${size.width}x${size.height}`).toBe(expected);
});
