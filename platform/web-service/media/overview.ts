import { readdir } from "node:fs/promises";
import { join } from "node:path";
import type { Size } from "#draft";
import type { JobTools } from "../jobs/jobs.ts";
import { startProgram } from "../jobs/start-program.ts";
import { evenSize } from "./even-size.ts";
import type { MediaFacts } from "./media-facts.ts";
import { openFilm } from "./open-film.ts";
import { SOUND_IN_STEP } from "./sound-in-step.ts";
import { jpegColours } from "./usual-colours.ts";

/** Pictures of a film at even distances. Each sheet is one full row, so none holds an empty place. */
export interface PictureSheets {
  column: number;
  unitWidth: number;
  unitHeight: number;
  /** In milliseconds. */
  intervalTime: number;
  /** Paths of JPEG files, in the order of the film. */
  sheets: string[];
}

const COLUMN = 20;
/** The pictures fit into it. */
const unit: Size = { width: 384, height: 96 };
/** Films above some twenty minutes get their pictures at greater distances than a second. */
const MOST_SHEETS = 60;

/** One loudest amplitude, 0 to 1, for each equal piece of the duration and for each channel. */
interface Waveform {
  left: number[];
  right: number[];
  /** In seconds. */
  duration: number;
}

const SAMPLES_PER_SECOND = 8000;
const SAMPLES_PER_PIECE = 160;
/** Two channels of two bytes each. */
const BYTES_PER_PIECE = SAMPLES_PER_PIECE * 4;

/** One program makes both, since to start it takes longer than to read a short film. */
export async function makeOverview(
  path: string,
  film: MediaFacts,
  { signal, folder }: Pick<JobTools, "signal" | "folder">,
): Promise<{ pictures: PictureSheets; waveform: Waveform }> {
  const { duration, hasSound } = film;
  const { width, height } = evenSize(
    film,
    Math.min(unit.width / film.width, unit.height / film.height),
  );
  const sheetCount = Math.min(MOST_SHEETS, Math.max(1, Math.ceil(duration / COLUMN)));
  const interval = Math.max(1, duration) / (sheetCount * COLUMN);
  const filter = [
    // Rounding up takes the picture at each distance itself instead of one half a distance later. Until the
    // pictures begin, pages show the first one.
    `fps=1/${interval}:round=up:start_time=0`,
    // The last row is filled even when the film ends a picture early.
    "tpad=stop=-1:stop_mode=clone",
    jpegColours(film, `${width}:${height}`),
    `tile=${COLUMN}x1`,
  ].join();
  const samples = [
    "-map",
    "0:a:0",
    "-af",
    SOUND_IN_STEP,
    "-ac",
    "2",
    "-ar",
    String(SAMPLES_PER_SECOND),
    "-f",
    "s16le",
    "pipe:1",
  ];
  const ffmpeg = startProgram(
    "ffmpeg",
    [
      "-v",
      "error",
      "-nostdin",
      // A broken sound may go on after a hole of hours, which the length leaves out.
      ...openFilm({ path, ...film }, 0, duration),
      "-an",
      "-vf",
      filter,
      "-frames:v",
      String(sheetCount),
      join(folder, "%04d.jpg"),
      ...(hasSound ? samples : []),
    ],
    signal,
  );
  const { left, right } = await readAmplitudes(ffmpeg.stdout);
  await ffmpeg.ended;
  const sheets = (await readdir(folder)).sort().map((name) => join(folder, name));
  return {
    pictures: {
      column: COLUMN,
      unitWidth: width,
      unitHeight: height,
      intervalTime: interval * 1000,
      sheets,
    },
    waveform: hasSound
      ? { left, right, duration: (left.length * SAMPLES_PER_PIECE) / SAMPLES_PER_SECOND }
      : { left: [0], right: [0], duration },
  };
}

async function readAmplitudes(samples: AsyncIterable<Buffer>) {
  const left: number[] = [];
  const right: number[] = [];
  let rest = Buffer.alloc(0);
  for await (const chunk of samples) {
    rest = Buffer.concat([rest, chunk]);
    let start = 0;
    for (; start + BYTES_PER_PIECE <= rest.length; start += BYTES_PER_PIECE) {
      left.push(loudest(rest, start));
      right.push(loudest(rest, start + 2));
    }
    rest = rest.subarray(start);
  }
  return { left, right };
}

function loudest(samples: Buffer, start: number): number {
  let most = 0;
  for (let at = start; at < start + BYTES_PER_PIECE; at += 4) {
    most = Math.max(most, Math.abs(samples.readInt16LE(at)));
  }
  return Math.round((most / 32768) * 1000) / 1000;
}
