import { buffer } from "node:stream/consumers";
import type { Image } from "@napi-rs/canvas";
import { startProgram } from "../jobs/start-program.ts";
import { loadImage } from "../media/canvas.ts";
import { refusingUnreadable } from "../media/refusing-unreadable.ts";
import { safeFormats } from "../media/safe-formats.ts";

/** Longest side of a result, in pixels; larger pictures are read smaller. */
const LONGEST_SIDE = 4096;

/** Reads an uploaded picture as browsers show it: upright, in whatever format they take. */
export async function readPicture(path: string, signal: AbortSignal): Promise<Image> {
  const scale = `min(1,${LONGEST_SIDE}/max(iw,ih))`;
  const { stdin, stdout, ended } = startProgram(
    "ffmpeg",
    [
      "-v",
      "error",
      ...safeFormats,
      "-i",
      path,
      "-vf",
      `scale=w='max(1,round(iw*${scale}))':h='max(1,round(ih*${scale}))'`,
      "-frames:v",
      "1",
      "-f",
      "image2pipe",
      "-c:v",
      "png",
      "-compression_level",
      "1",
      "-pix_fmt",
      "rgba",
      "pipe:1",
    ],
    signal,
  );
  stdin.end();
  const [bytes] = await refusingUnreadable(Promise.all([buffer(stdout), ended]));
  return loadImage(bytes);
}
