import { afterEach, expect, it } from "vitest";
import { BMVideoProjectModel } from "#draft";
import type { EngineModule, EngineTimeModel } from "#editor-kernel/contract";
import { EditSceneVideoProjectBuilder } from "../draft/builders/project-builder.ts";
import { EngineHeapControl } from "./heap-control.ts";
import { VideoProjectTimeModelGuru } from "./time-model.ts";

/** An engine whose memory ends at 8 kB; it remembers what it was given and what it gave. */
function startEngine() {
  const seen = { blocks: [] as number[], freed: 0, deleted: 0, draft: {} as BMVideoProjectModel };
  const module = {
    HEAPU8: new Uint8Array(0),
    _malloc: (byteCount: number) => {
      if (byteCount > 8192) return 0;
      seen.blocks.push(byteCount);
      module.HEAPU8 = new Uint8Array(16 + byteCount);
      return 16;
    },
    _free: () => {
      seen.freed++;
    },
    _VideoProjectTimeModelGuru: class implements EngineTimeModel {
      _SetVideoProjectModelData(address: number, byteCount: number) {
        const bytes = module.HEAPU8.subarray(address, address + byteCount);
        seen.draft = BMVideoProjectModel.decode(bytes);
        return true;
      }
      _GetRealRangeOfAsset(id: number) {
        return { start: id, end: id + 1 };
      }
      _GetDisplayRangeOfAssetByRealTimeRange = () => ({ start: 0, end: 0 });
      _GetBindIdFromMainTrackByRealTime = () => 0;
      _GetProjectDuration = () => 0;
      delete() {
        seen.deleted++;
      }
    },
  };
  EngineHeapControl.module = module as Partial<EngineModule> as EngineModule;
  return seen;
}

afterEach(() => {
  EngineHeapControl.module = undefined;
});

const draftOf = (byteCount: number): BMVideoProjectModel => ({
  // Three bytes each for the tag and length of the effect and of its name.
  videoEffects: [{ name: "x".repeat(byteCount - 6) }],
});

it("hands drafts over through one buffer that grows in steps", () => {
  const seen = startEngine();
  const guru = VideoProjectTimeModelGuru.create();
  expect(guru.setVideoProjectModel(undefined)).toBe(false);
  for (const byteCount of [1024, 1025, 200]) {
    const draft = draftOf(byteCount);
    expect(BMVideoProjectModel.encode(draft).finish()).toHaveLength(byteCount);
    expect(guru.setVideoProjectModel(draft)).toBe(true);
    expect(seen.draft).toEqual(draft);
  }
  expect(seen).toMatchObject({ blocks: [1024, 2048], freed: 1 });
  guru.destroy();
  guru.destroy();
  expect(seen).toMatchObject({ freed: 2, deleted: 1 });
  expect(guru.setVideoProjectModel({})).toBe(false);
  expect(() => guru.getRealRangeOfAsset(1)).toThrow();
});

it("refuses a draft for which the engine has no room, and takes the next", () => {
  const seen = startEngine();
  const guru = VideoProjectTimeModelGuru.create();
  expect(guru.setVideoProjectModel(draftOf(9000))).toBe(false);
  expect(guru.setVideoProjectModel(draftOf(300))).toBe(true);
  expect(seen.blocks).toEqual([1024]);
});

it("answers a builder's questions until the builder starts anew", () => {
  const seen = startEngine();
  const builder = new EditSceneVideoProjectBuilder();
  expect(builder.bindTimeModelGuruVideoProject()).toBe(true);
  expect(builder.getRealRangeOfAsset(3)).toEqual({ startTime: 3, endTime: 4 });
  builder.fetchModel();
  expect(seen.deleted).toBe(1);
});
