/** The handle by which a clip is turned. It lies beside the clip's frame, or within one that leaves no room. */

import { fromCornerRect, type Size } from "#draft";
import type { PreviewBox } from "../use-preview-box.ts";
import type { FenceRect } from "./clip-geometry.ts";

/** Pixels between the frame's edge and a handle beside the frame, or within it. */
const DISTANCE_OUTSIDE = 30;
const DISTANCE_INSIDE = 24;
/** Pixels that a handle needs on each side of its middle. */
const ROOM_FOR_HANDLE = 8;
/** Pixels from the frame's middle: nearer to it, a clip turns too fast for a steady hand. */
const FAR_ENOUGH = 60;
/** The sides of a frame as degrees, clockwise from its top. The first that suits gets the handle. */
const SIDES = [0, 180, 90, 270];

export interface TurnHandle {
  /** Degrees, clockwise from the frame's top. */
  angle: number;
  /** Beyond the frame's edge; negative within the frame. */
  offset: number;
}

/** Where the handle can be reached in the scene. */
export function placeTurnHandle(rect: FenceRect, preview: PreviewBox, scene: Size): TurnHandle {
  const { centerX, centerY, width, height, rotate } = fromCornerRect(rect);
  const middle = { x: preview.x + centerX, y: preview.y + centerY };

  const fromMiddleToEdge = (angle: number) =>
    Math.min(
      height / 2 / Math.abs(Math.cos(toRadians(angle))),
      width / 2 / Math.abs(Math.sin(toRadians(angle))),
    );
  const pointBeyondEdge = (angle: number, offset: number) => {
    const distance = fromMiddleToEdge(angle) + offset;
    const direction = toRadians(rotate + angle);
    return {
      x: middle.x + distance * Math.sin(direction),
      y: middle.y - distance * Math.cos(direction),
    };
  };
  const nearestInScene = ({ x, y }: { x: number; y: number }) => ({
    x: Math.min(Math.max(x, ROOM_FOR_HANDLE), scene.width - ROOM_FOR_HANDLE),
    y: Math.min(Math.max(y, ROOM_FOR_HANDLE), scene.height - ROOM_FOR_HANDLE),
  });

  const sideWithRoom = SIDES.find((angle) => {
    const point = pointBeyondEdge(angle, DISTANCE_OUTSIDE);
    const { x, y } = nearestInScene(point);
    return x === point.x && y === point.y;
  });
  if (sideWithRoom !== undefined) return { angle: sideWithRoom, offset: DISTANCE_OUTSIDE };

  const inside = SIDES.map((side) => {
    const { x, y } = nearestInScene(pointBeyondEdge(side, -DISTANCE_INSIDE));
    const angle = toDegrees(Math.atan2(x - middle.x, middle.y - y)) - rotate;
    const distance = Math.hypot(x - middle.x, y - middle.y);
    return { angle, distance, offset: distance - fromMiddleToEdge(angle) };
  });
  return inside.find(({ distance }) => distance >= FAR_ENOUGH) ?? farthest(inside);
}

function farthest<Place extends { distance: number }>(places: Place[]): Place {
  return places.reduce((best, place) => (place.distance > best.distance ? place : best));
}

const toRadians = (degrees: number) => (degrees * Math.PI) / 180;
const toDegrees = (radians: number) => (radians * 180) / Math.PI;
