import { describe, expect, it } from "vitest";
import {
  alignMainTrack,
  type BMVideoProjectModel,
  type BMVideoTrackAssetModel,
  getTransitionCompensation,
} from "./index.ts";

/** A clip of a 10 s source, with a transition of `overlap` seconds into the next. */
function clip(startTime: number, endTime: number, overlap = 0, speed = 1): BMVideoTrackAssetModel {
  return {
    base: {
      base: { duration: 10, clipRange: { startTime, endTime } },
      speed,
      transitionParam: { isOverlayDuration: overlap > 0, duration: overlap },
    },
  };
}

function displayRanges(draft: BMVideoProjectModel) {
  return draft.trackAssets?.map(({ base }) => {
    const range = base?.base?.displayRange;
    return [range?.startTime, range?.endTime];
  });
}

describe("aligning the main track", () => {
  it.each([
    ["nothing", [], [], 0],
    [
      "clips that follow each other",
      [clip(0, 3), clip(1, 4)],
      [
        [0, 3],
        [3, 6],
      ],
      6,
    ],
    [
      "a second clip from its source's start",
      [clip(0, 5, 1), clip(0, 5)],
      [
        [0, 5.5],
        [4.5, 9.5],
      ],
      9.5,
    ],
    [
      "a second clip with source before it",
      [clip(0, 5, 1), clip(2, 7)],
      [
        [0, 5.5],
        [4.5, 10],
      ],
      10,
    ],
  ])("lays out %s", (_, trackAssets, ranges, duration) => {
    const draft = { trackAssets };
    expect(alignMainTrack(draft)).toBe(duration);
    expect(displayRanges(draft)).toEqual(ranges);
  });

  it.each([
    ["less than the tolerance", 0.0005, 0],
    ["less than wanted", 0.3, 0.3],
    ["enough", 2, 0.5],
  ])("takes what the source has before the clip: %s", (_, start, left) => {
    const compensation = getTransitionCompensation(clip(start, 5), clip(0, 5, 1));
    expect(compensation).toMatchObject({ compensateLeft: left, expectCompensateLeft: 0.5 });
  });

  it("takes nothing behind a clip that ends beyond its source", () => {
    expect(getTransitionCompensation(clip(0, 11, 1), undefined).compensateRight).toBe(0);
    expect(getTransitionCompensation(clip(0, 9.8, 1), undefined).compensateRight).toBeCloseTo(0.2);
  });

  it("asks for the source that plays during the overlap at the speed of that edge", () => {
    const curved = clip(2, 7, 1);
    Object.assign(curved.base ?? {}, {
      speedMode: 1,
      curveSpeed: { speedPoints: [{ y: 2 }, { y: 1 }, { y: 4 }] },
    });
    expect(getTransitionCompensation(curved, clip(0, 5, 1))).toMatchObject({
      expectCompensateLeft: 1,
      expectCompensateRight: 2,
    });
  });
});
