import type { Size } from "#draft";
import { Refusal } from "../http/refusal.ts";
import { askProgram, ProgramFailure } from "../jobs/start-program.ts";
import { evenSize } from "./even-size.ts";
import { openFilm } from "./open-film.ts";
import { type Probed, type ProbedPicture, probe } from "./probe.ts";
import { jpegColours } from "./usual-colours.ts";

/** What work on a film or a picture has to know, so that the file is asked once. */
export interface MediaFacts
  extends ProbedPicture,
    Pick<Probed, "duration" | "start" | "firstPicture" | "container" | "codecs"> {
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

/** Covers fit into it. Only those of very tall films are narrower. */
const COVER: Size = { width: 640, height: 1280 };

/** One picture of the film, as JPEG; nothing where it can't be had. */
async function takePicture(path: string, film: MediaFacts, atSecond: number): Promise<Buffer> {
  const { width, height } = evenSize(
    film,
    Math.min(COVER.width / film.width, COVER.height / film.height),
  );
  const taking = askProgram("ffmpeg", [
    // More threads would mostly decode what comes behind the picture.
    "-v",
    "error",
    "-threads",
    "2",
    ...openFilm({ path, ...film }, atSecond),
    "-frames:v",
    "1",
    "-vf",
    jpegColours(film, `${width}:${height}`),
    "-f",
    "image2pipe",
    "-c:v",
    "mjpeg",
    "pipe:1",
  ]);
  return taking.catch((error) => {
    const hasFailedByItself = error instanceof ProgramFailure && error.exitCode !== null;
    if (!hasFailedByItself) throw error;
    return Buffer.alloc(0);
  });
}

/** The picture that stands for a film. A file that gives none is refused. */
export async function takeCover(path: string, film: MediaFacts): Promise<Buffer> {
  // It may go on as sound alone.
  for (const second of [Math.min(1, film.duration / 2), 0]) {
    const picture = await takePicture(path, film, second);
    if (picture.length > 0) return picture;
  }
  throw unreadable();
}

const unreadable = () =>
  new Refusal("ARGUMENT_INVALID", "The file can't be read as a video or a picture");
