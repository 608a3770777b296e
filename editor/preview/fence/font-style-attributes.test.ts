import { expect, test } from "vitest";
import { fontStyleFromClip } from "../../caption-style/font-style.ts";
import { newTextClip } from "../../model/new-clips.ts";
import { createLinearMapper } from "../../shared/linear-mapper.ts";
import { fontFamilyFromPath } from "../../shared/page-fonts.ts";
import { toClipSourceTime } from "./clip-source-time.ts";
import { fontStyleToTextAttrs } from "./font-style-attributes.ts";

test("a text keeps its look in the scene", () => {
  const range = { startTime: 0, endTime: 5 };
  const clip = newTextClip({ text: "A", positionY: 50, fontId: "7", scale: 20, ...range }, "text");
  Object.assign(clip.base.compInfo.layerInfos[0].textInfo, {
    thickness: true,
    italic: true,
    textColorAlpha: 50,
    stroke: [{ color: 0xff0000, width: 10 }],
  });
  const font = { id: "7", name: "Title", url: "", path: "fonts/Title Font.ttf", language: "en" };
  const mapper = createLinearMapper([1, 100], [1, 20]);
  const style = fontStyleFromClip(clip, mapper, [font]);
  expect(style.font_size).toBe(100);
  expect(fontStyleToTextAttrs({ ...style, line_space: 20 }, "A")).toMatchObject({
    fontStyle: "bold italic",
    fontFamily: expect.stringMatching(/^"Title Font", /),
    fill: "rgba(255, 255, 255, 0.5)",
    align: "center",
    lineHeight: 1.2,
    stroke: "rgba(255, 0, 0, 1)",
    strokeWidth: 2,
  });
});

test.each([
  ["直す", "JP"],
  ["直接", "SC"],
])("%s has the characters of its country while it is moved", (text, country) => {
  const clip = newTextClip(
    { text, positionY: 50, fontId: "-1", scale: 9, startTime: 0, endTime: 5 },
    "text",
  );
  const style = fontStyleFromClip(clip, createLinearMapper([1, 100], [1, 20]), []);
  const { fontFamily = "" } = fontStyleToTextAttrs(style, text);
  expect(/Noto Sans CJK (\w+)/.exec(fontFamily)?.[1]).toBe(country);
});

test.each([
  ["fonts\\bold/Title Font.ttf", "Title Font"],
  ["fonts/", ""],
  ["", ""],
])("the family of %o is %o", (path, family) => {
  expect(fontFamilyFromPath(path)).toBe(family);
});

test("a clip shows its own part of its source", () => {
  const shown = { startTime: 10, endTime: 15 };
  expect(toClipSourceTime(12, shown, { startTime: 3, endTime: 8 })).toBe(5);
  expect(toClipSourceTime(20, shown, { startTime: 3, endTime: 8 })).toBe(8);
  expect(toClipSourceTime(12, shown)).toBe(2);
});
