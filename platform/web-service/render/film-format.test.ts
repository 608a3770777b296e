/*
 * Checks that sizeOf keeps sides even and within its limits.
 */
import { expect, test } from "vitest";
import { sizeOf } from "./film-format.ts";

// 480 shrinks by 8192 / 480000 to about 8, then rises to 32.
test.each([
  { ratio: "16:9", asked: [853.3, 480], size: [854, 480] },
  { ratio: "1:1000", asked: [480, 480_000], size: [32, 8192] },
])("a film of $ratio has a size that encoders take", ({ asked, size }) => {
  const [width = 0, height = 0] = asked;
  const format = { width, height, frameRate: 25, vcodec: "h265", format: "mp4" } as const;
  expect(Object.values(sizeOf(format))).toEqual(size);
});
