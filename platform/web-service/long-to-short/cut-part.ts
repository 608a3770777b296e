import { join } from "node:path";
import type { JobTools } from "../jobs/jobs.ts";
import { ProgramFailure, runProgram } from "../jobs/start-program.ts";
import { canPagePlay, makeLightCopy } from "../media/light-copy.ts";
import type { MediaFacts } from "../media/media-facts.ts";
import { type FilmFile, openFilm } from "../media/open-film.ts";
import { SOUND_IN_STEP } from "../media/sound-in-step.ts";
import type { Stretch } from "../speech/sound.ts";

/** Makes a film of one part. Its pictures are taken as they are, if pages can show them. */
export async function cutPart(
  film: string,
  media: MediaFacts,
  part: Stretch,
  tools: JobTools,
): Promise<string> {
  const path = join(tools.folder, "part.mp4");
  const { signal } = tools;
  const isTaken =
    (await canPagePlay(film, media, signal)) &&
    (await takePart({ path: film, ...media }, path, part, signal));
  if (!isTaken) await makeLightCopy(film, path, media, tools, part);
  return path;
}

/** Answers false when an MP4 file can't hold the pictures. */
async function takePart(
  film: FilmFile,
  path: string,
  { start, end }: Stretch,
  signal: AbortSignal,
) {
  return runProgram(
    "ffmpeg",
    [
      "-v",
      "error",
      "-nostdin",
      "-y",
      ...openFilm(film, start, end - start),
      "-t",
      String(end - start),
      // The file begins with the key frame before the part, and tells players to start later.
      "-map",
      "0:V:0",
      "-map",
      "0:a:0?",
      "-c:v",
      "copy",
      "-af",
      SOUND_IN_STEP,
      "-c:a",
      "aac",
      "-b:a",
      "192k",
      "-movflags",
      "+faststart",
      path,
    ],
    signal,
  ).then(
    () => true,
    (error) => {
      if (error instanceof ProgramFailure) return false;
      throw error;
    },
  );
}
