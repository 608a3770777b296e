import { beforeAll, describe, expect, it } from "vitest";
import {
  type AssetTransform,
  type BMVideoTrackAssetModel,
  type PaddingAreaOptions,
  PaddingAreaOptionsType,
  type TextInfoModel,
} from "#draft";
// Any font that the packages bring along will do.
import fontAddress from "../../../node_modules/jsdoc/templates/default/static/fonts/OpenSans-Bold-webfont.woff?url";
import { loadDefaultFace } from "./fonts.ts";
import { card, Stage } from "./test-stage.ts";

const always = { startTime: 0, endTime: 9 };
const tall = card(50, 100, "#00f");
const halves = card(200, 100, "#000", "#f00");

function clip(id: number, paddingAreaOptions?: PaddingAreaOptions): BMVideoTrackAssetModel {
  const base = { id, clipRange: always, displayRange: always, duration: 9 };
  return { path: "a.mp4", base: { base, paddingAreaOptions } };
}

function caption(textInfo: TextInfoModel, assetTransform: AssetTransform) {
  const base = { id: 7, displayRange: always };
  const compInfo = { layerInfos: [{ textInfo: { textColor: 0xffffff, ...textInfo } }] };
  return { base: { base, compInfo, propertyKeyFrames: [{ assetTransform }] } };
}

