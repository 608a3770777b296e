import { expect, test } from "vitest";
import { newTextClip } from "../model/new-clips.ts";
import { type CaptionLayout, captionLayoutOf, layoutCaptions } from "./caption-layout.ts";

const caption = (positionY: number) =>
  newTextClip(
    { text: "So", startTime: 0, endTime: 1, fontId: "-1", positionY, scale: 5 },
    "subtitle",
  );
const heights = (layout: CaptionLayout, [num, den]: [number, number]) =>
  layoutCaptions([caption(1), caption(2), caption(3)], layout, { num, den }).map(
    ({ base }) => base.propertyKeyFrames[0].assetTransform.positionY,
  );

test.each<[CaptionLayout["lines"], number, [number, number], number[]]>([
  [1, 0, [16, 9], [5, 5, 5]],
  [1, 50, [16, 9], [50, 50, 50]],
  [1, 100, [1, 1], [95, 95, 95]],
  [2, 50, [16, 9], [44, 56, 44]],
  [2, 0, [16, 9], [5, 17, 5]],
  [2, 100, [16, 9], [83, 95, 83]],
  // A scale counts by the shorter side: upright, lines are half as high for the frame.
  [1, 100, [1, 2], [97.5, 97.5, 97.5]],
  [2, 50, [1, 2], [47, 53, 47]],
])("%i lines at position %i of a frame of %j", (lines, position, ratio, expected) => {
  const layout: CaptionLayout = { lines, position, scale: 10 };
  expect(heights(layout, ratio)).toEqual(expected);
  const [num, den] = ratio;
  const captions = layoutCaptions([caption(1), caption(2)], layout, { num, den });
  expect(captionLayoutOf(captions, { num, den })).toEqual(layout);
});
