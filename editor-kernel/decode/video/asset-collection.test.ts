import { expect, test } from "vitest";
import { BMAssetMediaType, type BMVideoProjectModel, PaddingAreaOptionsType } from "#draft";
import type { DecodeVideoAsset } from "#editor-kernel/contract";
import { collectAssets, groupAdjacent } from "./asset-collection.ts";
import { ProjectModelStateImpl } from "./project-model-state.ts";

const FILM = "https://host/film.mp4";

function collect(
  draft: BMVideoProjectModel,
  videoAssets: DecodeVideoAsset[],
  templateKey?: string,
) {
  const model = new ProjectModelStateImpl();
  model.setVideoProjectModel(draft);
  return collectAssets({ frameRate: 25, videoAssets, videoMaterials: [] }, model, templateKey);
}

const clip = (id: number, path: string, startTime = 0, endTime = 2) => ({
  path,
  base: { base: { id, duration: 10, clipRange: { startTime, endTime } }, paddingAreaOptions: {} },
});

test("adjacent clips that play their source on form one group", () => {
  const draft = {
    trackAssets: [
      clip(1, FILM, 0, 2),
      clip(2, FILM, 2, 4),
      clip(3, FILM, 4, 6),
      clip(4, FILM, 6, 7),
    ],
  };
  const sources = collect(draft, [
    { assetId: "4", inPoint: 200, outPoint: 225 },
    { assetId: "1", inPoint: 0, outPoint: 50 },
    { assetId: "2", inPoint: 50, outPoint: 100 },
    { assetId: "3", inPoint: 100, outPoint: 150 },
  ]);
  const groups = groupAdjacent(sources.get(FILM)?.assetItems ?? []);
  expect(groups.map((group) => group.map(({ assetId }) => assetId))).toEqual([
    ["1", "2", "3"],
    ["4"],
  ]);
});

test("stills are told by the draft, else by the address; a picture behind a clip is one more", () => {
  const photo = "https://host/photo.png?size=72";
  const named = {
    ...clip(2, "stills/shot"),
    mediaType: BMAssetMediaType.ASSET_MEDIA_TYPE_STATIC_IMAGE,
  };
  const film = clip(1, FILM);
  const currentType = PaddingAreaOptionsType.IMAGE;
  film.base.paddingAreaOptions = { currentType, image: { path: "wall.jpg" } };
  const draft = { trackAssets: [film, named], subTrackAssets: [clip(3, photo), clip(4, "")] };
  const sources = collect(
    draft,
    ["1", "2", "3", "4", "9"].map((assetId) => ({ assetId, inPoint: 0, outPoint: 50 })),
  );
  expect([...sources].map(([path, { isStaticImage }]) => [path, isStaticImage])).toEqual([
    [FILM, false],
    ["wall.jpg", true],
    ["stills/shot", true],
    [photo, true],
  ]);
  expect(sources.get("wall.jpg")?.assetItems).toEqual([
    { assetId: "1_bg_video", inPoint: 0, outPoint: 50 },
  ]);
});

test("a template brings the videos that lie behind and inside it", () => {
  const inner = (id: number, externalAssetId: string) => ({
    base: {
      base: { id, path: `${id}.mp4`, displayRange: { startTime: 1, endTime: 3 } },
      externalAssetId,
    },
  });
  const draft = {
    templateAssets: [
      {
        placeholderTrackAssetId: 7,
        assets: [inner(1, "__bg_video_id__"), inner(2, "__sub_video_id__"), inner(3, "other")],
      },
    ],
  };
  expect([...collect(draft, [], "7").keys()]).toEqual(["1.mp4", "2.mp4"]);
  expect(collect(draft, [], "8").size).toBe(0);
  const model = new ProjectModelStateImpl();
  model.setVideoProjectModel(draft);
  const isBehind = (id: string) => model.isTemplateBackgroundVideo(id, "7");
  expect([isBehind("1"), isBehind("2")]).toEqual([true, false]);
});

test("a clip shows more of its source where a transition overlaps its neighbour", () => {
  const first = clip(1, FILM, 2, 4);
  Object.assign(first.base, { transitionParam: { duration: 1, isOverlayDuration: true } });
  const model = new ProjectModelStateImpl();
  model.setVideoProjectModel({ trackAssets: [first, clip(2, FILM, 5, 7)] });
  expect(model.getAssetCompensateClipRange("1")).toEqual({ startTime: 2, endTime: 4.5 });
  expect(model.getAssetCompensateClipRange("2")).toEqual({ startTime: 4.5, endTime: 7 });
  expect(model.getAssetCompensateClipRange("3")).toBeUndefined();
});
