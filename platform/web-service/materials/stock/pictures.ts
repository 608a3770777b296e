import { mkdtemp, rm, writeFile } from "node:fs/promises";
import { join } from "node:path";
import type { Canvas } from "@napi-rs/canvas";
import type { Size } from "#draft";
import { runProgram } from "../../jobs/start-program.ts";
import { createCanvas } from "../../media/canvas.ts";
import type { View } from "./landscapes.ts";

const JPEG_QUALITY = 88;
const FRAME_RATE = 25;

/** A picture of a landscape in a size of its own. */
export interface Photo extends View, Size {}

export interface Video extends Photo {
  /** In seconds. */
  duration: number;
}

/** Draws a landscape, perhaps at another size than its own. */
export async function writePhoto(path: string, { layers, width, height }: Photo, scale = 1) {
  const canvas = createCanvas(Math.round(width * scale), Math.round(height * scale));
  for (const paint of layers) paint(canvas.getContext("2d"));
  await writeJpeg(path, canvas);
}

/** Films a landscape from a slow car: what is nearer goes by faster. */
export async function writeVideo(
  path: string,
  { layers, width, height, duration }: Video,
  signal: AbortSignal,
): Promise<void> {
  const folder = await mkdtemp(`${path}-`);
  try {
    const inputs: string[] = [];
    const steps: string[] = [];
    for (const [depth, paint] of layers.entries()) {
      // The way that the layer goes while it is seen.
      const way = Math.round((width * 0.3 * depth) / (layers.length - 1));
      const canvas = createCanvas(width + way, height);
      paint(canvas.getContext("2d"));
      const layer = join(folder, `${depth}.png`);
      await writeFile(layer, await canvas.encode("png"));
      inputs.push("-i", layer);
      const colours = depth === 0 ? "yuv420p" : "yuva420p";
      steps.push(`[${depth}]format=${colours},loop=-1:1,setpts=N/${FRAME_RATE}/TB[layer${depth}]`);
      const below = depth === 1 ? "layer0" : `seen${depth - 1}`;
      const overlay = `overlay=x='-${way}*t/${duration}'`;
      if (depth > 0) steps.push(`[${below}][layer${depth}]${overlay}[seen${depth}]`);
    }
    const length = ["-t", String(duration), "-r", String(FRAME_RATE)];
    await runProgram(
      "ffmpeg",
      [
        "-v",
        "error",
        ...inputs,
        // With pictures as plain as these, several threads spend most of their time on each other.
        "-filter_complex_threads",
        "1",
        "-filter_complex",
        steps.join(";"),
        "-map",
        `[seen${layers.length - 1}]`,
        ...length,
        "-c:v",
        "libx264",
        "-threads",
        "1",
        "-preset",
        "ultrafast",
        "-crf",
        "21",
        "-pix_fmt",
        "yuv420p",
        "-g",
        String(FRAME_RATE),
        "-movflags",
        "+faststart",
        path,
      ],
      signal,
    );
  } finally {
    await rm(folder, { recursive: true });
  }
}

/** Emojis are as large as the fonts have them. */
export const EMOJI_SIZE = 160;

export async function writeEmoji(path: string, emoji: string): Promise<void> {
  const canvas = createCanvas(EMOJI_SIZE, EMOJI_SIZE);
  const context = canvas.getContext("2d");
  const families = ["Noto Color Emoji", "Apple Color Emoji", "Segoe UI Emoji"];
  context.font = `${EMOJI_SIZE * 0.78}px ${families.map((family) => `"${family}"`).join()}`;
  context.textAlign = "center";
  const { actualBoundingBoxAscent: above, actualBoundingBoxDescent: below } =
    context.measureText(emoji);
  context.fillText(emoji, EMOJI_SIZE / 2, (EMOJI_SIZE + above - below) / 2);
  await writeFile(path, await canvas.encode("png"));
}

/** The cover of a piece of music: rings in its colour. */
export async function writeCover(path: string, hue: number): Promise<void> {
  const size = 240;
  const canvas = createCanvas(size, size);
  const context = canvas.getContext("2d");
  for (let ring = 9; ring >= 0; ring--) {
    context.fillStyle = `hsl(${hue + ring * 9} 62% ${32 + ring * 5}%)`;
    context.beginPath();
    context.arc(size * 0.3, size * 0.72, size * (0.1 + ring * 0.12), 0, 2 * Math.PI);
    context.fill();
  }
  await writeJpeg(path, canvas);
}

async function writeJpeg(path: string, canvas: Canvas): Promise<void> {
  await writeFile(path, await canvas.encode("jpeg", JPEG_QUALITY));
}
