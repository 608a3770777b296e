import { expect, test } from "vitest";
import { DefaultLogger } from "#logging";
import { CanvasOutput } from "./canvas-output.ts";

test.each([
  ["smaller than its area", [640, 240, 0], [1440, 360], [960, 240], [640, 240]],
  ["much smaller", [1280, 720, 0], [3840, 2160], [1280, 720], [1280, 720]],
  ["larger in one direction", [1920, 1080, 0], [3840, 1000], [3840, 1000], [1778, 1000]],
  ["upright", [1920, 1080, -90], [500, 500], [500, 500], [281, 500]],
])("a picture that is %s", (_, [width = 0, height = 0, rotation = 0], area, store, display) => {
  const output = new CanvasOutput(DefaultLogger, {}, document.createElement("canvas"));
  output.updateCanvasSize(area[0] ?? 0, area[1] ?? 0);
  output.updateFormatSize(width, height, rotation);
  const { canvas, displaySize } = output;
  expect([canvas.width, canvas.height]).toEqual(store);
  expect([displaySize.w, displaySize.h]).toEqual(display);
});
