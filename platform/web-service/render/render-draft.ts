import { writeFile } from "node:fs/promises";
import { join } from "node:path";
import { pipeline } from "node:stream/promises";
import { TaskErrorCode } from "#app/contract";
import { BMVideoProjectModel } from "#draft";
import { buildScene, readDraft } from "#platform/render-engine/drawing";
import { JobFailure } from "../jobs/job.ts";
import type { JobTools } from "../jobs/jobs.ts";
import { runProgram, startProgram } from "../jobs/start-program.ts";
import { type FileOf, readFonts, readSources } from "./draft-files.ts";
import type { Stretch } from "./draw-stretch.ts";
import { mixSound } from "./mix-sound.ts";
import { runStretch } from "./run-stretch.ts";
import { type SoundClip, soundClipsOf } from "./sound-clips.ts";
import { SAMPLE_RATE } from "./sound-reader.ts";
import { together } from "./together.ts";

export interface FilmFormat {
  /** In pixels; made even, as codecs need it. */
  width: number;
  height: number;
  /** Frames for each second. */
  frameRate: number;
  vcodec: "h264" | "h265";
  /** Also the file's extension. */
  format: "mp4" | "mov";
}

export interface RenderTools extends Pick<JobTools, "signal" | "report" | "folder"> {
  fileOf: FileOf;
}

const codecs = {
  h264: ["-c:v", "libx264", "-preset", "veryfast", "-crf", "20"],
  // Some players know it by this tag only.
  h265: ["-c:v", "libx265", "-preset", "veryfast", "-crf", "23", "-tag:v", "hvc1"],
};
/** Processes that draw at the same time. */
const PROCESSES = 2;
/** A shorter stretch of frames isn't worth a process of its own. */
const SHORTEST_STRETCH = 50;
/** The part of the work that is done when all frames are drawn. */
const DRAWN = 0.97;

/**
 * Renders a draft to a film that looks and sounds like its preview. Answers the film's path, which lies
 * in the given folder. When it fails or is stopped, nothing of it runs any more.
 */
export async function renderDraft(
  draft: BMVideoProjectModel,
  { width, height, frameRate, vcodec, format }: FilmFormat,
  { fileOf, signal, report, folder }: RenderTools,
): Promise<string> {
  const bytes = BMVideoProjectModel.encode(draft).finish();
  // Read as the preview reads it: there a number that is left out counts as 0.
  const model = readDraft(bytes);
  if (!model) throw new JobFailure(TaskErrorCode.UNKNOWN, "The draft holds an impossible time");
  const scene = buildScene(model);
  const frameCount = Math.round(scene.times.duration * frameRate);
  if (frameCount < 1) throw new JobFailure(TaskErrorCode.DURATION_UNSUITABLE, "The film is empty");

  const files = await readSources(scene, fileOf, signal);
  const clips = soundClipsOf(model, scene, files);
  const stretchCount = Math.min(PROCESSES, Math.ceil(frameCount / SHORTEST_STRETCH));
  const stretches = Array.from(
    { length: stretchCount },
    (_, index): Stretch => ({
      draft: Buffer.from(bytes).toString("base64"),
      frame: { width: even(width), height: even(height) },
      frameRate,
      first: Math.round((frameCount * index) / stretchCount),
      end: Math.round((frameCount * (index + 1)) / stretchCount),
      files: Object.fromEntries(files),
      fonts: readFonts(scene),
      codec: codecs[vcodec],
      path: join(folder, `stretch-${index}.${format}`),
    }),
  );
  const soundPath = join(folder, "sound.m4a");

  const drawn = stretches.map(() => 0);
  await together(signal, [
    ...stretches.map(
      (stretch, index) => (either: AbortSignal) =>
        runStretch(stretch, either, (frames) => {
          drawn[index] = frames;
          report((DRAWN * drawn.reduce((sum, part) => sum + part, 0)) / frameCount);
        }),
    ),
    (either) => writeSound(clips, frameCount / frameRate, soundPath, either),
  ]);

  const list = join(folder, "stretches.txt");
  const lines = stretches.map((_, index) => `file 'stretch-${index}.${format}'`);
  await writeFile(list, ["ffconcat version 1.0", ...lines].join("\n"));
  const film = join(folder, `film.${format}`);
  await runProgram(
    "ffmpeg",
    [
      ...["-v", "error", "-f", "concat", "-i", list],
      ...(clips.length > 0 ? ["-i", soundPath] : []),
      ...["-c", "copy", ...(vcodec === "h265" ? ["-tag:v", "hvc1"] : [])],
      ...["-movflags", "+faststart", film],
    ],
    signal,
  );
  return film;
}

async function writeSound(clips: SoundClip[], seconds: number, path: string, signal: AbortSignal) {
  if (clips.length === 0) return;
  const { stdin, stdout, ended } = startProgram(
    "ffmpeg",
    [
      ...["-v", "error", "-f", "f32le", "-ar", String(SAMPLE_RATE), "-ac", "2", "-i", "pipe:0"],
      ...["-c:a", "aac", "-b:a", "192k", path],
    ],
    signal,
  );
  stdout.resume();
  const samples = Math.round(seconds * SAMPLE_RATE);
  await pipeline(mixSound(clips, samples, signal), stdin);
  await ended;
}

const even = (length: number) => Math.max(2, 2 * Math.round(length / 2));
