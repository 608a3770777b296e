import { describe, expect, it } from "vitest";
import { newTextClip } from "../../model/new-clips.ts";
import type { TextClip, TrackModel } from "../../model/track-model.ts";
import { sampleModel, sampleTranscript } from "../../testing/sample-project.ts";
import { findLanding, guidesFor, isBehindFilm, snap } from "./landing.ts";
import { layoutRows } from "./rows.ts";

const text = (startTime: number, endTime: number): TextClip =>
  newTextClip({ text: "", startTime, endTime, positionY: 50, fontId: "-1", scale: 10 }, "text");

const [low, other, high] = [text(0, 2), text(4, 6), text(1, 3)];
const model: TrackModel = {
  ...sampleModel(sampleTranscript("one two three four five six")),
  text: [[low, other], [], [high]],
};
const rows = layoutRows(model);

describe("the rows", () => {
  it("show the front track on top, and no empty ones but the film's", () => {
    const tops = rows.map(({ kind, trackIndex, top }) => [kind, trackIndex, top]);
    expect(tops).toEqual([
      ["text", 2, 0],
      ["text", 0, 40],
      ["main", 0, 80],
    ]);
    expect(layoutRows({ ...model, main: [[]] }).at(-1)).toMatchObject({ kind: "main", clips: [] });
  });
});

describe("a dragged clip", () => {
  it("lines up with the nearest end of another clip", () => {
    const guides = guidesFor(model, high);
    expect(guides).toEqual(expect.arrayContaining([0, 2, 3, 4, 6]));
    expect(guides).not.toContain(1);
    expect(snap({ startTime: 2.05, endTime: 4.05 }, [4], 0.1)).toEqual({ startTime: 2, guide: 4 });
    expect(snap({ startTime: 2.2, endTime: 4.2 }, [4], 0.1)).toEqual({ startTime: 2.2 });
    expect(snap({ startTime: 0, endTime: 4.05 }, [4], 0.1)).toEqual({ startTime: 0 });
  });

  it.each([
    ["a free place", 7, 60, { trackIndex: 0, isNewTrack: false }],
    ["a place right between two others", 2, 60, { trackIndex: 0, isNewTrack: false }],
    ["a neighbour, in the upper half", 5, 55, { trackIndex: 1, isNewTrack: true, top: 40 }],
    ["a neighbour, in the lower half", 5, 65, { trackIndex: 0, isNewTrack: true, top: 80 }],
    ["its own place, a little higher", 1, 3, { trackIndex: 2, isNewTrack: false }],
    ["the film", 7, 120, undefined],
  ])("over %s", (_, startTime, middle, landing) => {
    const found = findLanding(rows, { clip: high, kind: "text" }, startTime, middle);
    if (landing) expect(found).toMatchObject({ ...landing, startTime });
    else expect(found).toBeUndefined();
  });

  it.each([
    ["scrolled up, over the rows above", 0, [20, 100], [19, 112]],
    ["in its own place", 62, [], [70, 100, 160]],
    ["scrolled down, over the rows below", 100, [100, 191], [99, 192]],
  ])("can't be dropped behind the film: %s", (_, scrollTop, behind, free) => {
    const view = { scrollTop, clientHeight: 112 };
    expect(behind.every((middle) => isBehindFilm(rows, middle, view))).toBe(true);
    expect(free.some((middle) => isBehindFilm(rows, middle, view))).toBe(false);
  });

  it("gets a new track between two others", () => {
    const found = findLanding(rows, { clip: other, kind: "text" }, 7, 43);
    expect(found).toEqual({ trackIndex: 2, isNewTrack: true, startTime: 7, top: 40 });
  });
});
