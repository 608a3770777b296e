import { describe, expect, it, vi } from "vitest";
import type { AssetTransform, BMVideoTrackAssetModel } from "#draft";
import { mediaAddress, secondOfColour, showPictureAt } from "#testing/browser";
import { card, Stage } from "./test-stage.ts";

const red = [255, 0, 0];
const green = [0, 255, 0];
const blue = [0, 0, 255];
const black = [0, 0, 0];

function clip(
  id: number,
  startTime: number,
  endTime: number,
  assetTransform?: AssetTransform,
): BMVideoTrackAssetModel {
  const base = {
    id,
    displayRange: { startTime, endTime },
    clipRange: { startTime: 0, endTime: 9 },
  };
  return { path: "a.mp4", base: { base, propertyKeyFrames: [{ assetTransform }] } };
}

describe("pictures", () => {
  it("are fitted or cover the frame, first row first, over black", () => {
    const stage = new Stage(160, 90);
    const pictures = { 1: card(100, 100, "#f00", "#0f0") };
    stage.load({ trackAssets: [clip(1, 0, 2)] });
    expect(stage.render(0, pictures)).toEqual({ isRendered: true, glErrorCode: 0 });
    expect([stage.colourAt(10, 50), stage.colourAt(30, 10), stage.colourAt(30, 90)]).toEqual([
      black,
      green,
      red,
    ]);
    expect(stage.colourAt(70, 10)).toEqual(red);

    const covering = clip(1, 0, 2);
    stage.load({
      trackAssets: [{ ...covering, base: { ...covering.base, positioningMethod: 2 } }],
    });
    stage.render(0, pictures);
    expect([stage.colourAt(1, 1), stage.colourAt(99, 1), stage.colourAt(1, 99)]).toEqual([
      green,
      red,
      red,
    ]);
  });

  it("leave the page behind the canvas in sight while there is no clip", () => {
    const stage = new Stage(20, 20);
    const alpha = () => {
      const pixel = new Uint8Array(4);
      stage.gl.readPixels(9, 9, 1, 1, stage.gl.RGBA, stage.gl.UNSIGNED_BYTE, pixel);
      return pixel[3];
    };
    stage.load({ trackAssets: [clip(1, 0, 2)] });
    stage.render(0);
    expect(alpha()).toBe(255);
    stage.load({});
    stage.render(0);
    expect(alpha()).toBe(0);
  });

  it("come back after the canvas had no size", () => {
    const stage = new Stage(0, 0);
    stage.load({ trackAssets: [clip(1, 0, 2)] });
    const done = { isRendered: true, glErrorCode: 0 };
    expect(stage.render(1, { 1: card(10, 10, "#f00") })).toEqual(done);
    stage.resize(50.7, 40);
    expect(stage.render(1, { 1: card(10, 10, "#f00") })).toEqual(done);
    expect(stage.colourAt(50, 50)).toEqual(red);
  });

  it("follow the first key frame: centre, scale, clockwise turn, opacity", () => {
    const stage = new Stage(100, 100);
    const transform = { positionX: 25, positionY: 75, scaleX: 50, scaleY: 50, rotate: 90 };
    stage.load({ trackAssets: [clip(1, 0, 2)], subTrackAssets: [clip(2, 0, 2, transform)] });
    const pictures = { 1: card(10, 10, "#00f"), 2: card(100, 100, "#f00", "#0f0") };
    stage.render(1, pictures);
    // The green quarter was at the top left and is now at the top right of the small picture.
    expect(stage.colourAt(10, 60)).toEqual(red);
    expect(stage.colourAt(40, 60)).toEqual(green);
    expect(stage.colourAt(60, 60)).toEqual(blue);
    expect(stage.colourAt(40, 45)).toEqual(blue);

    stage.load({
      trackAssets: [clip(1, 0, 2)],
      subTrackAssets: [clip(2, 0, 2, { transparent: 60 })],
    });
    stage.render(1, pictures);
    const [r, , b] = stage.colourAt(90, 90);
    expect([r, b].map((part) => Math.round(part / 10))).toEqual([10, 15]);
  });

  it("are chosen by the draft, whatever is sent, and uploaded once", () => {
    const stage = new Stage(100, 100);
    stage.load({ trackAssets: [clip(1, 0, 0.6), clip(2, 0.6, 2)], stickerAssets: [] });
    const pictures = { 1: card(10, 10, "#f00"), 2: card(10, 10, "#00f") };
    const colourAt = (seconds: number) => {
      stage.render(seconds, pictures);
      return stage.colourAt(50, 50);
    };
    // 15 frames of 0.04 s add up to a little less than 0.6.
    const cut = Array.from({ length: 15 }, () => 0.04).reduce((sum, frame) => sum + frame, 0);
    expect([0, 0.56, cut, 0.6, 2, 2.1].map(colourAt)).toEqual([red, red, blue, blue, blue, black]);
    expect(stage.uploads).toEqual([pictures[1], pictures[2]]);
  });

  it("change with their film, which is reduced to where it is shown small", async () => {
    const film = document.createElement("video");
    film.crossOrigin = "anonymous";
    film.src = mediaAddress("film.mp4");
    const secondsSeen = async (stage: Stage) => {
      stage.load({ trackAssets: [clip(1, 0, 9)] });
      const seconds: number[] = [];
      for (const second of [3, 5]) {
        await showPictureAt(film, second + 0.5);
        stage.render(second, { 1: film });
        seconds.push(secondOfColour(...stage.colourAt(5, 5)));
      }
      return seconds;
    };
    const [large, small] = [new Stage(640, 360), new Stage(320, 180)];
    expect([await secondsSeen(large), large.uploads.length]).toEqual([[3, 5], 2]);
    expect([await secondsSeen(small), small.uploads.length]).toEqual([[3, 5], 0]);
  });

  it.each([
    ["smpte170m", "bt601", false],
    ["bt709", "bt709", false],
    ["bt709", "bt709", true],
  ] as const)(
    "have the browser's colours from the planes of a film: %s %s, full range %s",
    (matrix, standard, isFullRange) => {
      // Odd sizes, for which the planes of colours are rounded up: 5 x 3 and twice 3 x 2.
      const bytes = new Uint8Array([
        ...Array(15).fill(90),
        ...Array(6).fill(100),
        ...Array(6).fill(170),
      ]);
      const size = { width: 5, height: 3 };
      const layout = [
        { offset: 0, stride: 5 },
        { offset: 15, stride: 3 },
        { offset: 21, stride: 3 },
      ] as const;
      const frame = new VideoFrame(bytes, {
        format: "I420",
        codedWidth: 5,
        codedHeight: 3,
        timestamp: 0,
        colorSpace: {
          matrix,
          fullRange: isFullRange,
          primaries: "bt709",
          transfer: "iec61966-2-1",
        },
      });
      const context = new OffscreenCanvas(5, 3).getContext("2d");
      context?.drawImage(frame, 0, 0);
      frame.close();
      const expected = [...(context?.getImageData(2, 1, 1, 1).data ?? [])].slice(0, 3);

      const stage = new Stage(50, 30);
      stage.load({ trackAssets: [clip(1, 0, 2)] });
      stage.render(1, { 1: { bytes, layout, ...size, standard, isFullRange } });
      for (const place of [1, 50, 99]) {
        const colour = stage.colourAt(place, place);
        const error = colour.map((part, index) => Math.abs(part - (expected[index] ?? 0)));
        expect(Math.max(...error), `${colour} for ${expected}`).toBeLessThan(5);
      }
    },
  );

  it("hold no more textures than a frame shows, however often the draft changes", () => {
    const stage = new Stage(100, 100);
    const made = vi.spyOn(stage.gl, "createTexture");
    const freed = vi.spyOn(stage.gl, "deleteTexture");
    const held = () => made.mock.calls.length - freed.mock.calls.length;
    const counts = Array.from({ length: 20 }, (_, index) => {
      const background = { currentFrameBlurOptions: { gaussianBlurRadius: index / 400 } };
      const main = clip(index + 1, 0, 2);
      const text = { base: { displayRange: main.base?.base?.displayRange, id: 100 + index } };
      const compInfo = { layerInfos: [{ textInfo: { text: `${index}` } }] };
      stage.load({
        trackAssets: [{ ...main, base: { ...main.base, paddingAreaOptions: background } }],
        compTextAssets: [{ base: { base: text.base, compInfo } }],
      });
      stage.render(1, { [index + 1]: card(10, 20, "#f00") });
      return held();
    });
    // The film, the text and two for the blur.
    expect(Math.max(...counts)).toBe(4);
    stage.engine.delete();
    expect(held()).toBe(0);
  });
});
