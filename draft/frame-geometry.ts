/**
 * Where an asset lies in the frame. The engine draws by these rules and the editor's on-canvas frame
 * follows them, so that both agree. Lengths are in the pixels of whatever frame is given; y runs down.
 */

import type { AssetTransform } from "./draft.generated.js";

export interface Size {
  width: number;
  height: number;
}

/** A box turned clockwise by `rotate` degrees about its centre. */
export interface Placement extends Size {
  centerX: number;
  centerY: number;
  rotate: number;
}

/** The same box given by its top-left corner, about which it is turned. */
export interface CornerRect extends Size {
  x: number;
  y: number;
  rotate: number;
}

/** `positioningMethod` of a clip whose picture covers the frame; any other value fits inside it. */
export const POSITIONING_COVER = 2;

/**
 * The size of a picture at scale 100: fitted inside the frame, or covering it. A picture of unknown
 * size takes the whole frame.
 */
export function pictureSize(source: Size, frame: Size, positioningMethod?: number): Size {
  if (!(source.width > 0 && source.height > 0)) return { width: frame.width, height: frame.height };
  const scales = [frame.width / source.width, frame.height / source.height];
  const scale = positioningMethod === POSITIONING_COVER ? Math.max(...scales) : Math.min(...scales);
  return { width: source.width * scale, height: source.height * scale };
}

/** Places a box of the given size at scale 100. An absent number means the identity. */
export function place(natural: Size, frame: Size, transform: AssetTransform = {}): Placement {
  return {
    centerX: (frame.width * (transform.positionX ?? 50)) / 100,
    centerY: (frame.height * (transform.positionY ?? 50)) / 100,
    width: (natural.width * (transform.scaleX ?? 100)) / 100,
    height: (natural.height * (transform.scaleY ?? 100)) / 100,
    rotate: transform.rotate ?? 0,
  };
}

/** The transform that `place` turns into this placement. */
export function transformOf(
  placement: Placement,
  natural: Size,
  frame: Size,
): Required<Pick<AssetTransform, "positionX" | "positionY" | "scaleX" | "scaleY" | "rotate">> {
  return {
    positionX: (placement.centerX / frame.width) * 100,
    positionY: (placement.centerY / frame.height) * 100,
    scaleX: (placement.width / natural.width) * 100,
    scaleY: (placement.height / natural.height) * 100,
    rotate: placement.rotate,
  };
}

/** 1 is fully visible. */
export function opacityOf(transform: AssetTransform = {}): number {
  return Math.min(1, Math.max(0, 1 - (transform.transparent ?? 0) / 100));
}

export function toCornerRect({ centerX, centerY, width, height, rotate }: Placement): CornerRect {
  const corner = turn(-width / 2, -height / 2, rotate);
  return { x: centerX + corner.x, y: centerY + corner.y, width, height, rotate };
}

export function fromCornerRect({ x, y, width, height, rotate }: CornerRect): Placement {
  const center = turn(width / 2, height / 2, rotate);
  return { centerX: x + center.x, centerY: y + center.y, width, height, rotate };
}

/** Whether a point lies in the box, its edge included. */
export function contains(placement: Placement, x: number, y: number): boolean {
  const point = turn(x - placement.centerX, y - placement.centerY, -placement.rotate);
  return (
    Math.abs(point.x) <= Math.abs(placement.width) / 2 &&
    Math.abs(point.y) <= Math.abs(placement.height) / 2
  );
}

/** Turns a vector clockwise as seen. */
function turn(x: number, y: number, degrees: number) {
  const angle = (degrees * Math.PI) / 180;
  return {
    x: x * Math.cos(angle) - y * Math.sin(angle),
    y: x * Math.sin(angle) + y * Math.cos(angle),
  };
}
