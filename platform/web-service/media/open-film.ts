import type { Probed } from "./probe.ts";
import { safeFormats } from "./safe-formats.ts";

/** A file whose times count from one of its seconds. */
export interface FilmFile extends Pick<Probed, "start"> {
  path: string;
}

/**
 * ffmpeg's arguments that open a film from a second on, as pages count them. On its own, ffmpeg counts from
 * the first picture or sound, also where pages wait for that.
 * @param length in seconds; left out, to its end
 */
export function openFilm({ path, start }: FilmFile, from: number, length?: number): string[] {
  const end = length === undefined ? [] : ["-t", String(length)];
  const range = ["-seek_timestamp", "1", "-ss", String(start + from), ...end];
  return [...safeFormats, ...range, "-i", path];
}
