import type { Readable } from "node:stream";
import type { Size } from "#draft";
import { startProgram } from "../jobs/start-program.ts";
import type { FilmColours } from "../media/film-colours.ts";
import { type FilmFile, openFilm } from "../media/open-film.ts";
import { usualColours } from "../media/usual-colours.ts";
import type { Pixels } from "./pixels.ts";

export interface FilmSource extends FilmFile, FilmColours {
  /** The size to decode it in. */
  size: Size;
}

interface TimedPicture {
  time: number;
  pixels: Pixels;
}

/**
 * How much earlier than a picture to look for it, in seconds, one after another: a seek ends some pictures early,
 * since a film's times may be rounded, and in a recorded stream it leads behind the key picture.
 */
const SEEK_MARGINS = [0.5, 0.5, 10, 60, Number.POSITIVE_INFINITY];
/** Films count in fractions of a second that sums of times don't meet exactly. */
const TIME_ERROR = 1e-4;

/** Decodes the pictures of a film in their order, from a time on. Of a still picture there is one. */
export class FilmReader {
  /** The source second that was asked for last. */
  time: number;
  readonly #stopping = new AbortController();
  readonly #pictures: AsyncGenerator<TimedPicture>;
  #current: Pixels | undefined;
  #next: TimedPicture | undefined;

  constructor(source: FilmSource, from: number, signal: AbortSignal) {
    this.time = from;
    const either = AbortSignal.any([signal, this.#stopping.signal]);
    this.#pictures = picturesFrom(source, from, either);
  }

  /** The picture that is seen at a source second, which may not be earlier than the last one. */
  async at(time: number): Promise<Pixels> {
    this.time = time;
    this.#next ??= this.#current ? undefined : await this.#read();
    // A film whose pictures begin late shows its first one until then.
    while (this.#next && (!this.#current || this.#next.time <= time + TIME_ERROR)) {
      this.#current = this.#next.pixels;
      this.#next = await this.#read();
    }
    if (!this.#current) throw new Error("A film has no pictures");
    return this.#current;
  }

  stop(): void {
    this.#stopping.abort();
    // Lets go of the program's output, which would keep it from ending.
    void this.#pictures.return(undefined).catch(() => {});
  }

  async #read(): Promise<TimedPicture | undefined> {
    const { done, value } = await this.#pictures.next();
    return done ? undefined : value;
  }
}

/** Begins with a picture that is seen at this time, if the film has begun by then. */
async function* picturesFrom(
  source: FilmSource,
  time: number,
  signal: AbortSignal,
): AsyncGenerator<TimedPicture> {
  for (const [index, margin] of SEEK_MARGINS.entries()) {
    const from = Math.max(0, time - margin);
    // One picture may last for long: of a screen that stands still, or the last one while sound goes on.
    const seeking = index === 0 ? [] : ["-noaccurate_seek"];
    let isFound = from <= source.firstPicture;
    for await (const picture of decode(source, from, signal, seeking)) {
      isFound ||= picture.time <= time + TIME_ERROR;
      if (!isFound) break;
      yield picture;
    }
    if (isFound) return;
  }
}

/** @param seeking ffmpeg's arguments; without any, pictures that began before `from` are left out */
async function* decode(
  source: FilmSource,
  from: number,
  signal: AbortSignal,
  seeking: string[] = [],
): AsyncGenerator<TimedPicture> {
  const { width, height } = source.size;
  const flags = "flags=bilinear+accurate_rnd+full_chroma_int";
  const filter = [
    usualColours(source, `${width}:${height}:${flags}`, `${flags}:out_range=pc`),
    "format=rgba",
    // The raw pictures carry no times, so these come on a way of their own.
    "metadata=add:key=n:value=1",
    "metadata=print:file='pipe\\:3':direct=1",
  ].join();
  const { stdin, stdout, notes, ended } = startProgram(
    "ffmpeg",
    [
      "-v",
      "error",
      "-nostdin",
      ...seeking,
      ...openFilm(source, from),
      "-map",
      "0:V:0",
      "-vf",
      filter,
      "-fps_mode",
      "passthrough",
      "-f",
      "rawvideo",
      "pipe:1",
    ],
    signal,
  );
  stdin.end();
  const times = readTimes(notes);
  try {
    for await (const data of readFrames(stdout, width * height * 4)) {
      const { value = 0 } = await times.next();
      yield { time: from + value, pixels: { width, height, data } };
    }
  } finally {
    // The program hasn't ended before both of its outputs are closed.
    await times.return(undefined);
  }
  await ended;
}

async function* readFrames(stream: Readable, size: number): AsyncGenerator<Uint8ClampedArray> {
  let frame = new Uint8ClampedArray(size);
  let filled = 0;
  for await (const part of stream) {
    for (let start = 0; start < part.length; ) {
      const end = Math.min(part.length, start + size - filled);
      frame.set(part.subarray(start, end), filled);
      filled += end - start;
      start = end;
      if (filled < size) continue;
      yield frame;
      frame = new Uint8ClampedArray(size);
      filled = 0;
    }
  }
}

async function* readTimes(stream: Readable): AsyncGenerator<number, undefined> {
  let rest = "";
  for await (const part of stream) {
    const lines = (rest + part).split("\n");
    rest = lines.pop() ?? "";
    for (const line of lines) {
      const [, seconds] = /pts_time:(\S+)/.exec(line) ?? [];
      if (seconds) yield Number(seconds);
    }
  }
  return undefined;
}
