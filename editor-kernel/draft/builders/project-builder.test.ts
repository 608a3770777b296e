import { beforeEach, describe, expect, it } from "vitest";
import type { BMVideoProjectModel, VideoEffectModel } from "#draft";
import { ModelUtility } from "../model-utility.ts";
import { BMVideoAudioAssetBuilder } from "./audio-asset.ts";
import { EditSceneVideoProjectBuilder } from "./project-builder.ts";
import { BMCompTextAssetBuilder } from "./text-asset.ts";
import { BMVideoTrackAssetBuilder } from "./track-asset.ts";

/** The draft that the builder under test edits. */
let draft: BMVideoProjectModel;
let builder: EditSceneVideoProjectBuilder;

beforeEach(() => {
  draft = new EditSceneVideoProjectBuilder().fetchModel();
  builder = new EditSceneVideoProjectBuilder(draft);
});

function clipInfo(startTime: number, endTime: number) {
  const clipRange = { startTime, endTime };
  return { mediaStreamUrl: "https://host/a", duration: 20, clipRange, width: 640, height: 360 };
}

function displayRanges(assets: { base?: { base?: { displayRange?: object } } }[] = []) {
  return assets.map(({ base }) => Object.values(base?.base?.displayRange ?? {}));
}

it("lays the clips of the main track one after the other", () => {
  builder.addMainTrackAsset(clipInfo(0, 3));
  const id = builder.addMainTrackAsset(clipInfo(1, 4));
  expect(displayRanges(draft.trackAssets)).toEqual([
    [0, 3],
    [3, 6],
  ]);
  const first = ModelUtility.getAllAssetIds(draft)[0] ?? 0;
  expect(builder.addTransition(first, { isOverlayDuration: true, duration: 1 })).toBe(true);
  expect(builder.alignMainTrack()).toBe(6);
  expect(builder.getCompensateClipRangeOnMainTrack(id)).toEqual({ startTime: 0.5, endTime: 4 });
  expect(builder.getCompensateClipRangeOnMainTrack(1)).toEqual({ startTime: -1, endTime: 0 });
});

describe("effects on a clip", () => {
  const effect = (startTime: number, endTime: number): VideoEffectModel => ({
    resID: "7",
    base: { id: 1, displayRange: { startTime, endTime } },
  });

  it.each([
    ["all of them", 10, [0, 2], [0, 3], [1, 8], { in: [0, 2], out: [7, 10], compose: [2, 7] }],
    ["no room after the first", 1.5, [0, 2], [0, 1], [0, 1], { in: [0, 1.5] }],
    ["one too short to be seen", 10, [0, 0.0005], [0, 1], [9.5, 12], { out: [9, 10] }],
  ])("are cut to their room: %s", (_, length, inRange, outRange, composeRange, expected) => {
    const id = builder.addMainTrackAsset(clipInfo(0, length));
    const at = ([start = 0, end = 0]: number[]) => effect(start, end);
    const inEffect = at(inRange);
    const effects = { inEffect, outEffect: at(outRange), composeEffect: at(composeRange) };
    expect(builder.addMainTrackAssetEffects(id, effects)).toBe(true);
    const clip = draft.trackAssets?.[0]?.base;
    const placed = { in: clip?.inEffect, out: clip?.outEffect, compose: clip?.composeEffect };
    const ranges = Object.entries(placed)
      .filter(([, effect]) => effect)
      .map(([name, effect]) => [name, Object.values(effect?.base?.displayRange ?? {})]);
    expect(Object.fromEntries(ranges)).toEqual(expected);
    expect(inEffect).toEqual(at(inRange));
  });
});

describe("assets that follow one another", () => {
  function insertSpokenClip(index: number) {
    const track = new BMVideoTrackAssetBuilder();
    track.duration = 20;
    track.clipRange = { startTime: 10, endTime: 14 };
    return builder.insertMainTrackAssetWithAudioAndTTS(
      index,
      track.fetchModel(),
      { asset: new BMVideoAudioAssetBuilder().fetchModel(), offset: 0.5 },
      { asset: new BMCompTextAssetBuilder().fetchModel(), offset: 0, duration: 3 },
    );
  }

  it("lie in the source time of what they are bound to", () => {
    expect([insertSpokenClip(-1), insertSpokenClip(1)]).toEqual([false, false]);
    expect(draft.trackAssets).toEqual([]);
    expect(insertSpokenClip(0)).toBe(true);
    expect(displayRanges(draft.audioAssets)).toEqual([[10.5, 14.5]]);
    expect(displayRanges(draft.compTextAssets)).toEqual([[0, 3]]);
  });

  it("go with it, and the main track closes the gap", () => {
    insertSpokenClip(0);
    const kept = builder.addMainTrackAsset(clipInfo(0, 5));
    builder.deleteAssets([1]);
    expect(ModelUtility.getAllAssetIds(draft)).toHaveLength(4);
    builder.deleteAssets([draft.trackAssets?.[0]?.base?.base?.id ?? 0]);
    expect(ModelUtility.getAllAssetIds(draft)).toEqual([kept]);
    expect(displayRanges(draft.trackAssets)).toEqual([[0, 5]]);
  });

  it("go also when a stored draft binds them in a circle", () => {
    const [a, b] = [builder.addSubAsset(clipInfo(0, 1)), builder.addAudioAsset(clipInfo(0, 1))];
    builder.setBindTrackIdOfAsset(a, b);
    builder.setBindTrackIdOfAsset(b, a);
    builder.deleteAssets([a]);
    expect(ModelUtility.getAllAssetIds(draft)).toEqual([]);
  });
});

it("changes any asset by its id", () => {
  draft.videoEffects?.push({ base: { id: 5 }, name: "Glow" });
  expect(builder.setTransformOfAsset(5, { rotate: 90 })).toBe(true);
  expect(builder.setDisplayRangeOfAsset(5, { startTime: 1, endTime: 2 })).toBe(true);
  expect(builder.setBindTrackIdOfAsset(6, 5)).toBe(false);
  expect(draft.videoEffects).toMatchObject([
    {
      base: { displayRange: { startTime: 1, endTime: 2 } },
      propertyKeyFrames: [{ startTime: 0, assetTransform: { rotate: 90 } }],
    },
  ]);
});
