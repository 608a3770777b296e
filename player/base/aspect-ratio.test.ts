import { expect, test } from "vitest";
import { readSampleAspectRatio } from "./aspect-ratio.ts";
import { createBitReader } from "./bits.ts";

test.each([
  [[1], { width: 1, height: 1 }],
  [[14], { width: 4, height: 3 }],
  [[255, 0, 64, 0, 45], { width: 64, height: 45 }],
  [[0], undefined],
  [[17], undefined],
  [[255, 0, 64, 0, 0], undefined],
])("aspect_ratio_idc and sizes %j", (bytes, ratio) => {
  expect(readSampleAspectRatio(createBitReader(Uint8Array.from(bytes)))).toEqual(ratio);
});
