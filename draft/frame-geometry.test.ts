/*
 * Checks how pictures and texts are laid out in a frame. Pictures go from a size and a percentage
 * transform to a placement, then to the corner box used for dragging and back again. Texts are
 * first wrapped into lines by layoutText with a measuring function, and the resulting layout is
 * then handed to placeText.
 */
import { describe, expect, it } from "vitest";
import {
  contains,
  fromCornerRect,
  getPositionRatio,
  layoutText,
  pictureSize,
  place,
  placeText,
  textLineHeight,
  toCornerRect,
  transformOf,
} from "./index.ts";

const frame = { width: 640, height: 360 };
const tall = { width: 100, height: 200 };

describe("a picture in the frame", () => {
  it("fits inside the frame or covers it, and takes it whole when its size is unknown", () => {
    // Fitting takes the smaller of 640 / 100 and 360 / 200, so 1.8 gives 180 by 360. Covering, in
    // the next check, takes the larger, 6.4, and overflows the frame's height.
    expect(pictureSize(tall, frame)).toEqual({ width: 180, height: 360 });
    expect(pictureSize(tall, frame, 2)).toEqual({ width: 640, height: 1280 });
    expect(pictureSize({ width: 0, height: 0 }, frame)).toEqual(frame);
  });

  it("lies in the centre at its own size when its transform says nothing", () => {
    expect(place(tall, frame, {})).toEqual(
      place(tall, frame, { positionX: 50, positionY: 50, scaleX: 100, scaleY: 100, rotate: 0 }),
    );
  });

  it("keeps its transform through the box that is dragged on the canvas", () => {
    // All five values differ, so swapping two axes or losing the rotation on the way back would
    // show.
    const transform = { positionX: 20, positionY: 75, scaleX: 50, scaleY: 40, rotate: 30 };
    const placement = fromCornerRect(toCornerRect(place(tall, frame, transform)));
    for (const [name, value] of Object.entries(transformOf(placement, tall, frame)))
      expect(value, name).toBeCloseTo(transform[name as keyof typeof transform], 9);
  });

  it("turns clockwise as seen", () => {
    const turned = place(tall, frame, { rotate: 90 });
    // The top-left corner of an upright picture is the top-right one after a quarter turn.
    const corner = toCornerRect(turned);
    // Upright, the 100 by 200 picture has its corner at (270, 80), which is (-50, -100) from the
    // centre (320, 180). A clockwise quarter turn makes that (100, -50), hence (420, 130).
    // Rounding absorbs the error of the trigonometry.
    expect([corner.x, corner.y].map(Math.round)).toEqual([420, 130]);
    // The turned picture spans x 220 to 420 and y 130 to 230. This point lies outside the upright
    // picture and the next one inside it, so ignoring the rotation fails both checks.
    expect(contains(turned, 410, 180)).toBe(true);
    expect(contains(turned, 320, 260)).toBe(false);
  });
});

describe("a text in the frame", () => {
  // Ten units per character keep the wrapping independent of real fonts. In a box 100 wide the
  // twelve-digit word splits after nine characters.
  const measure = (text: string) => text.length * 10;

  it.each([
    ["landscape", 16 / 9, frame],
    ["square", 1, { width: 360, height: 360 }],
    ["portrait", 9 / 16, { width: 360, height: 640 }],
  ])("is as high in a %s frame as the caption layout counts on", (_, aspectRatio, size) => {
    const percentOfHeight = (textLineHeight(size, { scaleX: 10 }) / size.height) * 100;
    expect(percentOfHeight).toBeCloseTo(10 / getPositionRatio(aspectRatio));
  });

  it.each([
    ["words", "one two three", ["one two", "three"]],
    ["words, none alone at the end", "one four six ten a", ["one four", "six ten a"]],
    ["words, not after a short one", "12345 the 78901", ["12345", "the 78901"]],
    ["words, on more lines too", "1234 5678 1234 5678 a", ["1234", "5678 1234", "5678 a"]],
    ["the user's own breaks", "one\n\ntwo", ["one", "", "two"]],
    ["words longer than a line", "a 123456789012", ["a", "123456789", "012"]],
    ["scripts without blanks", "今日は良い天気ですね", ["今日は良い", "天気ですね"]],
    [
      "a character with its punctuation",
      "大屏上写着今晚快乐：“春节快乐！”",
      ["大屏上写着今晚快", "乐：“春节快乐！”"],
    ],
    ["a word with its quotation marks", "a „bcdefg“", ["a", "„bcdefg“"]],
    ["nothing", "", [""]],
  ])("is wrapped at %s", (_, text, lines) => {
    // Filling each line greedily would not pass: "12345 the" fits, yet the break is expected
    // before "the", and "1234 5678 1234 5678 a" must not leave "a" alone on its third line.
    const layout = layoutText(text, { width: 100, height: 100 }, 12, measure);
    expect(layout.lines).toEqual(lines);
    // Empty lines count too: "one\n\ntwo" is 36 high, and an empty text still takes one line of
    // 12.
    expect(layout.height).toBe(lines.length * 12);
    // The centre is 90 percent of 360, so 324, whatever the number of lines.
    expect(placeText(layout, frame, { scaleX: 10, positionY: 90 })).toMatchObject({
      centerY: 324,
      height: layout.height,
    });
  });
});
