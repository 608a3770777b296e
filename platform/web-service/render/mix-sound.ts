import { ForwardReaders } from "./forward-readers.ts";
import type { SoundClip } from "./sound-clips.ts";
import { SAMPLE_RATE, SoundReader, type SoundSource } from "./sound-reader.ts";

/**
 * Adds up the clips, each on its sample: two channels side by side, in parts of at most a second, since a
 * long film's sound doesn't fit into memory.
 * @param length samples of the film
 */
export async function* mixSound(
  clips: SoundClip[],
  length: number,
  signal: AbortSignal,
): AsyncGenerator<Uint8Array> {
  const readers = new ForwardReaders<SoundSource, SoundReader>(
    (source, time) => new SoundReader(source, time, signal),
  );
  try {
    const coming = clips.toSorted((a, b) => b.start - a.start);
    let sounding: SoundClip[] = [];
    for (const [start, end] of parts(clips, length)) {
      for (let next = coming.at(-1); next && next.start <= start; next = coming.at(-1)) {
        sounding.push(next);
        coming.pop();
      }
      sounding = sounding.filter((clip) => end <= clip.end);
      const heard = sounding.map((clip) => ({
        ...clip,
        time: clip.from + secondsInto(clip, start),
      }));
      const sources = readers.take(heard);
      const mixed = new Float32Array(2 * (end - start));
      for (const [index, clip] of heard.entries()) {
        const samples = await sources[index]?.read(clip.time, end - start);
        if (samples) add(mixed, samples, clip, start);
      }
      for (const [index, sample] of mixed.entries()) {
        if (Math.abs(sample) > 1) mixed[index] = Math.sign(sample);
      }
      yield new Uint8Array(mixed.buffer);
    }
  } finally {
    readers.stop();
  }
}

/** Cuts the film where a clip begins or ends, so that in each part the same clips are heard. */
function* parts(clips: SoundClip[], length: number): Generator<[start: number, end: number]> {
  const cuts = clips.flatMap(({ start, end }) => [start, end]);
  for (let second = 0; second < length; second += SAMPLE_RATE) cuts.push(second);
  const edges = [...new Set([...cuts, length])]
    .filter((edge) => edge >= 0 && edge <= length)
    .sort((a, b) => a - b);
  for (const [index, end] of edges.entries()) {
    const start = edges[index - 1];
    if (start !== undefined) yield [start, end];
  }
}

const secondsInto = ({ start, source }: SoundClip, sample: number) =>
  ((sample - start) / SAMPLE_RATE) * source.speed;

/** @param from the film's sample that the parts begin with */
function add(mixed: Float32Array, samples: Float32Array, clip: SoundClip, from: number): void {
  const { start, end, volume, volumeBefore, fadeIn, fadeOut, source } = clip;
  // One channel is heard on both sides.
  const right = source.channels - 1;
  for (let index = 0; index < mixed.length / 2; index++) {
    const [before, after] = [from + index - start, end - from - index];
    const level = volumeBefore + (volume - volumeBefore) * Math.min(1, (before + 1) / fadeIn);
    const gain = level * Math.min(1, after / fadeOut);
    const at = index * source.channels;
    mixed[2 * index] = (mixed[2 * index] ?? 0) + gain * (samples[at] ?? 0);
    mixed[2 * index + 1] = (mixed[2 * index + 1] ?? 0) + gain * (samples[at + right] ?? 0);
  }
}
