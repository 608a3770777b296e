import { execFile } from "node:child_process";
import { promisify } from "node:util";
import { Refusal } from "../http/refusal.ts";
import { probe } from "./probe.ts";
import { safeFormats } from "./safe-formats.ts";
import { jpegColours } from "./usual-colours.ts";

const run = promisify(execFile);

export interface MediaFacts {
  width: number;
  height: number;
  /** In seconds; 0 for a picture. */
  duration: number;
  /** 0 for a picture. */
  frameRate: number;
  hasSound: boolean;
}

/** In seconds. A small file or draft may tell of years, and the work on it would fill memory and disk. */
export const LONGEST_FILM = 24 * 60 * 60;

/** Reads size and times of a film or a picture; anything else is refused. */
export async function readMediaFacts(path: string): Promise<MediaFacts> {
  const { duration, picture, channels } = await probe(path).catch((error) => {
    if (error.code === "ENOENT") throw error;
    throw unreadable();
  });
  if (!picture || duration > LONGEST_FILM) throw unreadable();
  const { width, height, frameRate } = picture;
  return { width, height, duration, frameRate, hasSound: channels > 0 };
}

/** One picture of the film, as JPEG. */
export async function takePicture(path: string, atSecond: number): Promise<Buffer> {
  const { stdout } = await run(
    "ffmpeg",
    [
      ...["-v", "error", ...safeFormats, "-ss", String(atSecond), "-i", path, "-frames:v", "1"],
      ...["-vf", await jpegColours(path, "640:-2")],
      ...["-f", "image2pipe", "-c:v", "mjpeg", "pipe:1"],
    ],
    { encoding: "buffer", maxBuffer: 16 * 1024 * 1024 },
  );
  // A film may go on as sound alone.
  return stdout.length === 0 && atSecond > 0 ? takePicture(path, 0) : stdout;
}

const unreadable = () =>
  new Refusal("ARGUMENT_INVALID", "The file can't be read as a video or a picture");
