/** Of the window, in pixels. */
export interface Point {
  clientX: number;
  clientY: number;
}

/**
 * How far along a track the pointer is, from 0 to 1, though the whole player may be turned: the
 * browser tells where things are on the screen.
 *
 * @param degrees to which the track runs on the screen: 0 is rightwards, 90 downwards
 */
export function fractionAlong(
  { clientX, clientY }: Point,
  { left, top, width, height }: Pick<DOMRect, "left" | "top" | "width" | "height">,
  degrees: number,
): number {
  const x = (clientX - left) / width;
  const y = (clientY - top) / height;
  const along: Record<number, number> = { 0: x, 90: y, 180: 1 - x, 270: 1 - y };
  return Math.min(1, Math.max(0, along[degrees % 360] || 0));
}

/** Where a point of the window lies on an element that is turned, in the element's own pixels. */
export function placeOn(element: HTMLElement, point: Point, degrees = 0): { x: number; y: number } {
  const box = element.getBoundingClientRect();
  return {
    x: fractionAlong(point, box, degrees) * element.clientWidth,
    y: fractionAlong(point, box, degrees + 90) * element.clientHeight,
  };
}

/** How far below the top of an element another one begins that lies in it, in the same pixels. */
export function topOn(element: HTMLElement, inner: HTMLElement, degrees?: number): number {
  const { x, y, width, height } = inner.getBoundingClientRect();
  const centre = { clientX: x + width / 2, clientY: y + height / 2 };
  return placeOn(element, centre, degrees).y - inner.offsetHeight / 2;
}
