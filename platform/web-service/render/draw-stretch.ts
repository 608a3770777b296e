import { readFile } from "node:fs/promises";
import type { Size } from "#draft";
import { buildScene, Compositor, readDraft, TextPictures } from "#platform/render-engine/drawing";
import { createCanvas, leaveOutSystemFonts } from "../media/canvas.ts";
import { encode } from "../media/encode.ts";
import { CanvasBrush, Sheets } from "./canvas-brush.ts";
import { registerFonts } from "./canvas-fonts.ts";
import type { SourceFile } from "./draft-files.ts";
import { FramePictures } from "./frame-pictures.ts";

/** One stretch of a film, as it is told to the process that draws it. */
export interface Stretch {
  /** Where the encoded draft lies. */
  draft: string;
  frame: Size;
  frameRate: number;
  /** Numbers of the first frame and of the one after the last. */
  first: number;
  end: number;
  /** By the addresses of the draft. */
  files: Record<string, SourceFile>;
  /** Font files by their ids. */
  fonts: Record<string, string>;
  /** ffmpeg's arguments that encode the pictures. */
  encoder: string[];
  /** Where the stretch is written to. */
  path: string;
}

/** Draws the frames of a stretch and encodes them. */
export async function drawStretch(
  { draft, frame, frameRate, first, end, files, fonts, encoder, path }: Stretch,
  signal: AbortSignal,
  report: (frames: number) => void,
): Promise<void> {
  const scene = buildScene(readDraft(await readFile(draft)) ?? {});
  if (scene.texts.length === 0) leaveOutSystemFonts();
  const pictures = new FramePictures(scene, frame, new Map(Object.entries(files)), signal);
  const createRuler = () => createCanvas(1, 1).getContext("2d");
  const texts = new TextPictures(registerFonts(fonts), createRuler);
  const brush = new CanvasBrush(frame);
  const compositor = new Compositor(brush, new Sheets(), texts);

  // Sampled in the middle of each frame, where no rounding error can choose its neighbour.
  const timeOf = (number: number) => (number + 0.5) / frameRate;
  async function* frames(): AsyncGenerator<Buffer> {
    let next = pictures.at(timeOf(first));
    for (let number = first; number < end; number++) {
      const current = await next;
      // Decoded while this frame is drawn.
      if (number + 1 < end) next = pictures.at(timeOf(number + 1));
      next.catch(() => {}); // It is awaited later.
      compositor.draw(scene, timeOf(number), current, frame);
      yield brush.read();
      report(number + 1 - first);
    }
  }
  try {
    await encode(
      frames(),
      [
        "-f",
        "rawvideo",
        "-pix_fmt",
        "rgba",
        "-s",
        `${frame.width}x${frame.height}`,
        "-r",
        String(frameRate),
        "-i",
        "pipe:0",
        "-vf",
        "scale=out_color_matrix=bt709:out_range=tv:flags=accurate_rnd,format=yuv420p",
        "-colorspace",
        "bt709",
        "-color_primaries",
        "bt709",
        "-color_trc",
        "bt709",
        ...encoder,
        path,
      ],
      signal,
    );
  } finally {
    pictures.stop();
  }
}
