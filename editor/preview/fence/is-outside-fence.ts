import { fromCornerRect } from "#draft";
import type { FenceRect } from "./clip-geometry.ts";

/** Pixels around the frame in which a press still belongs to it. */
const OUTSIDE_MARGIN = 10;

/** Whether a point is farther from the upright box around a frame than its margin. */
export function isOutsideFence(rect: FenceRect, { x, y }: { x: number; y: number }): boolean {
  const { centerX, centerY, width, height, rotate } = fromCornerRect(rect);
  const angle = (rotate * Math.PI) / 180;
  const cos = Math.abs(Math.cos(angle));
  const sin = Math.abs(Math.sin(angle));
  const reachX = (width * cos + height * sin) / 2 + OUTSIDE_MARGIN;
  const reachY = (width * sin + height * cos) / 2 + OUTSIDE_MARGIN;
  return Math.abs(x - centerX) > reachX || Math.abs(y - centerY) > reachY;
}
