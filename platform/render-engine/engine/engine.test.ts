import { describe, expect, it } from "vitest";
import { BMAssetMediaType, BMVideoProjectModel } from "#draft";
import type { EngineModule, EngineVector } from "#editor-kernel/contract";
import { createModule } from "./module.ts";

function listOf<Item>(vector: EngineVector<Item>): (Item | undefined)[] {
  return Array.from({ length: vector.size() }, (_, index) => vector.get(index));
}

/** Gives a draft to an engine object in the way the kernel does. */
function give(
  module: EngineModule,
  taker: { _SetVideoProjectModelData(address: number, byteCount: number): boolean },
  draft: BMVideoProjectModel | Uint8Array,
): boolean {
  const bytes = draft instanceof Uint8Array ? draft : BMVideoProjectModel.encode(draft).finish();
  const address = module._malloc(bytes.length);
  module.HEAPU8.set(bytes, address);
  return taker._SetVideoProjectModelData(address, bytes.length);
}

const range = (startTime: number, endTime: number) => ({ startTime, endTime });

describe("the engine's memory", () => {
  it("hands out blocks that don't touch, keeps them while it grows, and takes them back", () => {
    const module = createModule();
    const first = module._malloc(100);
    const second = module._malloc(1);
    expect(first).toBeGreaterThan(0);
    expect(second).toBeGreaterThanOrEqual(first + 100);
    module.HEAPU8[first] = 7;
    const { HEAPU8 } = module;
    const large = module._malloc(HEAPU8.length);
    expect(module.HEAPU8.length).toBeGreaterThanOrEqual(large + HEAPU8.length);
    expect(module.HEAPU8[first]).toBe(7);
    module._free(first);
    expect(module._malloc(100)).toBe(first);
    expect(module._malloc(2 ** 40)).toBe(0);
  });
});

describe("the engine's files", () => {
  it("lie in folders below the current one", () => {
    const { FS } = createModule();
    FS.mkdir("fonts/");
    expect(() => FS.mkdir("/fonts")).toThrow(expect.objectContaining({ errno: 20 }));
    expect(() => FS.mkdir("a/b")).toThrow(expect.objectContaining({ errno: 44 }));
    FS.chdir("fonts");
    expect(FS.cwd()).toBe("/fonts");
    FS.writeFile("a.txt", "grün");
    expect(FS.readFile("/fonts/../fonts/./a.txt", { encoding: "utf8" })).toBe("grün");
    for (const path of ["b.txt", "/a.txt", "none/a.txt", ".."]) {
      expect(() => FS.readFile(path)).toThrow(expect.objectContaining({ errno: 44 }));
    }
  });

  it("are written piece by piece, and emptied when they are opened again", () => {
    const { FS } = createModule();
    const file = FS.open("a", "w+");
    const bytes = Uint8Array.of(1, 2, 3, 4);
    FS.write(file, bytes, 0, 3);
    FS.write(file, bytes, 3, 1);
    FS.write(file, bytes, 0, 1, 2);
    FS.close(file);
    expect([...FS.readFile("a")]).toEqual([1, 2, 1, 4]);
    expect(() => FS.write(file, bytes, 0, 1)).toThrow("isn't open");
    FS.close(FS.open("a", "w+"));
    expect(FS.readFile("a")).toHaveLength(0);
  });
});

const draft: BMVideoProjectModel = {
  trackAssets: [
    {
      mediaType: BMAssetMediaType.ASSET_MEDIA_TYPE_VIDEO,
      path: "https://host/a",
      base: {
        transitionParam: { isOverlayDuration: true, duration: 1 },
        base: {
          id: 1,
          path: "a.mp4",
          duration: 10,
          clipRange: range(0, 5),
          displayRange: range(0, 5.5),
        },
      },
    },
    {
      base: {
        base: {
          id: 2,
          path: "b.png",
          duration: 10,
          clipRange: range(2, 7),
          displayRange: range(4.5, 10),
        },
      },
    },
  ],
  subTrackAssets: [
    {
      path: "c.mp4",
      base: { base: { id: 3, clipRange: range(1, 2), displayRange: range(0.1 + 0.2, 1.3) } },
    },
  ],
  stickerAssets: [
    { path: "https://host/s.png?w=7", base: { base: { id: 4, displayRange: range(0, 2) } } },
  ],
  audioAssets: [
    { path: "m.mp3", base: { base: { id: 5, clipRange: range(3, 5), displayRange: range(6, 8) } } },
  ],
  templateAssets: [{ placeholderTrackAssetId: 9 }, { placeholderTrackAssetId: 2 }],
};

