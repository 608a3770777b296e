import type { Canvas } from "@napi-rs/canvas";
import { createCanvas } from "../media/canvas.ts";

const JPEG_QUALITY = 90;

export function encodePicture(picture: Canvas, format: "png" | "jpg"): Promise<Buffer> {
  return format === "png" ? picture.encode("png") : picture.encode("jpeg", JPEG_QUALITY);
}

/** A copy whose longer side is no longer than that. */
export function shrink(picture: Canvas, side: number): Canvas {
  const scale = Math.min(1, side / Math.max(picture.width, picture.height));
  const [width, height] = [picture.width, picture.height].map((length) =>
    Math.max(1, Math.round(length * scale)),
  );
  const canvas = createCanvas(width ?? 1, height ?? 1);
  const context = canvas.getContext("2d");
  context.imageSmoothingQuality = "high";
  context.drawImage(picture, 0, 0, canvas.width, canvas.height);
  return canvas;
}
