/**
 * Frames that hold two pictures side by side: the colours, and in shades of grey how opaque each place
 * is. The second has the size of the first ("1:1"), or half its width and height ("2:1"), and then
 * stands in the upper half.
 */
export type PackedLayout = "1:1" | "2:1";

export interface Size {
  width: number;
  height: number;
}

export interface Rect extends Size {
  x: number;
  y: number;
}

/** Where the whole picture lies on a canvas; parts of it may lie outside. */
export interface Viewport extends Rect {
  /** Pixels of the frame for one of the canvas. */
  scale: number;
}

const colourWidth = (layout: PackedLayout, frame: Size) =>
  layout === "2:1" ? (frame.width * 2) / 3 : frame.width / 2;

/** @param shownRatio width by height of the canvas as the page shows it */
export function placePicture(
  layout: PackedLayout,
  frame: Size,
  objectFit: string,
  canvas: Size,
  shownRatio = canvas.width / canvas.height,
): Viewport {
  const { width, height } = canvas;
  if (objectFit === "fill") return { x: 0, y: 0, width, height, scale: 1 };
  const colour = colourWidth(layout, frame);
  const ratio = colour / frame.height;
  const spansWidth = objectFit === "cover" ? ratio < shownRatio : ratio > width / height;
  if (spansWidth) {
    const fullHeight = width / ratio;
    const y = (height - fullHeight) / 2;
    return { x: 0, y, width, height: fullHeight, scale: colour / width };
  }
  const fullWidth = height * ratio;
  const x = (width - fullWidth) / 2;
  return { x, y: 0, width: fullWidth, height, scale: frame.height / height };
}

/** What to copy from a frame, in whole pixels, and where to. */
interface Crops {
  colour: Rect;
  alpha: Rect;
  target: Rect;
}

export function cropFrame(
  layout: PackedLayout,
  frame: Size,
  viewport: Viewport,
  canvas: Size,
): Crops {
  const colour = Math.round(colourWidth(layout, frame));
  const x = Math.round(viewport.x);
  const y = Math.round(viewport.y);
  const left = Math.max(0, -x * viewport.scale);
  const top = Math.max(0, -y * viewport.scale);
  const width = colour - 2 * left;
  const height = frame.height - 2 * top;
  const divisor = layout === "2:1" ? 2 : 1;
  return {
    colour: { x: left, y: top, width, height },
    alpha: {
      x: colour + left / divisor,
      y: top / divisor,
      width: Math.min(Math.round(width / divisor), frame.width - colour),
      height: Math.round(height / divisor),
    },
    target: {
      x: Math.max(0, x),
      y: Math.max(0, y),
      width: Math.min(Math.round(viewport.width), canvas.width),
      height: Math.min(Math.round(viewport.height), canvas.height),
    },
  };
}

/** Makes the pixels of a picture as opaque as the grey of the other says, which may be smaller. */
export function applyAlpha(picture: ImageData, alpha: ImageData): void {
  const { width, height, data } = picture;
  const columns = Int32Array.from({ length: width }, (_, column) =>
    Math.min(Math.round((column * alpha.width) / width), alpha.width - 1),
  );
  for (let row = 0; row < height; row++) {
    const alphaRow = Math.min(alpha.height - 1, Math.round((row * alpha.height) / height));
    for (let column = 0; column < width; column++) {
      const from = alphaRow * alpha.width + (columns[column] ?? 0);
      data[4 * (row * width + column) + 3] = alpha.data[4 * from] ?? 0;
    }
  }
}
