import { execFile } from "node:child_process";
import { promisify } from "node:util";
import { Refusal } from "../http/refusal.ts";
import { openFilm } from "./open-film.ts";
import { type Probed, type ProbedPicture, probe } from "./probe.ts";
import { jpegColours } from "./usual-colours.ts";

const run = promisify(execFile);

/** What work on a film or a picture has to know, so that the file is asked once. */
export interface MediaFacts
  extends ProbedPicture,
    Pick<Probed, "duration" | "start" | "container" | "codecs"> {
  hasSound: boolean;
}

/** In seconds. A small file or draft may tell of years, and the work on it would fill memory and disk. */
export const LONGEST_FILM = 24 * 60 * 60;

/** Reads size and times of a film or a picture; anything else is refused. */
export async function readMediaFacts(path: string): Promise<MediaFacts> {
  const { picture, channels, ...file } = await probe(path).catch((error) => {
    if (error.code === "ENOENT") throw error;
    throw unreadable();
  });
  if (!picture || file.duration > LONGEST_FILM) throw unreadable();
  return { ...file, ...picture, hasSound: channels > 0 };
}

/** One picture of the film, as JPEG. */
async function takePicture(path: string, film: MediaFacts, atSecond: number): Promise<Buffer> {
  const { stdout } = await run(
    "ffmpeg",
    [
      // More threads would mostly decode what comes behind the picture.
      "-v",
      "error",
      "-threads",
      "2",
      ...openFilm({ path, start: film.start }, atSecond),
      "-frames:v",
      "1",
      "-vf",
      jpegColours(film, "640:-2"),
      "-f",
      "image2pipe",
      "-c:v",
      "mjpeg",
      "pipe:1",
    ],
    { encoding: "buffer", maxBuffer: 16 * 1024 * 1024 },
  );
  // A film may go on as sound alone.
  return stdout.length === 0 && atSecond > 0 ? takePicture(path, film, 0) : stdout;
}

/** The picture that stands for a film. */
export function takeCover(path: string, film: MediaFacts): Promise<Buffer> {
  return takePicture(path, film, Math.min(1, film.duration / 2));
}

const unreadable = () =>
  new Refusal("ARGUMENT_INVALID", "The file can't be read as a video or a picture");
