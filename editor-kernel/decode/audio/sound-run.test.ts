import { expect, test } from "vitest";
import { AssetDecodeTimespanWrapper } from "../../engine/timelines.ts";
import { joinSpans } from "./sound-run.ts";

type Range = [start: number, end: number];

const span = (referenceId: string, played: Range, source: Range, assetPath = "film.mp4") =>
  new AssetDecodeTimespanWrapper({
    referenceId,
    assetPath,
    playRange: { start: played[0], end: played[1] },
    assetClipRange: { start: source[0], end: source[1] },
    isSingleImage: false,
    onMainTrack: true,
  });

test.each([
  ["a split", [span("a", [0, 2], [5, 7]), span("b", [2, 3], [7, 8])], ["ab"]],
  ["a cut", [span("a", [0, 2], [5, 7]), span("b", [2, 3], [7.5, 8.5])], ["a", "b"]],
  ["a pause", [span("a", [0, 2], [5, 7]), span("b", [2.5, 3], [7, 7.5])], ["a", "b"]],
  ["another speed", [span("a", [0, 2], [5, 7]), span("b", [2, 3], [7, 9])], ["a", "b"]],
  ["fast clips", [span("b", [2, 3], [9, 11]), span("a", [0, 2], [5, 9])], ["ab"]],
  ["another film", [span("a", [0, 2], [5, 7]), span("b", [2, 3], [7, 8], "b.mp4")], ["a", "b"]],
])("%s", (_name, spans, expected) => {
  const runs = joinSpans(spans);
  expect(runs.map((run) => run.spans.map(({ refId }) => refId).join(""))).toEqual(expected);
  for (const { start, end, segment } of runs) {
    expect(segment.start).toBe(start);
    expect(segment.duration).toBeCloseTo(end - start);
  }
});