/** The box of everything that isn't black, in percent of the frame. */
function litBox({ canvas: { width, height }, gl }: Stage) {
  const pixels = new Uint8Array(width * height * 4);
  gl.readPixels(0, 0, width, height, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
  const lit = [...pixels.keys()].filter((at) => at % 4 === 0 && (pixels[at] ?? 0) > 60);
  const columns = lit.map((at) => (at / 4) % width);
  const rows = lit.map((at) => Math.floor(at / 4 / width));
  const [left, right] = [Math.min(...columns) / width, (Math.max(...columns) + 1) / width];
  const [top, bottom] = [Math.min(...rows) / height, (Math.max(...rows) + 1) / height];
  return { left: left * 100, right: right * 100, top: top * 100, bottom: bottom * 100 };
}

describe("the frame behind a main clip", () => {
  it("shows a colour, the picture itself or another picture, once or repeated", () => {
    const stage = new Stage(200, 100);
    const cornerBehind = (padding: PaddingAreaOptions) => {
      expect(stage.load({ trackAssets: [clip(1, padding)] })).toBe(true);
      stage.render(1, { 1: tall, "1_bg_video": halves });
      expect(stage.colourAt(50, 50)).toEqual([0, 0, 255]);
      return stage.colourAt(2, 4);
    };
    const { COLOR, FRAME, IMAGE, PATTERN } = PaddingAreaOptionsType;
    expect(cornerBehind({ currentType: COLOR, color: { green: 0.6, alpha: 1 } })).toEqual([
      0, 153, 0,
    ]);
    expect(cornerBehind({ currentType: FRAME })).toEqual([0, 0, 255]);
    expect(cornerBehind({ currentType: PATTERN })).toEqual([0, 0, 0]);
    expect(cornerBehind({ currentType: IMAGE })).toEqual([255, 0, 0]);
    // In a frame of 1440 by 720 the picture has its own 200 by 100: its middle is in the frame's.
    cornerBehind({ currentType: IMAGE, image: { positioningMethod: 1 } });
    expect([3, 10, 18].map((x) => stage.colourAt(x, 45))).toEqual([
      [255, 0, 0],
      [0, 0, 0],
      [255, 0, 0],
    ]);
  });

  it("is blurred as far as the draft says", () => {
    const stage = new Stage(400, 200);
    const hidden = {
      ...clip(1),
      base: { ...clip(1).base, propertyKeyFrames: [{ assetTransform: { scaleX: 0, scaleY: 0 } }] },
    };
    const redAcrossEdge = (gaussianBlurRadius: number) => {
      const paddingAreaOptions = { currentFrameBlurOptions: { type: 1, gaussianBlurRadius } };
      stage.load({ trackAssets: [{ ...hidden, base: { ...hidden.base, paddingAreaOptions } }] });
      stage.render(1, { 1: halves });
      return [40, 45, 50, 55, 60].map((x) => stage.colourAt(x, 20)[0]);
    };
    expect(redAcrossEdge(0)).toEqual([255, 255, expect.any(Number), 0, 0]);
    // A Gaussian of 5 % of the width: 5 % before the edge 84 % of the light is left, 5 % behind it 16 %.
    const [, before = 0, , behind = 0, far = 0] = redAcrossEdge(0.05);
    expect(Math.abs(before - 0.84 * 255)).toBeLessThan(12);
    expect(Math.abs(behind - 0.16 * 255)).toBeLessThan(12);
    expect(far).toBeLessThan(20);
  });
});

it("main clips that overlap fade into one another, backgrounds included", () => {
  const stage = new Stage(200, 100);
  const [from, to] = [
    clip(1),
    clip(2, { currentType: PaddingAreaOptionsType.COLOR, color: { red: 1, alpha: 1 } }),
  ];
  if (from.base?.base) from.base.base.displayRange = { startTime: 0, endTime: 5 };
  if (to.base?.base) to.base.base.displayRange = { startTime: 4, endTime: 9 };
  stage.load({ trackAssets: [from, to] });
  const colours = [3.9, 4.25, 5.1].map((seconds) => {
    stage.render(seconds, { 1: card(200, 100, "#0f0"), 2: tall });
    return [stage.colourAt(5, 50), stage.colourAt(50, 50)];
  });
  expect(colours).toEqual([
    [
      [0, 255, 0],
      [0, 255, 0],
    ],
    [
      [64, 191, 0],
      [0, 191, 64],
    ],
    [
      [255, 0, 0],
      [0, 0, 255],
    ],
  ]);
});

describe("texts", () => {
  beforeAll(loadDefaultFace);

  it("are as high as their scale says, centred on their position, and wrapped", () => {
    const stage = new Stage(400, 200);
    const show = (text: string, transform: AssetTransform) => {
      stage.load({ compTextAssets: [caption({ text }, transform)] });
      stage.render(1);
      return litBox(stage);
    };
    const box = show("dHp", { positionX: 25, positionY: 75, scaleX: 20, scaleY: 20 });
    expect((box.left + box.right) / 2).toBeCloseTo(25, 0);
    expect(Math.abs((box.top + box.bottom) / 2 - 75)).toBeLessThan(2);
    // From the top of "d" to the foot of "p" it's the font size of 20 % of the frame's height.
    expect(Math.abs(box.bottom - box.top - 20)).toBeLessThan(2);

    const wrapped = show("HHHH ".repeat(12), { scaleX: 20, scaleY: 20 });
    expect(wrapped.right - wrapped.left).toBeLessThan(91);
    expect(wrapped.bottom - wrapped.top).toBeGreaterThan(50);
    // Far larger than any texture, or turned inside out, but the frame is drawn without an error.
    for (const scaleX of [100, -20]) {
      stage.load({ compTextAssets: [caption({ text: "words ".repeat(400) }, { scaleX })] });
      expect(stage.render(1)).toEqual({ isRendered: true, glErrorCode: 0 });
    }
  });

  it("have colour, opacity, outline and glow", () => {
    const stage = new Stage(540, 540);
    const bar = (info: TextInfoModel) => {
      stage.load({ compTextAssets: [caption({ text: "█", ...info }, { scaleX: 50, scaleY: 50 })] });
      stage.render(1);
      return { middle: stage.colourAt(50, 50), ...litBox(stage) };
    };
    const plain = bar({ textColor: 0x8040ff, textColorAlpha: 100 });
    expect(plain.middle).toEqual([128, 64, 255]);
    expect(bar({ textColor: 0xffffff, textColorAlpha: 40 }).middle).toEqual([102, 102, 102]);
    // Half of an outline of 50 / 5 pixels lies outside of the letter, in a frame of 540.
    const outlined = bar({ textColor: 0, stroke: [{ color: 0xff0000, width: 50 }] });
    expect(outlined.middle).toEqual([0, 0, 0]);
    expect(plain.left - outlined.left).toBeCloseTo(0.9, 0);
    const glowing = bar({ shadowColor: 0xff0000, shadowIntensity: 20, shadowAlpha: 100 });
    expect(plain.left - glowing.left).toBeGreaterThan(1);
    // Black stands for no glow.
    stage.load({
      trackAssets: [clip(1, { currentType: PaddingAreaOptionsType.COLOR, color: { green: 1 } })],
      compTextAssets: [caption({ text: "█", shadowIntensity: 20 }, { scaleX: 50, scaleY: 50 })],
    });
    stage.render(1);
    expect(stage.colourAt(plain.left - 2, 50)).toEqual([0, 255, 0]);
  });

  it("look alike in a frame of any size and shape", () => {
    const effects = [
      { stroke: [{ color: 0xff0000, width: 100 }] },
      { shadowColor: 0xff0000, shadowIntensity: 50, shadowAlpha: 100 },
      { letterSpace: 50 },
    ];
    /** How much wider each makes a text, in percent of the frame's shorter side. */
    const growthIn = (width: number, height: number) => {
      const stage = new Stage(width, height);
      const widthOf = (info: TextInfoModel) => {
        stage.load({ compTextAssets: [caption({ text: "██", ...info }, { scaleX: 20 })] });
        stage.render(1);
        const { left, right } = litBox(stage);
        return ((right - left) * width) / Math.min(width, height);
      };
      return effects.map((info) => widthOf(info) - widthOf({}));
    };
    const [outline = 0, glow = 0, space = 0] = growthIn(960, 540);
    expect(outline).toBeCloseTo(3.7, 0);
    expect(glow).toBeGreaterThan(3);
    expect(space).toBeCloseTo(9.3, 0);
    for (const [width, height] of [
      [480, 270],
      [270, 480],
    ] as const) {
      const [otherOutline, otherGlow, otherSpace] = growthIn(width, height);
      expect(otherOutline).toBeCloseTo(outline, 0);
      expect(otherGlow).toBeCloseTo(glow, 0);
      expect(otherSpace).toBeCloseTo(space, 0);
    }
  });

  it("have lines under them, room between letters and lines, a width and a glow aside", () => {
    const stage = new Stage(540, 540);
    const show = (text: string, info: TextInfoModel = {}) => {
      stage.load({ compTextAssets: [caption({ text, ...info }, { scaleX: 10, scaleY: 10 })] });
      stage.render(1);
      const { left, right, top, bottom } = litBox(stage);
      return { left, top, bottom, width: right - left, height: bottom - top };
    };
    const [letters, lines] = ["HHH", "H\nH"].map((text) => show(text));
    const underlined = show("HHH", { underline: true });
    expect(underlined.top).toBe(letters.top);
    expect(underlined.bottom - letters.bottom).toBeGreaterThan(1);
    // Two gaps of 20 pixels, in a frame of 540.
    expect(show("HHH", { letterSpace: 20 }).width - letters.width).toBeCloseTo(7.4, 0);
    expect(show("H\nH", { lineSpace: 50 }).height - lines.height).toBeCloseTo(5, 0);
    const autoWrap = { hadAdjustMaxWidth: true, docWidth: 60 };
    expect(show("H H H H", { autoWrap }).height).toBeGreaterThan(lines.height - 1);
    const glow = { shadowColor: 0xffffff, shadowIntensity: 1, shadowShift: { x: -40, y: 0 } };
    expect(letters.left - show("HHH", glow).left).toBeCloseTo(7.4, -1);
  });

  it("run in the direction of their script", () => {
    const stage = new Stage(400, 200);
    const startsWithBlock = (text: string) => {
      stage.load({ compTextAssets: [caption({ text }, { scaleX: 50, scaleY: 50 })] });
      stage.render(1);
      const { left } = litBox(stage);
      return [40, 45, 50, 55, 60].every((y) => stage.colourAt(left + 1, y)[0] === 255);
    };
    // Like a full stop, a block has no direction of its own.
    expect(["א█", "(ب)█", "o█", "█"].map(startsWithBlock)).toEqual([true, true, false, true]);
  });

  it("have the same faces as in exports, where Chinese marks stand left", () => {
    const stage = new Stage(400, 200);
    stage.load({ compTextAssets: [caption({ text: "！" }, { scaleX: 50, scaleY: 50 })] });
    stage.render(1);
    // In percent of the frame, where the sign takes 25 around the middle.
    const { left, right } = litBox(stage);
    expect((left + right) / 2).toBeLessThan(46);
  });

  it("give the box around them, and none for other ids", () => {
    const stage = new Stage(400, 200);
    const transform = { positionX: 30, positionY: 80, scaleX: 10, scaleY: 10, rotate: 15 };
    stage.load({ compTextAssets: [caption({ text: "one\ntwo" }, transform)] });
    const { compTextId, outerBound } = stage.engine._GetCompTextBox(7, false, undefined);
    expect(compTextId).toBe(7);
    expect(outerBound).toMatchObject({
      center: { x: 30, y: 80 },
      scale: { x: 10, y: 10 },
      rotate: 15,
    });
    expect(outerBound.size.y).toBeCloseTo(20);
    // "one" takes 1.787 font sizes in the application's own face, whatever fonts the system has.
    expect(outerBound.size.x).toBeCloseTo(8.935, 2);
    expect(() => stage.engine._GetCompTextBox(8, false, undefined)).toThrow("no text");
  });

  it("take a font as soon as it is stored, and the default face while there is none", async () => {
    const stage = new Stage(400, 200);
    const { FS, _AddFont, _SetFonts, returnFontInfoVector } = stage.module;
    const transform = { scaleX: 20, scaleY: 20 };
    const draft = { compTextAssets: [caption({ text: "million", fontId: "3" }, transform)] };
    stage.load(draft);
    const width = () => {
      stage.render(1);
      const { left, right } = litBox(stage);
      return right - left;
    };
    const before = width();

    FS.writeFile("bold.woff", new Uint8Array(await (await fetch(fontAddress)).arrayBuffer()));
    FS.writeFile("film.mp4", "no font");
    await _AddFont({ fontId: "3", fontPath: "bold.woff" });
    const after = width();
    expect(Math.abs(after - before)).toBeGreaterThan(2);
    await expect(_AddFont({ fontId: "3", fontPath: "film.mp4" })).rejects.toThrow(
      "film.mp4 is no font",
    );
    await expect(_AddFont({ fontId: "3", fontPath: "none" })).rejects.toThrow("no file none");
    expect(width()).toBe(after);

    await _SetFonts(returnFontInfoVector());
    expect(width()).toBe(before);
  });
});
