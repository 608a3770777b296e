/*
 * Pins down the contract of the draft messages: plain objects go through verify, create and encode
 * to bytes, and decode brings them back. The cases cover a full round trip, cutting encoded bytes
 * into pieces that decode on their own, defaults of created messages, a stored draft, and rejected
 * input. Verify reports a bad value by returning text, while decode and cutDraft throw on damaged
 * bytes.
 */
import { describe, expect, it } from "vitest";
import {
  BMAssetMediaType,
  BMVideoProjectModel,
  Color,
  cutDraft,
  PaddingAreaOptionsType,
} from "./index.ts";

describe("the draft's messages", () => {
  it("survive encoding and decoding, the largest ids and absent fields included", () => {
    // The values are picked to break a lossy codec: 0.1 and 2 / 3 would change if stored as 32-bit
    // floats, the ids sit at both ends of the exact integer range, and the zeros in trackIndex and
    // volume must be written rather than dropped as defaults.
    const draft: BMVideoProjectModel = {
      majorVersion: 1,
      aspectRatio: { num: 9, den: 16 },
      trackAssets: [Number.MAX_SAFE_INTEGER, Number.MIN_SAFE_INTEGER].map((id) => ({
        path: "https://host/a.mp4",
        mediaType: BMAssetMediaType.ASSET_MEDIA_TYPE_VIDEO,
        trackIndex: 0,
        base: {
          base: { id, clipRange: { startTime: 0.1, endTime: 2 / 3 } },
          volume: 0,
          propertyKeyFrames: [{ assetTransform: { positionY: 90 } }],
          paddingAreaOptions: { currentType: PaddingAreaOptionsType.FRAME },
        },
      })),
    };
    expect(BMVideoProjectModel.verify(draft)).toBeNull();
    const bytes = BMVideoProjectModel.encode(BMVideoProjectModel.create(draft)).finish();
    // toStrictEqual also fails on keys that hold undefined, so decode must leave an absent field
    // out instead of filling it in.
    expect(BMVideoProjectModel.decode(bytes)).toStrictEqual(draft);
    // The input ends right after announcing a field's length, so decode has to throw rather than
    // return half a draft.
    expect(() => BMVideoProjectModel.decode(new Uint8Array([34, 200, 1]))).toThrow();
  });

  it("can be read in pieces that hold all assets together", () => {
    // Ids 0 to 9 give paths of 9,000 characters and 10 to 29 give 18,000, about 450,000 in all,
    // enough to force several cuts. Each path differs, so a lost, doubled or reordered asset
    // shows.
    const trackAssets = Array.from({ length: 30 }, (_, id) => ({ path: `${id}`.repeat(9000) }));
    const bytes = BMVideoProjectModel.encode({ majorVersion: 1, trackAssets }).finish();
    const pieces = [...cutDraft(bytes)].map((piece) => BMVideoProjectModel.decode(piece));
    expect(pieces.length).toBeGreaterThan(2);
    expect(pieces.flatMap((piece) => piece.trackAssets ?? [])).toEqual(trackAssets);
    // The default [] makes flatMap skip pieces without a version, so the result [1] proves that
    // exactly one piece carries it.
    expect(pieces.flatMap(({ majorVersion = [] }) => majorVersion)).toEqual([1]);
    // Spreading runs the cutting to its end, which is needed if the missing last byte is noticed
    // only at the final piece.
    expect(() => [...cutDraft(bytes.subarray(0, -1))]).toThrow();
  });

  it("read defaults where a created message has no value", () => {
    const draft = BMVideoProjectModel.create({ majorVersion: 1 });
    expect([draft.minorVersion, draft.aspectRatio, draft.trackAssets]).toEqual([0, undefined, []]);
    expect(Color.create({ red: 1 }).alpha).toBe(0);
    // Only the field that was set is written: 8 is the tag of field 1 as a varint, 1 its value.
    // Defaults that were merely read add no bytes.
    expect([...BMVideoProjectModel.encode(draft).finish()]).toEqual([8, 1]);
  });

  // The service keeps drafts as bytes: a field with another number would lose what users made.
  it("read what earlier versions stored", () => {
    // Keep this text fixed. Regenerating it with the current encoder would let a changed field
    // number pass, since encoder and decoder would still agree.
    const stored =
      "CAEirQEKlwEKMwgHGQAAAAAAACJAIhIJAAAAAAAA8D8RAAAAAAAACEAqEgkAAAAAAAAAABEAAAAAAAAAQCEAAAAA" +
      "AADgPygBMQAAAAAAAABASi8SLRkAAAAAAABEQCEAAAAAAABOQCkAAAAAAABUQDEAAAAAAIBWQDkAAAAAAAAUQFIZ" +
      "CAESCQkAAAAAAADwPyIKGgh3YWxsLmpwZ1gCEgVhLm1wNBgBgAEAigEERmlsbSogChsKBxIFYi5tcDMZAAAAAAAA" +
      "8D8hAAAAAAAAAECQAQJKJAoeEhwKGgoYCgVIZWxsbxD/ATIBM1IJEQAAAAAAABBAmgEBOQ==";
    // atob yields one character per byte, so each character code is the byte itself.
    const bytes = Uint8Array.from(atob(stored), (character) => character.charCodeAt(0));
    expect(BMVideoProjectModel.decode(bytes)).toEqual({
      majorVersion: 1,
      trackAssets: [
        {
          base: {
            base: {
              id: 7,
              duration: 9,
              clipRange: { startTime: 1, endTime: 3 },
              displayRange: { startTime: 0, endTime: 2 },
            },
            volume: 0.5,
            isMute: true,
            speed: 2,
            propertyKeyFrames: [
              {
                assetTransform: { positionX: 40, positionY: 60, scaleX: 80, scaleY: 90, rotate: 5 },
              },
            ],
            paddingAreaOptions: { currentType: 1, color: { red: 1 }, image: { path: "wall.jpg" } },
            positioningMethod: 2,
          },
          path: "a.mp4",
          mediaType: 1,
          trackIndex: 0,
          name: "Film",
        },
      ],
      audioAssets: [
        { base: { base: { path: "b.mp3" }, volume: 1, fadeInDuration: 2 }, sourceType: 2 },
      ],
      compTextAssets: [
        {
          base: {
            compInfo: {
              layerInfos: [
                {
                  textInfo: { text: "Hello", textColor: 255, fontId: "3", stroke: [{ width: 4 }] },
                },
              ],
            },
          },
          fontStyleId: "9",
        },
      ],
    });
  });

  it.each([
    ["a text for a number", { majorVersion: "1" }, "majorVersion"],
    ["a fraction", { aspectRatio: { num: 1.5 } }, "aspectRatio.num"],
    ["an integer wider than its field", { aspectRatio: { num: 2 ** 40 } }, "aspectRatio.num"],
    ["an unknown media type", { trackAssets: [{ mediaType: 9 }] }, "trackAssets.mediaType"],
    ["an id as text", { trackAssets: [{ base: { base: { id: "7" } } }] }, "base.base.id"],
    ["an id beyond 64 bits", { trackAssets: [{ base: { base: { id: 2 ** 63 } } }] }, "base.id"],
    ["no list", { trackAssets: {} }, "trackAssets"],
    ["a number for an asset", { audioAssets: [7] }, "audioAssets"],
  ])("refuse %s", (_, draft, field) => {
    // The path names fields without list indexes, as in trackAssets.mediaType, and some rows give
    // only its tail, hence toContain. A draft that passed would give null and fail here.
    expect(BMVideoProjectModel.verify(draft)).toContain(field);
  });
});
