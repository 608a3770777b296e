import type { Image } from "@napi-rs/canvas";
import { createCanvas } from "../media/canvas.ts";
import type { Box } from "./cut-out.ts";

/** Strokes that almost touch are one area, so a coarse look at the mask is the better one. */
const SEARCHED_SIDE = 160;
/** Of the largest area: smaller ones are slips of the brush. */
const SMALLEST_AREA = 0.1;

/** The white areas of a mask, in parts of its sides. */
export function paintedAreas(mask: Image): Box[] {
  const scale = Math.min(1, SEARCHED_SIDE / Math.max(mask.width, mask.height));
  const width = Math.ceil(mask.width * scale);
  const height = Math.ceil(mask.height * scale);
  const context = createCanvas(width, height).getContext("2d");
  context.drawImage(mask, 0, 0, width, height);
  const pixels = context.getImageData(0, 0, width, height).data;
  const isWhite = Array.from({ length: width * height }, (_, at) => (pixels[4 * at] ?? 0) > 127);

  const areas: (Box & { size: number })[] = [];
  for (const start of isWhite.keys()) {
    if (!isWhite[start]) continue;
    const found = takeArea(isWhite, start, width);
    const columns = found.map((at) => at % width);
    const rows = found.map((at) => Math.floor(at / width));
    const [left, top] = [Math.min(...columns), Math.min(...rows)];
    areas.push({
      x: left / width,
      y: top / height,
      width: (Math.max(...columns) + 1 - left) / width,
      height: (Math.max(...rows) + 1 - top) / height,
      size: found.length,
    });
  }
  const largest = Math.max(...areas.map(({ size }) => size));
  return areas.filter(({ size }) => size >= SMALLEST_AREA * largest).map(({ size, ...box }) => box);
}

/** Takes a pixel and all that it touches out of the white ones. */
function takeArea(isWhite: boolean[], start: number, width: number): number[] {
  const area = [start];
  isWhite[start] = false;
  // It grows while it is walked through.
  for (const at of area) {
    const column = at % width;
    const beside = [column > 0 ? at - 1 : -1, column < width - 1 ? at + 1 : -1];
    for (const next of [...beside, at - width, at + width]) {
      if (!isWhite[next]) continue;
      isWhite[next] = false;
      area.push(next);
    }
  }
  return area;
}
