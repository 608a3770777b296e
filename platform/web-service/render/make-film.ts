import { readFile, writeFile } from "node:fs/promises";
import { basename, dirname, join } from "node:path";
import { TaskErrorCode } from "#app/contract";
import { buildScene, readDraft } from "#platform/render-engine/drawing";
import { JobFailure } from "../jobs/job.ts";
import type { JobTools } from "../jobs/jobs.ts";
import { runApart } from "../jobs/run-apart.ts";
import { runProgram } from "../jobs/start-program.ts";
import { encode } from "../media/encode.ts";
import { LONGEST_FILM } from "../media/media-facts.ts";
import { readFonts, readSources, type SourceFile } from "./draft-files.ts";
import { drawStretch, type Stretch } from "./draw-stretch.ts";
import { containerOf, encoderOf, type FilmFormat, sizeOf } from "./film-format.ts";
import { mixSound } from "./mix-sound.ts";
import { type SoundClip, soundClipsOf } from "./sound-clips.ts";
import { SAMPLE_RATE } from "./sound-reader.ts";
import { together } from "./together.ts";

/** A film, as it is told to the process that makes it. */
export interface Film {
  /** Where the encoded draft lies. */
  draft: string;
  format: FilmFormat;
  /** For the film, "film" with the extension of its format, and its parts. */
  folder: string;
}

/** What that process tells: how far it is, an address whose source it wants, or why there is no film. */
export type FilmNews =
  { share: number } | { wanted: string } | { failure: TaskErrorCode; reason: string };

interface FilmTools extends Pick<JobTools, "signal" | "report"> {
  sourceOf: (address: string) => Promise<SourceFile | undefined>;
  /** The script that this process runs. Others like it draw stretches of the film. */
  program: string;
}

/** Processes that draw at the same time. */
const PROCESSES = 2;
/** A shorter stretch of frames isn't worth a process of its own. */
const SHORTEST_STRETCH = 50;
/** The part of the work that is done when all frames are drawn. */
const DRAWN = 0.97;
/** By which sums of times may miss a whole frame, in frames. */
const ROUNDING_ERROR = 1e-6;

/** Draws the film in this process and in others, since the start of one takes seconds; mixes its sound here. */
export async function makeFilm(
  { draft, format, folder }: Film,
  { sourceOf, signal, report, program }: FilmTools,
): Promise<void> {
  // Read as the preview reads it: there a number that is left out counts as 0.
  const model = readDraft(await readFile(draft));
  if (!model) throw new JobFailure(TaskErrorCode.UNKNOWN, "The draft holds an impossible time");
  const scene = buildScene(model);
  const { frameRate } = format;
  const { duration } = scene.times;
  // A frame whose middle is the very end would show what follows in the source.
  const frameCount = Math.ceil(duration * frameRate - 0.5 - ROUNDING_ERROR);
  if (frameCount < 1 || duration > LONGEST_FILM) {
    throw new JobFailure(TaskErrorCode.DURATION_UNSUITABLE, `No film lasts ${duration} s`);
  }

  const files = await readSources(scene, sourceOf);
  const clips = soundClipsOf(model, scene, files);
  const told = {
    draft,
    frame: sizeOf(format),
    frameRate,
    files: Object.fromEntries(files),
    fonts: readFonts(scene),
    encoder: encoderOf(format),
  };
  const stretchCount = Math.min(PROCESSES, Math.ceil(frameCount / SHORTEST_STRETCH));
  const stretches = Array.from(
    { length: stretchCount },
    (_, index): Stretch => ({
      ...told,
      first: Math.round((frameCount * index) / stretchCount),
      end: Math.round((frameCount * (index + 1)) / stretchCount),
      path: join(folder, `${index}.${format.format}`),
    }),
  );
  const sound = clips.length > 0 ? join(folder, "sound.m4a") : undefined;
  const drawn = stretches.map(() => 0);
  const drawings = stretches.map((stretch, index) => (either: AbortSignal) => {
    const tell = (frames: number) => {
      drawn[index] = frames;
      report((DRAWN * drawn.reduce((sum, part) => sum + part, 0)) / frameCount);
    };
    return index === 0
      ? drawStretch(stretch, either, tell)
      : runApart<number>(program, { ...stretch }, either, tell);
  });
  await together(signal, [
    ...drawings,
    async (either) => {
      if (sound) await writeSound(clips, frameCount / frameRate, sound, either);
    },
  ]);
  const whole = join(folder, `film.${format.format}`);
  await joinParts(stretches, sound, [...containerOf(format), whole], signal);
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
  // By their own account, files last for whole milliseconds, and each next stretch would begin late.
  const lines = stretches.flatMap(({ path, first, end, frameRate }) => [
    `file '${basename(path)}'`,
    `duration ${(end - first) / frameRate}`,
  ]);
  await writeFile(list, ["ffconcat version 1.0", ...lines].join("\n"));
  const inputs = ["-f", "concat", "-i", list, ...(sound ? ["-i", sound] : [])];
  await runProgram("ffmpeg", ["-v", "error", ...inputs, ...output], signal);
}
