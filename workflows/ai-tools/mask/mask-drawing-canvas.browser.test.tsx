/*
 * Draws on a mounted canvas with synthetic pointer events and reads the exported pictures back
 * pixel by pixel. The canvas is opened twice: first to paint, then in erase mode with the strokes
 * of the first round as its defaults. Each expected position is a stage position less the 8 pixel
 * margin, divided by 0.72 for the mask and undivided for the preview.
 */
import { createRef } from "react";
import { expect, test } from "vitest";
import { show } from "#ui/testing";
import { MaskDrawingCanvas, type MaskDrawingCanvasHandle } from "./mask-drawing-canvas.tsx";
import type { MaskLine } from "./mask-line.ts";

/** Of a picture that is blue all over. */
function pictureAddress(width: number, height: number): string {
  const canvas = document.createElement("canvas");
  [canvas.width, canvas.height] = [width, height];
  const context = canvas.getContext("2d");
  if (context) context.fillStyle = "#0000ff";
  context?.fillRect(0, 0, width, height);
  return canvas.toDataURL();
}

/** Size and pixels of an exported picture. */
async function read(address: string) {
  const image = await createImageBitmap(await (await fetch(address)).blob());
  const { width, height } = image;
  const context = new OffscreenCanvas(width, height).getContext("2d");
  context?.drawImage(image, 0, 0);
  // Alpha is cut off, so colours compare as three numbers.
  const colourAt = (x: number, y: number) =>
    [...(context?.getImageData(x, y, 1, 1).data ?? [])].slice(0, 3);
  return { size: [width, height], colourAt };
}

test("strokes reach the mask at the picture's size, and erasing leaves a gap in both pictures", async () => {
  const canvas = createRef<MaskDrawingCanvasHandle>();
  const reports: boolean[] = [];
  const address = pictureAddress(1000, 500);
  const open = async (props: { mode: "draw" | "erase"; defaultLines?: readonly MaskLine[] }) => {
    const close = show(
      <div style={{ width: 736, height: 360 }}>
        <MaskDrawingCanvas
          {...props}
          ref={canvas}
          backgroundImageUrl={address}
          onDrawingChange={(hasLines) => reports.push(hasLines)}
          onHistoryChange={() => {}}
        />
      </div>,
    );
    // The export stays empty until the picture has loaded, and strokes drawn before that would
    // have no place in it.
    await expect.poll(() => canvas.current?.exportImage()).not.toBe("");
    return close;
  };
  const close = await open({ mode: "draw" });
  // The picture is there by now, so it is the lack of strokes that leaves the mask empty.
  expect(canvas.current?.exportThresholdMask()).toBe("");

  const stroke = (...points: [x: number, y: number][]) => {
    // This takes the first stage in the document, which is why the first canvas is closed before
    // the second is opened.
    const stage = document.querySelector(".konvajs-content");
    const { left = 0, top = 0 } = stage?.getBoundingClientRect() ?? {};
    const tell = (type: string, [x, y]: [number, number]) =>
      stage?.dispatchEvent(
        new PointerEvent(type, { clientX: left + x, clientY: top + y, bubbles: true }),
      );
    const [first = [0, 0]] = points;
    tell("pointerdown", first);
    for (const point of points.slice(1)) tell("pointermove", point);
    tell("pointerup", points.at(-1) ?? first);
  };
  // Shown as 720 by 360, 8 pixels from the left: a picture's pixel is 0.72 wide.
  stroke([108, 180], [608, 180]);
  stroke([300, 40]);
  // Taken before closing, because React empties the ref on unmount.
  const lines = canvas.current?.lines;
  close();
  await open({ mode: "erase", defaultLines: lines });
  stroke([368, 100], [368, 260]);

  const mask = await read(canvas.current?.exportThresholdMask() ?? "");
  expect(mask.size).toEqual([1000, 500]);
  const [white, black] = [
    [255, 255, 255],
    [0, 0, 0],
  ];
  // The stroke runs at y 250 of the picture. Its 20 pixels become 20 / 0.72, about 27.8, so it
  // reaches some 13.9 to either side: 260 is inside, 270 outside.
  expect(mask.colourAt(300, 250)).toEqual(white);
  expect(mask.colourAt(300, 260)).toEqual(white);
  expect(mask.colourAt(300, 270)).toEqual(black);
  // The erasing stroke at 368 lies at (368 - 8) / 0.72 = 500.
  expect(mask.colourAt(500, 250)).toEqual(black);
  // The click at (300, 40) lands near (406, 56) and leaves no mark, though it counts as a stroke.
  expect(mask.colourAt(406, 56)).toEqual(black);
  const preview = await read(canvas.current?.exportImage() ?? "");
  expect(preview.size).toEqual([720, 360]);
  expect(preview.colourAt(360, 180)).toEqual([0, 0, 255]);
  expect(preview.colourAt(200, 180)).not.toEqual([0, 0, 255]);

  canvas.current?.clear();
  expect(reports.at(-1)).toBe(false);
  // Clearing was a step of its own, so one undo brings back the line, the click and the erasing
  // stroke.
  canvas.current?.undo();
  expect(canvas.current?.lines).toHaveLength(3);

  const press = { clientX: 100, clientY: 100, button: 2, bubbles: true };
  // Button 2 is not the main one, so no fourth stroke begins.
  document.querySelector(".konvajs-content")?.dispatchEvent(new PointerEvent("pointerdown", press));
  expect(canvas.current?.lines).toHaveLength(3);
});
