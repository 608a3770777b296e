/*
 * Draws pictures of four coloured quadrants through both sinks in a real browser and checks the
 * pixels that come out. The table of cases turns, fits and stretches them and compares the colours
 * near the corners. Another test holds the two sinks against each other for 10 bit samples, and
 * the last takes the WebGL context away and gives it back. The cases share one converter, which
 * the sinks don't destroy because it is passed in.
 */
import { expect, inject, test } from "vitest";
import { DefaultLogger } from "#logging";
import { displaySizeBySar, playerSettings } from "#player/base";
import type { YuvFrame } from "#player/pipeline";
import { createQuadrants } from "#player/testing/yuv-quadrants";
import { CanvasOutput } from "../../canvas/canvas-output.ts";
import { PictMode } from "../../canvas/pict-mode.ts";
import { VeskPlayerYUV2RGB } from "../../yuv2rgb/index.ts";
import { Canvas2dFrame } from "./canvas2d-frame.ts";
import { WebglFrame } from "./webgl-frame.ts";

/**
 * What a case changes from the defaults in draw(): no rotation, contain, and an area of 320 by
 * 180.
 */
interface Shown {
  rotation?: number;
  mode?: PictMode;
  area?: [width: number, height: number];
}

// Its map takes a while to build.
const converter = new VeskPlayerYUV2RGB({ logger: DefaultLogger });

/** Draws pictures as the renderer does, and answers the pixels of the canvas. */
async function draw(
  type: "webgl" | "canvas2d",
  pictures: YuvFrame[],
  { rotation = 0, mode = PictMode.contain, area = [320, 180] }: Shown,
  map = converter,
): Promise<ImageData> {
  const canvas = document.createElement("canvas");
  const output = new CanvasOutput(DefaultLogger, {}, canvas);
  output.updateCanvasSize(...area);
  // A canvas sticks to the first type of context it gives out, so just the getter for the wanted
  // type is read.
  const { webgl, canvas2d } =
    type === "webgl" ? { webgl: output.webgl } : { canvas2d: output.canvas2d };
  const sink = webgl
    ? new WebglFrame(DefaultLogger, webgl)
    : canvas2d && new Canvas2dFrame(DefaultLogger, canvas2d, {}, map);
  sink?.setPictMode(mode);
  for (const picture of pictures) {
    const { format } = picture;
    const size = displaySizeBySar(format.width, format.height, format.sar);
    output.updateFormatSize(size.width, size.height, rotation);
    // The WebGL sink takes its viewport from these fields, so they must be set before the picture
    // is drawn.
    format.displayWidth = output.displaySize.w;
    format.displayHeight = output.displaySize.h;
    await sink?.drawFrame(picture, undefined, rotation);
  }
  // A 2D copy lets the pixels of both sinks be read in the same way. It is taken before destroy(),
  // which gives up the WebGL context.
  const copy = new OffscreenCanvas(canvas.width, canvas.height).getContext("2d");
  copy?.drawImage(canvas, 0, 0);
  const pixels = copy?.getImageData(0, 0, canvas.width, canvas.height);
  sink?.destroy();
  if (!pixels) throw new Error("no pixels");
  return pixels;
}

/** The colours near the four corners, by their letters; a dot where nothing is drawn. */
function cornersOf({ data, width, height }: ImageData): string {
  const at = (x: number, y: number) => {
    // Four bytes make a pixel. In 320 by 180, the point (0.9, 0.1) is column 288 of row 18, so its
    // bytes start at (18 * 320 + 288) * 4 = 24192.
    const start = (Math.floor(y * height) * width + Math.floor(x * width)) * 4;
    const [red = 0, green = 0, blue = 0, alpha = 0] = data.subarray(start, start + 4);
    if (alpha === 0) return ".";
    // Rounds each channel to on or off, so small errors of conversion don't matter. Mixtures such
    // as yellow, 110, become a question mark.
    const isOn = [red, green, blue].map((value) => (value > 128 ? 1 : 0)).join("");
    return { "100": "R", "010": "G", "001": "B", "111": "W" }[isOn] ?? "?";
  };
  // Upper left, upper right, lower left, lower right: the untouched picture reads RGBW.
  return at(0.1, 0.1) + at(0.9, 0.1) + at(0.1, 0.9) + at(0.9, 0.9);
}

