import { describe, expect, it } from "vitest";
import { BMAssetMediaType, BMVideoProjectModel, SourceType } from "#draft";
import { sampleMaterial } from "../testing/sample-project.ts";
import { storedDraft } from "../testing/stored-texts.ts";
import { draft2TrackModel, trackModel2Draft } from "./draft-conversion.ts";
import {
  newMainClip,
  newOverlayClip,
  newSoundClip,
  newStickerClip,
  newTextClip,
} from "./new-clips.ts";
import { decodeDraft } from "./stored-draft.ts";
import { EmptyModel, isEmptyTrackModel, type TrackModel } from "./track-model.ts";

const film = newMainClip({ url: "https://host/film.mp4", width: 640, height: 360, duration: 9 });
const picture = sampleMaterial(4, "MATERIAL_TYPE_IMAGE");
const text = { text: "Ahoi", startTime: 1, endTime: 2, positionY: 80, fontId: "7", scale: 6 };
const noSprite = { urls: [] };

const cut = { filmTime: 2.5, duration: 4, movedTo: { startTime: 3, endTime: 5 } };

/** Every kind has a clip, some of them on a second track. */
const model: TrackModel = {
  main: [[{ ...film, spriteInfo: [], audioInfo: { audioWaveformUrl: "https://host/wave" } }]],
  video: [
    [newOverlayClip(picture, 0)],
    [{ ...newOverlayClip(sampleMaterial(2, "MATERIAL_TYPE_VIDEO"), 3), home: cut }],
  ],
  sticker: [[newStickerClip(picture, 1)]],
  text: [[], [newTextClip(text, "text")]],
  subtitle: [[{ ...newTextClip(text, "subtitle"), metadata: { fontStyleId: "12" } }]],
  audio: [[newSoundClip(picture, 0), newSoundClip(picture, 4)]],
  music: [[{ ...newSoundClip(picture, 2), name: "Calm" }]],
  keptLooks: { film, captions: [newTextClip(text, "subtitle")] },
};

describe("a draft", () => {
  it("brings every clip back to its kind, track and place, with all that it has", () => {
    const ratio = { num: 9, den: 16 };
    const stored = decodeDraft(storedDraft(trackModel2Draft(model, ratio)));
    expect(stored.aspectRatio).toEqual(ratio);
    expect(draft2TrackModel(stored, noSprite, "https://host/wave")).toEqual(model);
  });

  it("is valid without any clip, and then has the tracks that the page relies on", () => {
    const draft = trackModel2Draft(EmptyModel);
    expect(BMVideoProjectModel.verify(draft)).toBeNull();
    expect(draft).toMatchObject({ majorVersion: 1, minorVersion: 0, trackAssets: [] });
    expect(isEmptyTrackModel(EmptyModel)).toBe(true);
    expect(draft2TrackModel(draft, noSprite)).toEqual({ ...EmptyModel, main: [[]], music: [[]] });
  });

  it("can be written into without changing the model", () => {
    const kept = structuredClone(model);
    const [asset] = trackModel2Draft(kept).trackAssets ?? [];
    if (asset.base) asset.base.volume = 0;
    expect(kept).toEqual(model);
  });

  it("names media by address, and files of the engine by path", () => {
    const { path: _, ...rest } = film;
    const draft = trackModel2Draft({ ...model, main: [[film, { ...rest, path: "b.mp4" }]] });
    expect(draft.trackAssets).toMatchObject([
      { path: film.path },
      { base: { base: { path: "b.mp4" } } },
    ]);
    expect(draft.trackAssets?.[1].path).toBeUndefined();

    const toAddress = (path: string) => (path === "b.mp4" ? "https://host/b.mp4" : path);
    const sent = trackModel2Draft({ ...model, main: [[{ ...rest, path: "b.mp4" }]] }, undefined, [
      toAddress,
    ]);
    expect(draft2TrackModel(sent, noSprite).main[0][0].path).toBe("https://host/b.mp4");
  });

  it("of other hands is completed", () => {
    const urls = ["https://host/sprite.jpg"];
    const made = draft2TrackModel(
      {
        trackAssets: [
          {
            path: "https://host/late.mp4",
            base: { base: { displayRange: { startTime: 5, endTime: 6 } } },
          },
          {
            path: "https://host/still.png",
            base: {},
            mediaType: BMAssetMediaType.ASSET_MEDIA_TYPE_UNKNOWN,
          },
        ],
        audioAssets: [{ sourceType: SourceType.SOURCE_MUSIC, trackIndex: -3 }],
        compTextAssets: [{ trackIndex: 2 ** 31 - 1 }],
      },
      { urls, column: 10, unitWidth: 160, unitHeight: 90, intervalTime: 1000 },
    );
    expect(made.main[0]).toMatchObject([
      { type: "image", base: { volume: 1, propertyKeyFrames: [{ assetTransform: {} }] } },
      { type: "video", spriteInfo: [{ url: urls[0], column: 10 }] },
    ]);
    expect(made.music[0]).toHaveLength(1);
    expect(made.text.flat()[0].base.compInfo.layerInfos[0].textInfo).toEqual({});
  });
});
