import type { Box, Size } from "./geometry.ts";
import type { MaskLine } from "./mask-line.ts";

/** The mask as the service takes it: as large as the picture, and nothing but white on black. */
export function exportMask(lines: readonly MaskLine[], picture: Size, fit: Box): string {
  const { canvas, context } = openCanvas(picture);
  if (!context) return "";
  context.fillStyle = "#000000";
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.scale(picture.width / fit.width, picture.height / fit.height);
  context.translate(-fit.x, -fit.y);
  for (const line of lines) {
    context.strokeStyle = line.globalCompositeOperation === "source-over" ? "#FFFFFF" : "#000000";
    trace(context, line);
  }
  return canvas.toDataURL("image/png");
}

/** The picture as it is shown, with the strokes over it. */
export function exportPreview(
  lines: readonly MaskLine[],
  picture: CanvasImageSource,
  fit: Box,
): string {
  const { canvas, context } = openCanvas(fit);
  // Erasing must not reach the picture.
  const { canvas: strokes, context: strokesContext } = openCanvas(fit);
  if (!context || !strokesContext) return "";
  strokesContext.translate(-fit.x, -fit.y);
  for (const line of lines) {
    strokesContext.strokeStyle = line.color;
    strokesContext.globalAlpha = line.opacity;
    strokesContext.globalCompositeOperation = line.globalCompositeOperation;
    trace(strokesContext, line);
  }
  context.drawImage(picture, 0, 0, canvas.width, canvas.height);
  context.drawImage(strokes, 0, 0);
  return canvas.toDataURL("image/png");
}

function openCanvas({ width, height }: Size) {
  const canvas = document.createElement("canvas");
  canvas.width = Math.round(width);
  canvas.height = Math.round(height);
  return { canvas, context: canvas.getContext("2d") };
}

/** A click without a move is a single point, which leaves no mark. */
function trace(context: CanvasRenderingContext2D, { points, width }: MaskLine): void {
  // A canvas would keep the last stroke's width.
  if (width === 0) return;
  context.lineWidth = width;
  context.lineCap = "round";
  context.lineJoin = "round";
  context.beginPath();
  for (let index = 0; index + 1 < points.length; index += 2) {
    context.lineTo(points[index] ?? 0, points[index + 1] ?? 0);
  }
  context.stroke();
}