const { contain, cover, fill } = PictMode;

// At 90 degrees the lower left blue moves to the upper left and the red to the upper right, hence
// BRWG. Contained in 900 by 180, the picture spans columns 290 to 610, while the probes at 90 and
// 810 hit the empty margins.
test.each([
  ["as it is", {}, "RGBW"],
  ["a phone's upright film", { rotation: 90, area: [180, 320] }, "BRWG"],
  ["upside down", { rotation: 180 }, "WBGR"],
  ["turned to the left", { rotation: 270, area: [180, 320] }, "GWRB"],
  ["between two margins", { mode: contain, area: [900, 180] }, "...."],
  ["cut to fill a wide area", { mode: cover, area: [900, 180] }, "RGBW"],
  ["cut to fill a tall area", { mode: cover, area: [180, 900], rotation: 90 }, "BRWG"],
  ["stretched", { mode: fill, area: [900, 180] }, "RGBW"],
  ["pixels of half the width", { area: [320, 180], sar: { width: 1, height: 2 } }, "...."],
] satisfies [string, Shown & { sar?: object }, string][])("%s", async (_, shown, corners) => {
  for (const type of ["webgl", "canvas2d"] as const) {
    const picture = createQuadrants(320, 180);
    if ("sar" in shown) picture.format.sar = shown.sar;
    // Nothing may be left of the picture before.
    const pictures = [createQuadrants(320, 180), picture];
    expect(cornersOf(await draw(type, pictures, shown)), type).toBe(corners);
  }
});

test("deep pictures have the same colours with and without a graphics processor", async () => {
  playerSettings.decoderUrl = `${inject("webService").staticAddress}/decoders/`;
  // A converter builds its map once, for the bit depth of its first picture, so the shared one
  // won't do for 10 bits.
  const deep = new VeskPlayerYUV2RGB({ logger: DefaultLogger });
  const byGraphics = await draw("webgl", [createQuadrants(64, 36, 10)], {});
  const byProcessor = await draw("canvas2d", [createQuadrants(64, 36, 10)], {}, deep);
  // The sink also draws with a converter in the error state, so drawn pixels alone wouldn't prove
  // that the map is whole.
  expect(deep.readyState).toBe("complete");
  const differences = byGraphics.data.map((value, index) =>
    Math.abs(value - byProcessor.data[index]),
  );
  // Where colours meet only one of the two mixes them.
  expect(differences.filter((difference) => difference > 3).length).toBeLessThan(64 * 36 * 0.5);
  expect(cornersOf(byProcessor)).toBe(cornersOf(byGraphics));
  deep.destroy();
});

test("a graphics processor that comes back shows the last picture again", async () => {
  const output = new CanvasOutput(DefaultLogger, {}, document.createElement("canvas"));
  const gl = output.webgl;
  const loss = gl?.getExtension("WEBGL_lose_context");
  if (!gl || !loss) throw new Error("no WebGL");
  const sink = new WebglFrame(DefaultLogger, gl);
  const colour = () => {
    const pixel = new Uint8Array(4);
    // WebGL counts rows from the bottom: row 100 of 150 is in the upper half and column 20 at the
    // left, so this is the red quadrant. On a lost context nothing is read and the value stays 0.
    gl.readPixels(20, 100, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
    return pixel[0];
  };
  const picture = createQuadrants(320, 180);
  Object.assign(picture.format, { displayWidth: 300, displayHeight: 150 });
  sink.drawFrame(picture);
  expect(colour()).toBeGreaterThan(200);
  const isLost = new Promise((resolve) => {
    output.canvas.addEventListener("webglcontextlost", resolve, { once: true });
  });
  loss.loseContext();
  await isLost;
  // It can only be restored once everybody has heard of the loss.
  await new Promise((resolve) => setTimeout(resolve));
  // Drawn while the context is away, so the sink can just remember it. The red seen later must
  // come from its own redrawing after the restore.
  sink.drawFrame(picture);
  loss.restoreContext();
  await expect.poll(colour).toBeGreaterThan(200);
  sink.destroy();
});
