import type { Color, Placement, Size } from "#draft";
import type { MeasuredText, TextContext } from "./text-pictures.ts";

/** Texels on either side of the middle that a blurred pixel is made of. */
export const BLUR_REACH = 8;
/** The widest blur, in texels, for which that reach is enough. */
export const LARGEST_DEVIATION = 3;

export interface DrawingOptions {
  opacity?: number;
  /** How often the picture is repeated across and down, from the middle; once when absent. */
  tiles?: Size;
}

/**
 * What frames are drawn with: WebGL in the page, a 2D canvas where films are made. Everything is placed
 * in the frame's pixels, with y running down.
 */
export interface Brush<Texture> {
  /** Starts a frame of this size. */
  begin(frame: Size): void;
  fill(color: Color): void;
  draw(texture: Texture, placement: Placement, options?: DrawingOptions): void;
  drawOverFrame(texture: Texture, options?: DrawingOptions): void;
  /** Blurs a texture across or down and puts it over the whole target. The deviation is in texels. */
  drawBlurred(texture: Texture, direction: "across" | "down", deviation: number): void;
  /** Empties a texture and draws on it, scaled to its size, instead of on the frame. */
  drawOnto(texture: Texture, draw: () => void): void;
  destroy(): void;
}

/**
 * The textures of what is on screen, by names. One whose content is the same as in the frame before is
 * used as it is; one that a frame doesn't use is freed after it.
 */
export interface Textures<Picture, Texture extends Size> {
  /** @param shown the size at which it is drawn; a picture shown smaller may be reduced to it */
  ofPicture(id: string, picture: Picture, shown?: Size): Texture;
  ofText(id: string, text: MeasuredText, paint: (context: TextContext) => void): Texture;
  /** A texture to draw on. */
  surface(name: string, size: Size): Texture;
  endFrame(): void;
  destroy(): void;
}
