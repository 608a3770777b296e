import { expect, test } from "vitest";
import { describeColorInfo } from "./color.ts";

test.each([
  [[1, 1, 1, 1], "(tv bt709)"],
  [[2, 9, 16, 9], "(pc bt2020nc/bt2020/smpte2084)"],
  [[0, 2, 2, 2], "(unknown unknown)"],
  [[1, 5, 5, 5], "(tv bt470bg)"],
  [[1, 22, 1, 200], "(tv unknown/ebu3213/bt709)"],
])("range, primaries, transfer and matrix %j read %s", (codes, text) => {
  const [colorRange, colourPrimaries, transferCharacteristics, matrixCoefficients] = codes;
  const colorInfo = {
    colorRange,
    colourPrimaries,
    transferCharacteristics,
    matrixCoefficients,
  };
  expect(describeColorInfo(colorInfo)).toBe(text);
  expect(describeColorInfo({ ...colorInfo, colorRange: undefined })).toBe("");
});
