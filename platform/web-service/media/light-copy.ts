import { createInterface } from "node:readline";
import type { Size } from "#draft";
import type { JobTools } from "../jobs/jobs.ts";
import { startProgram } from "../jobs/start-program.ts";
import type { Stretch } from "../speech/sound.ts";
import { evenSize } from "./even-size.ts";
import { isJoinedFilm } from "./joined-film.ts";
import { beginsWithSound } from "./late-sound.ts";
import type { MediaFacts } from "./media-facts.ts";
import { openFilm } from "./open-film.ts";
import { SOUND_IN_STEP } from "./sound-in-step.ts";
import { filmColours } from "./usual-colours.ts";

/** What the page's media elements play. HEVC, as most phones record it, isn't among them. */
const PLAYED_CONTAINERS = /\b(mp4|matroska|webm)\b/;
const PLAYED_CODECS = /^(h264|vp8|vp9|av1|aac|mp3|opus|vorbis|flac|pcm_\w+)$/;
/** More costs the preview its pace: the shorter side of a 1080p film. */
const MOST_LINES = 1080;
/** Most graphics cards hold no longer picture. */
const LONGEST_SIDE = 8192;

/** Whether the page can't show the film, or not smoothly. */
export async function needsLightCopy(
  path: string,
  film: MediaFacts,
  signal: AbortSignal,
): Promise<boolean> {
  return lightScale(film) < 1 || !(await canPagePlay(path, film, signal));
}

function lightScale({ width, height }: Size): number {
  return Math.min(1, MOST_LINES / Math.min(width, height), LONGEST_SIDE / Math.max(width, height));
}

/** Of some films it reads every sample, which takes seconds. */
export async function canPagePlay(
  path: string,
  film: MediaFacts,
  signal?: AbortSignal,
): Promise<boolean> {
  const { container, codecs, isHighRange, isMisread, start } = film;
  const isKnown =
    PLAYED_CONTAINERS.test(container) && codecs.every((codec) => PLAYED_CODECS.test(codec));
  // Each browser brings brighter films to usual colours in its own way.
  const isSeenRight = isKnown && !isHighRange && !isMisread && start === 0;
  if (!isSeenRight || (await isJoinedFilm(path, codecs, signal))) return false;
  return !(await beginsWithSound(path, film, signal));
}

/**
 * A copy with the same times that any page plays and seeks in quickly.
 * @param part of the film, from which on the copy counts its times; left out, the whole
 */
export async function makeLightCopy(
  film: string,
  copy: string,
  facts: MediaFacts,
  { signal, report }: Pick<JobTools, "signal" | "report">,
  { start, end }: Stretch = { start: 0, end: facts.duration },
): Promise<void> {
  const { width, height } = evenSize(facts, lightScale(facts));
  const ffmpeg = startProgram(
    "ffmpeg",
    [
      "-v",
      "error",
      "-nostdin",
      "-y",
      "-progress",
      "pipe:1",
      ...openFilm({ path: film, ...facts }, start, end - start),
      // Near the start of a film, it is also read from before the part.
      "-ss",
      "0",
      "-t",
      String(end - start),
      "-map",
      "0:V:0",
      "-map",
      "0:a:0?",
      "-vf",
      filmColours(facts, `${width}:${height}`),
      "-c:v",
      "libx264",
      "-preset",
      "veryfast",
      "-crf",
      "23",
      "-pix_fmt",
      "yuv420p",
      "-fps_mode",
      "passthrough",
      "-enc_time_base:v",
      "-1",
      "-force_key_frames",
      "expr:gte(t,n_forced)",
      // A page plays sound without the gaps that its times have.
      "-af",
      SOUND_IN_STEP,
      "-c:a",
      "aac",
      "-b:a",
      "160k",
      "-movflags",
      "+faststart",
      "-f",
      "mp4",
      copy,
    ],
    signal,
  );
  for await (const line of createInterface(ffmpeg.stdout)) {
    const [, microseconds] = /^out_time_us=(\d+)$/.exec(line) ?? [];
    if (microseconds) report(Number(microseconds) / 1e6 / (end - start));
  }
  await ffmpeg.ended;
}
