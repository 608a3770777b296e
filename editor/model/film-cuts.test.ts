import { describe, expect, it } from "vitest";
import { cutFilm, restoreFilm } from "./film-cuts.ts";
import { newMainClip } from "./new-clips.ts";
import type { FilmClip } from "./track-model.ts";

type Part = [from: number, to: number, volume?: number];

const range = ([startTime, endTime]: Part) => ({ startTime, endTime });

/** Clips of a film of ten seconds, one after the other. */
function track(...parts: Part[]): FilmClip[] {
  let time = 0;
  return parts.map((part) => {
    const clip = newMainClip({
      url: "https://host/film.mp4",
      width: 640,
      height: 360,
      duration: 10,
    });
    clip.base.volume = part[2] ?? 1;
    clip.base.base.clipRange = range(part);
    clip.base.base.displayRange = { startTime: time, endTime: time + part[1] - part[0] };
    time += part[1] - part[0];
    return clip;
  });
}

function partsOf(clips: FilmClip[]): Part[] {
  let time = 0;
  return clips.map(({ base }) => {
    const { clipRange, displayRange } = base.base;
    expect(displayRange.startTime).toBe(time);
    time = displayRange.endTime;
    return [clipRange.startTime, clipRange.endTime, base.volume];
  });
}

describe("the film", () => {
  it.each<[string, Part[], Part[], Part[]]>([
    [
      "in the middle",
      [[0, 10]],
      [[2, 3]],
      [
        [0, 2, 1],
        [3, 10, 1],
      ],
    ],
    [
      "at both ends",
      [[0, 10]],
      [
        [0, 1],
        [9, 10],
      ],
      [[1, 9, 1]],
    ],
    [
      "over several clips",
      [
        [0, 4],
        [4, 6, 2],
        [6, 10],
      ],
      [[3, 7]],
      [
        [0, 3, 1],
        [7, 10, 1],
      ],
    ],
    [
      "where it is cut already",
      [
        [0, 4],
        [6, 10],
      ],
      [[4, 6]],
      [
        [0, 4, 1],
        [6, 10, 1],
      ],
    ],
    ["but for less than a millisecond", [[0, 10]], [[0.0004, 10]], []],
  ])("is cut %s", (_, before, cuts, after) => {
    const clips = track(...before);
    const cut = cutFilm(clips, cuts.map(range));
    expect(partsOf(cut)).toEqual(after);
    expect(new Set(cut.map(({ base }) => base.base.id)).size).toBe(cut.length);
  });

  it.each<[string, Part[], Part[], Part[]]>([
    [
      "and becomes whole again",
      [
        [0, 2],
        [3, 10],
      ],
      [[2, 3]],
      [[0, 10, 1]],
    ],
    [
      "with the settings of the clip before",
      [
        [0, 2, 0.5],
        [3, 10],
      ],
      [[2, 3]],
      [
        [0, 3, 0.5],
        [3, 10, 1],
      ],
    ],
    [
      "in its place between two cuts",
      [
        [0, 2],
        [8, 10],
      ],
      [[4, 5]],
      [
        [0, 2, 1],
        [4, 5, 1],
        [8, 10, 1],
      ],
    ],
    [
      "at both ends",
      [[3, 4]],
      [
        [0, 3],
        [4, 10],
      ],
      [[0, 10, 1]],
    ],
    [
      "only where it is missing",
      [
        [0, 5],
        [6, 10, 2],
      ],
      [[4, 8]],
      [
        [0, 6, 1],
        [6, 10, 2],
      ],
    ],
    [
      "when nothing is left of it",
      [],
      [
        [1, 2],
        [4, 5],
      ],
      [
        [1, 2, 0.7],
        [4, 5, 0.7],
      ],
    ],
  ])("is restored %s", (_, before, stretches, after) => {
    const [pattern] = track([0, 10, 0.7]);
    expect(partsOf(restoreFilm(track(...before), stretches.map(range), pattern))).toEqual(after);
  });

  it("keeps its clips through a cut and its restoring", () => {
    const before = track([0, 5], [5, 10, 0.5]);
    const cut = [{ startTime: 6, endTime: 7 }];
    expect(restoreFilm(cutFilm(before, cut), cut)).toEqual(before);
    expect(cutFilm(before, cut)[0]).toBe(before[0]);
  });
});