describe("the decode plan", () => {
  const module = createModule();
  const engine = new module._RenderEngine();
  give(module, engine, draft);

  it("lists what is seen between which frame points", () => {
    const projects = engine._GetDecodeProjects();
    expect(projects.main.frameRate).toBe(25);
    expect(listOf(projects.main.videoAssets)).toEqual([
      { assetId: "1", inPoint: 0, outPoint: 137.5 },
      { assetId: "2", inPoint: 112.5, outPoint: 250 },
      { assetId: "3", inPoint: 7.5, outPoint: 32.5 },
      { assetId: "4", inPoint: 0, outPoint: 50 },
    ]);
    expect(listOf(projects.templates.keys())).toEqual(["9", "2"]);
    expect(projects.templates.get("9")?.videoAssets.size()).toBe(0);
    expect(engine._GetVideoProjectModelDuration()).toBe(10);
  });

  it("gives each source span its place on the timeline, with what transitions show of it", () => {
    const spans = (timelines = engine._GetTrackVideoDecodeTimelines()) =>
      listOf(timelines).map((line) => (line ? listOf(line.assetsDecodeTimespan) : []));
    const [main, sub, stickers] = spans();
    expect(main).toEqual([
      {
        assetPath: "https://host/a",
        referenceId: "1",
        assetClipRange: { start: 0, end: 5.5 },
        playRange: { start: 0, end: 5.5 },
        isSingleImage: false,
        onMainTrack: true,
      },
      expect.objectContaining({
        assetPath: "b.png",
        assetClipRange: { start: 1.5, end: 7 },
        isSingleImage: true,
      }),
    ]);
    expect(sub).toEqual([expect.objectContaining({ referenceId: "3", onMainTrack: false })]);
    expect(stickers).toEqual([expect.objectContaining({ referenceId: "4", isSingleImage: true })]);

    const heard = spans(engine._GetTrackAudioDecodeTimelines()).flat();
    expect(heard.map((span) => span?.referenceId)).toEqual(["1", "3", "5"]);
  });

  it("stays when a draft is refused", () => {
    const badClip = { base: { base: { id: 1, displayRange: range(5, 2) } } };
    expect(give(module, engine, { audioAssets: [badClip] })).toBe(false);
    expect(give(module, engine, Uint8Array.of(34, 200, 1))).toBe(false);
    expect(engine._GetVideoProjectModelDuration()).toBe(10);
    expect(engine._Render(0, module.returnDecodedImageUnitPtrVector())).toEqual({
      isRendered: false,
      glErrorCode: 0,
    });
    engine.delete();
    expect(() => engine._GetDecodeProjects()).toThrow("deleted");
  });
});

it("played time follows the speed of main clips and the source time of bound assets", () => {
  const module = createModule();
  const model = new module._VideoProjectTimeModelGuru();
  const asset = (id: number, start: number, end: number) => ({
    id,
    duration: 20,
    clipRange: range(10, 10 + end - start),
    displayRange: range(start, end),
  });
  expect(
    give(module, model, {
      trackAssets: [
        { base: { base: asset(1, 0, 4), speed: 2 } },
        { base: { base: asset(2, 4, 8) } },
      ],
      audioAssets: [
        { base: { base: asset(3, 11, 13), bindTrackId: 1 } },
        { base: { base: asset(4, 1, 2) } },
      ],
      // Bound to the audio above, whose source starts at 10 as well.
      compTextAssets: [{ base: { base: asset(5, 10, 11), bindTrackId: 3 } }],
      stickerAssets: [
        { base: { base: asset(6, 1, 2), bindTrackId: 7 } },
        { base: { base: asset(7, 1, 2), bindTrackId: 6 } },
      ],
    }),
  ).toBe(true);
  const played = [1, 2, 3, 4, 5, 99].map((id) => model._GetRealRangeOfAsset(id));
  expect(played.map(({ start, end }) => [start, end])).toEqual([
    [0, 2],
    [2, 6],
    [0.5, 1.5],
    [1, 2],
    [0.5, 1],
    [-1, 0],
  ]);
  expect(model._GetProjectDuration()).toBe(6);
  expect([0, 1.99, 2, 6, 6.5].map((time) => model._GetBindIdFromMainTrackByRealTime(time))).toEqual(
    [1, 1, 2, 2, 0],
  );
  expect(model._GetDisplayRangeOfAssetByRealTimeRange(1, { start: 1, end: 2 })).toEqual({
    start: 2,
    end: 4,
  });
  expect(model._GetDisplayRangeOfAssetByRealTimeRange(3, { start: 0, end: 1 })).toEqual({
    start: 10,
    end: 12,
  });
});
