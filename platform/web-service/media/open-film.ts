import type { Probed } from "./probe.ts";
import { safeFormats } from "./safe-formats.ts";

/** A file whose times count from one of its seconds. */
export interface FilmFile extends Pick<Probed, "start" | "firstPicture"> {
  path: string;
}

/** In seconds. ffmpeg seeks to a little earlier than it is told, and fails before the first picture of a stream. */
const SEEK_MARGIN = 0.2;
/**
 * In seconds, too little to matter. A stream that is moved by exactly its start is moved once more by ffmpeg, so
 * that a sound which begins later would begin at once.
 */
const OWN_OFFSET = 0.000_001;

/**
 * ffmpeg's arguments that open a film from a second on, as pages count them. On its own, ffmpeg counts from
 * the first picture or sound, also where pages wait for that. Sound has to pass `SOUND_IN_STEP`, which leaves out
 * what lies before the second.
 * @param length in seconds; left out, to its end. What begins late also ends late, unless the output has a `-t`
 * of its own.
 */
export function openFilm(
  { path, start, firstPicture }: FilmFile,
  from: number,
  length = Number.POSITIVE_INFINITY,
): string[] {
  // A seek leads to a picture. All sound before the first one would be lost, so there the film is read from its
  // start, and its length counts from there.
  const isSought = from > firstPicture + SEEK_MARGIN;
  const begin = isSought
    ? ["-ss", String(start + from)]
    : ["-itsoffset", (OWN_OFFSET - start - from).toFixed(6)];
  const duration = isSought ? length : from + length;
  const end = Number.isFinite(duration) ? ["-t", String(duration)] : [];
  return [...safeFormats, "-seek_timestamp", "1", ...begin, ...end, "-i", path];
}
