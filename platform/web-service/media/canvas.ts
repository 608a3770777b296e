import { createRequire } from "node:module";
import type { Canvas, Image, ImageData, Path2D } from "@napi-rs/canvas";

const require = createRequire(import.meta.url);

/** Loaded with the first picture: it reads all fonts of the system, which would hold up the service's start. */
const library = (): typeof import("@napi-rs/canvas") => require("@napi-rs/canvas");

/** For a process that draws no texts, before its first picture. */
export function leaveOutSystemFonts(): void {
  process.env.DISABLE_SYSTEM_FONTS_LOAD = "1";
}

export const createCanvas = (width: number, height: number): Canvas =>
  library().createCanvas(width, height);

export const loadImage = (source: Buffer | string): Promise<Image> => library().loadImage(source);

/** A shape out of SVG path data. */
export const createPath = (data: string): Path2D => new (library().Path2D)(data);

export const createImageData = (
  data: Uint8ClampedArray,
  width: number,
  height: number,
): ImageData => new (library().ImageData)(data, width, height);

/** The fonts of every canvas of the process. */
export const globalFonts = () => library().GlobalFonts;
