/** Where things lie on the mask canvas. Strokes keep to the layer, which the zoom scales and the pan moves. */

export interface Point {
  x: number;
  y: number;
}
export interface Size {
  width: number;
  height: number;
}
export interface Box extends Point, Size {}

export interface View {
  /** 1 shows the whole picture. */
  zoom: number;
  /** In pixels of the screen. */
  pan: Point;
}

const LARGEST_ZOOM = 5;
const ZOOM_STEP = 1.1;
/** A wheel's notch: coarse wheels would zoom in leaps. */
const COARSE_DELTA = 100;

/** The largest place for a picture in the middle of a box. */
export function fitPicture(picture: Size, box: Size): Box {
  const scale = Math.min(box.width / picture.width, box.height / picture.height);
  const [width, height] = [picture.width * scale, picture.height * scale];
  return { x: (box.width - width) / 2, y: (box.height - height) / 2, width, height };
}

export function toLayer(point: Point, { zoom, pan }: View): Point {
  return { x: (point.x - pan.x) / zoom, y: (point.y - pan.y) / zoom };
}

interface WheelTurn {
  deltaX: number;
  deltaY: number;
  ctrlKey: boolean;
}

/** What is seen after a turn of the wheel: with Ctrl it zooms at the pointer, else it moves the picture. */
export function turnWheel(view: View, turn: WheelTurn, pointer: Point, box: Size): View {
  const { zoom, pan } = view;
  if (!turn.ctrlKey) {
    return within(box, { zoom, pan: { x: pan.x - turn.deltaX / 2, y: pan.y - turn.deltaY / 2 } });
  }
  if (Math.abs(turn.deltaY) >= COARSE_DELTA) return view;
  const wanted = turn.deltaY > 0 ? zoom / ZOOM_STEP : zoom * ZOOM_STEP;
  const next = Math.min(LARGEST_ZOOM, Math.max(1, wanted));
  if (next === zoom) return view;
  const { x, y } = toLayer(pointer, view);
  return within(box, { zoom: next, pan: { x: pointer.x - x * next, y: pointer.y - y * next } });
}

/** Leaves no gap at the edges of the canvas. */
function within({ width, height }: Size, { zoom, pan }: View): View {
  const keep = (value: number, side: number) => Math.min(0, Math.max(side - side * zoom, value));
  return { zoom, pan: { x: keep(pan.x, width), y: keep(pan.y, height) } };
}
