import { expect, test } from "vitest";
import { LongToShortType } from "#app/contract";
import { moveInterval } from "../material/clip-interval.ts";
import { clipLengthsFor } from "./clip-lengths.ts";
import {
  isTooLong,
  type LongToShortConfig,
  longToShortRequest,
  startConfig,
  withInterval,
  withVideo,
} from "./long-to-short-config.ts";

const { STORYLINE_REFINEMENT, RAW_CLIPS_EXTRACTION, NO_CLIPPING } = LongToShortType;
const film = { file_id: "f", file_bs_key: "f/1.mp4", title: "Film", duration: 119_500 };
const start = withVideo(
  startConfig({
    scenes: [
      { id: "1", name: "Shopping" },
      { id: "2", name: "Talk" },
    ],
    story_line_styles: [{ id: "s", name: "", struct: "" }],
    raw_clip_options: [{ id: "a", key: "" }],
    examples: {},
  }),
  film,
);
const common = { title: "Film", file_bs_key: "f/1.mp4", clip_begin: 0, clip_end: 119.5 };

test.each<[string, Partial<LongToShortConfig>, object]>([
  [
    "a storyline",
    { keepRemove: "No cats", storyPrice: true },
    {
      type: STORYLINE_REFINEMENT,
      ...common,
      file_id: "f",
      scene_id: "1",
      story_line_id: "s",
      story_line_custom: "No cats",
      keep_price_info: true,
      aspect_ratio: "original",
    },
  ],
  [
    "clips in a scene without prices",
    { mode: RAW_CLIPS_EXTRACTION, scene: { id: "2", name: "" }, videoClips: [], clipPrice: true },
    {
      type: RAW_CLIPS_EXTRACTION,
      ...common,
      file_id: "f",
      scene_id: "2",
      clip_length_min: 20,
      clip_length_max: 30,
      raw_clip_option_ids: [],
      aspect_ratio: "original",
    },
  ],
  [
    "the whole film",
    { mode: NO_CLIPPING },
    { type: NO_CLIPPING, ...common, file_id: "f", scene_id: "1" },
  ],
])("the request for %s says what was chosen", (_, change, request) => {
  expect(longToShortRequest({ ...start, ...change }, film)).toEqual(request);
});

test("a sample is named as one", () => {
  const request = longToShortRequest(start, { ...film, isSample: true });
  expect(request).toMatchObject({ example_id: "f" });
  expect(request).not.toHaveProperty("file_id");
});

test.each([
  [3_600_000, STORYLINE_REFINEMENT, false],
  [3_600_001, STORYLINE_REFINEMENT, true],
  [3_600_001, RAW_CLIPS_EXTRACTION, true],
  [3_600_001, NO_CLIPPING, false],
])("an interval of %d ms in mode %d is too long: %s", (end, mode, expected) => {
  expect(isTooLong({ ...withInterval(start, [0, end]), mode })).toBe(expected);
});

test.each([
  [40, 0, undefined],
  [120, 3, 20],
  [300, 6, 45],
  [600, 7, 45],
])("an interval of %d s offers %d lengths, and suggests from %d s on", (seconds, count, min) => {
  const interval = [0, 1000 * seconds] as const;
  expect(clipLengthsFor(interval)).toHaveLength(count);
  expect(withInterval(start, interval).clipLength?.min).toBe(min);
});

test.each([
  [
    [0, 60_000],
    [0, 3000],
    [0, 5000],
  ],
  [
    [0, 60_000],
    [58_000, 60_000],
    [55_000, 60_000],
  ],
  [
    [10_000, 20_000],
    [10_000, 12_000],
    [7000, 12_000],
  ],
  [
    [10_000, 20_000],
    [18_000, 20_000],
    [18_000, 23_000],
  ],
  [
    [10_000, 20_000],
    [12_000, 20_000],
    [12_000, 20_000],
  ],
] as const)("the interval %j moved to %j becomes %j", (last, next, expected) => {
  expect(moveInterval(last, next, 60_000)).toEqual(expected);
});
