import type { Readable } from "node:stream";
import { startProgram } from "../jobs/start-program.ts";
import { type FilmFile, openFilm } from "../media/open-film.ts";
import { SOUND_IN_STEP } from "../media/sound-in-step.ts";

/** Samples in a second of everything that is mixed. */
export const SAMPLE_RATE = 48_000;

export interface SoundSource extends FilmFile {
  /** 1 or 2; a sound with more is reduced to two. */
  channels: number;
  /** Source seconds in each second that is heard. The pitch stays. */
  speed: number;
}

/** The first samples after a seek aren't exact yet. */
const SEEK_MARGIN = 0.1;
/** ffmpeg slows a sound down to this in one step. */
const SLOWEST = 0.5;

/** Decodes a sound from a time on. */
export class SoundReader {
  /** The source second of the next sample. */
  time: number;
  readonly #source: SoundSource;
  readonly #stopping = new AbortController();
  readonly #parts: AsyncGenerator<Buffer>;
  #rest: Buffer = Buffer.alloc(0);

  constructor(source: SoundSource, from: number, signal: AbortSignal) {
    this.#source = source;
    this.time = Math.max(0, from - SEEK_MARGIN);
    const either = AbortSignal.any([signal, this.#stopping.signal]);
    this.#parts = decode(source, this.time, either);
  }

  /** So many samples from a source second on, the channels of each side by side; silence after the end. */
  async read(time: number, count: number): Promise<Float32Array> {
    const { channels, speed } = this.#source;
    const gap = Math.round(((time - this.time) / speed) * SAMPLE_RATE);
    // Where a source is only split, rounding may ask for a step of one sample, which would click.
    if (gap > 1) await this.#take(gap);
    const samples = await this.#take(count);
    return new Float32Array(samples.buffer, 0, count * channels);
  }

  stop(): void {
    this.#stopping.abort();
    // Lets go of the program's output, which would keep it from ending.
    void this.#parts.return(undefined).catch(() => {});
  }

  async #take(count: number): Promise<Uint8Array<ArrayBuffer>> {
    const { channels, speed } = this.#source;
    const bytes = new Uint8Array(count * channels * Float32Array.BYTES_PER_ELEMENT);
    for (let filled = 0; filled < bytes.length; ) {
      if (this.#rest.length === 0) {
        const { done, value } = await this.#parts.next();
        if (done) break;
        this.#rest = value;
      }
      const part = this.#rest.subarray(0, bytes.length - filled);
      bytes.set(part, filled);
      filled += part.length;
      this.#rest = this.#rest.subarray(part.length);
    }
    this.time += (count * speed) / SAMPLE_RATE;
    return bytes;
  }
}

async function* decode(
  { channels, speed, ...film }: SoundSource,
  from: number,
  signal: AbortSignal,
): AsyncGenerator<Buffer> {
  const filter = [SOUND_IN_STEP, ...tempo(speed)].join();
  const { stdin, stdout, ended } = startProgram(
    "ffmpeg",
    [
      "-v",
      "error",
      ...openFilm(film, from),
      "-map",
      "0:a:0",
      "-af",
      filter,
      "-ac",
      String(channels),
      "-ar",
      String(SAMPLE_RATE),
      "-f",
      "f32le",
      "pipe:1",
    ],
    signal,
  );
  stdin.end();
  const parts: Readable & AsyncIterable<Buffer> = stdout;
  yield* parts;
  await ended;
}

function tempo(speed: number): string[] {
  if (speed === 1) return [];
  return speed < SLOWEST ? [`atempo=${SLOWEST}`, ...tempo(speed / SLOWEST)] : [`atempo=${speed}`];
}
