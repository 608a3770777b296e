import { describe, expect, it } from "vitest";
import { BMVideoProjectModel } from "#draft";
import { setBuilderMediaStreamUrl } from "./common.ts";
import { CompoundEffectBuilder } from "./filter.ts";
import { BMVideoAnimatedSubAssetBuilder } from "./sticker-asset.ts";
import { BMCompTextAssetBuilder } from "./text-asset.ts";
import { BMVideoTrackAssetBuilder } from "./track-asset.ts";
import { VideoAssetBuilder } from "./video-asset.ts";

describe("asset builders", () => {
  it("hand out one complete asset after the other, each with ids of its own", () => {
    const builder = new VideoAssetBuilder();
    const [first, second] = [builder.fetchModel(), builder.fetchModel()];
    expect(first).toMatchObject({
      duration: 2,
      clipRange: { startTime: 0, endTime: 2 },
      displayRange: { startTime: 0, endTime: 2 },
    });
    expect(first.id).not.toBe(second.id);
    expect(first.clipRange).not.toBe(second.clipRange);

    const clip = new BMVideoTrackAssetBuilder().fetchModel();
    expect(clip.base).toMatchObject({
      volume: 1,
      speed: 1,
      propertyKeyFrames: [{ assetTransform: { positionX: 50, scaleX: 100, transparent: 0 } }],
      paddingAreaOptions: { currentType: 3, color: { red: 0, alpha: 1 } },
    });
    expect(BMVideoProjectModel.verify({ trackAssets: [clip] })).toBeNull();
    expect(new CompoundEffectBuilder().fetchModel()).toMatchObject({
      videoFilterModel: {},
      keyFrameEnable: false,
    });
  });

  it.each([
    ["https://host/a.mp4", { path: "https://host/a.mp4", inner: "" }],
    ["media/a.mp4", { path: "", inner: "media/a.mp4" }],
  ])("keep %s where it is read from", (address, expected) => {
    const builder = new BMVideoTrackAssetBuilder();
    setBuilderMediaStreamUrl(builder, address);
    const { path, base } = builder.fetchModel();
    expect({ path, inner: base?.base?.path }).toEqual(expected);
  });

  it("set what belongs together at once", () => {
    const sticker = new BMVideoAnimatedSubAssetBuilder();
    sticker.duration = 7;
    expect(sticker.fetchModel().base).toMatchObject({ duration: 7, base: { duration: 7 } });

    const text = new BMCompTextAssetBuilder();
    text.text = "Hello";
    text.scale = 12;
    const { base } = text.fetchModel();
    expect(base?.propertyKeyFrames?.[0]?.assetTransform).toMatchObject({ scaleX: 12, scaleY: 12 });
    expect(base?.compInfo?.layerInfos).toMatchObject([
      { textInfo: { text: "Hello", textColor: 0xffffff, fontId: "-1" } },
    ]);
  });

  it("edit an existing message in place and hand out copies of it", () => {
    const text = { base: { base: { id: 7 } } };
    const builder = new BMCompTextAssetBuilder(text);
    builder.positionY = 90;
    const copy = builder.fetchModel();
    expect(text).toMatchObject({
      base: { base: { id: 7 }, propertyKeyFrames: [{ assetTransform: { positionY: 90 } }] },
    });
    expect(copy).toEqual(text);
    expect(copy.base).not.toBe(text.base);

    const message = new BMCompTextAssetBuilder().fetchModel();
    const copied = new BMCompTextAssetBuilder(message).fetchModel();
    expect(copied.base?.bindTrackId, "an absent number of a copied message").toBe(0);
  });
});
