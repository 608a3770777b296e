import { mkdtemp, rename, rm, writeFile } from "node:fs/promises";
import { basename, dirname, join } from "node:path";
import { TaskErrorCode } from "#app/contract";
import { BMVideoProjectModel } from "#draft";
import { buildScene, readDraft } from "#platform/render-engine/drawing";
import { JobFailure } from "../jobs/job.ts";
import type { JobTools } from "../jobs/jobs.ts";
import { runProgram } from "../jobs/start-program.ts";
import { encode } from "../media/encode.ts";
import { LONGEST_FILM } from "../media/media-facts.ts";
import { type FileOf, readFonts, readSources } from "./draft-files.ts";
import type { Stretch } from "./draw-stretch.ts";
import { containerOf, encoderOf, type FilmFormat, sizeOf } from "./film-format.ts";
import { mixSound } from "./mix-sound.ts";
import { runStretch } from "./run-stretch.ts";
import { type SoundClip, soundClipsOf } from "./sound-clips.ts";
import { SAMPLE_RATE } from "./sound-reader.ts";
import { together } from "./together.ts";

export interface RenderTools extends Pick<JobTools, "signal" | "report" | "folder"> {
  fileOf: FileOf;
}

/** Processes that draw at the same time. */
const PROCESSES = 2;
/** A shorter stretch of frames isn't worth a process of its own. */
const SHORTEST_STRETCH = 50;
/** The part of the work that is done when all frames are drawn. */
const DRAWN = 0.97;
/** By which sums of times may miss a whole frame, in frames. */
const ROUNDING_ERROR = 1e-6;

/**
 * Renders a draft to a film that looks and sounds like its preview. Answers the film's path, which lies
 * in the given folder. When it fails or is stopped, nothing of it runs or is left any more.
 */
export async function renderDraft(
  draft: BMVideoProjectModel,
  film: FilmFormat,
  { fileOf, signal, report, folder }: RenderTools,
): Promise<string> {
  const bytes = BMVideoProjectModel.encode(draft).finish();
  // Read as the preview reads it: there a number that is left out counts as 0.
  const model = readDraft(bytes);
  if (!model) throw new JobFailure(TaskErrorCode.UNKNOWN, "The draft holds an impossible time");
  const scene = buildScene(model);
  const { frameRate } = film;
  const { duration } = scene.times;
  // A frame whose middle is the very end would show what follows in the source.
  const frameCount = Math.ceil(duration * frameRate - 0.5 - ROUNDING_ERROR);
  if (frameCount < 1 || duration > LONGEST_FILM) {
    throw new JobFailure(TaskErrorCode.DURATION_UNSUITABLE, `No film lasts ${duration} s`);
  }

  const files = await readSources(scene, fileOf, signal);
  const clips = soundClipsOf(model, scene, files);
  const parts = await mkdtemp(join(folder, "film-"));
  const told = {
    draft: Buffer.from(bytes).toString("base64"),
    frame: sizeOf(film),
    frameRate,
    files: Object.fromEntries(files),
    fonts: readFonts(scene),
    encoder: encoderOf(film),
  };
  const stretchCount = Math.min(PROCESSES, Math.ceil(frameCount / SHORTEST_STRETCH));
  const stretches = Array.from(
    { length: stretchCount },
    (_, index): Stretch => ({
      ...told,
      first: Math.round((frameCount * index) / stretchCount),
      end: Math.round((frameCount * (index + 1)) / stretchCount),
      path: join(parts, `${index}.${film.format}`),
    }),
  );
  const sound = clips.length > 0 ? join(parts, "sound.m4a") : undefined;
  const drawn = stretches.map(() => 0);
  const drawings = stretches.map(
    (stretch, index) => (either: AbortSignal) =>
      runStretch(stretch, either, (frames) => {
        drawn[index] = frames;
        report((DRAWN * drawn.reduce((sum, part) => sum + part, 0)) / frameCount);
      }),
  );
  try {
    await together(signal, [
      ...drawings,
      async (either) => {
        if (sound) await writeSound(clips, frameCount / frameRate, sound, either);
      },
    ]);
    const whole = join(parts, `film.${film.format}`);
    await joinParts(stretches, sound, [...containerOf(film), whole], signal);
    const path = `${parts}.${film.format}`;
    await rename(whole, path);
    return path;
  } finally {
    await rm(parts, { recursive: true });
  }
}

async function writeSound(clips: SoundClip[], seconds: number, path: string, signal: AbortSignal) {
  const samples = mixSound(clips, Math.round(seconds * SAMPLE_RATE), signal);
  const raw = ["-f", "f32le", "-ar", String(SAMPLE_RATE), "-ac", "2", "-i", "pipe:0"];
  await encode(samples, [...raw, "-c:a", "aac", "-b:a", "192k", path], signal);
}

/** Puts the stretches one after another and the sound beside them, without encoding anything anew. */
async function joinParts(
  stretches: Stretch[],
  sound: string | undefined,
  output: string[],
  signal: AbortSignal,
): Promise<void> {
  const [first = ""] = stretches.map(({ path }) => path);
  const list = join(dirname(first), "stretches.txt");
  const lines = stretches.map(({ path }) => `file '${basename(path)}'`);
  await writeFile(list, ["ffconcat version 1.0", ...lines].join("\n"));
  const inputs = ["-f", "concat", "-i", list, ...(sound ? ["-i", sound] : [])];
  await runProgram("ffmpeg", ["-v", "error", ...inputs, ...output], signal);
}
