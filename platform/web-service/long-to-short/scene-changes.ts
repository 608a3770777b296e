import { createInterface } from "node:readline";
import type { JobTools } from "../jobs/jobs.ts";
import { startProgram } from "../jobs/start-program.ts";
import { type FilmFile, openFilm } from "../media/open-film.ts";
import type { Stretch } from "../speech/sound.ts";
import type { PictureChange } from "./moments.ts";

/** Compares each picture of a part of a film with the one before. */
export async function findPictureChanges(
  film: FilmFile,
  { start, end }: Stretch,
  { signal, report }: Pick<JobTools, "signal" | "report">,
): Promise<PictureChange[]> {
  const ffmpeg = startProgram(
    "ffmpeg",
    [
      "-v",
      "error",
      "-nostdin",
      ...openFilm(film, start, end - start),
      "-an",
      "-vf",
      "scale=160:90,select='gte(scene,0)',metadata=print:file=-",
      "-f",
      "null",
      "-",
    ],
    signal,
  );
  const changes: PictureChange[] = [];
  let time = start;
  for await (const line of createInterface(ffmpeg.stdout)) {
    const [, name, value] = /(pts_time|scene_score)[:=]([\d.]+)/.exec(line) ?? [];
    if (name === "pts_time") {
      time = start + Number(value);
      report((time - start) / (end - start));
    } else if (name && time < end) changes.push({ time, change: Number(value) });
  }
  await ffmpeg.ended;
  return changes;
}
