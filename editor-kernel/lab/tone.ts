import type { Recording } from "./sound-recorder.ts";

/** The tone of the test films. */
const FREQUENCY = 440;
const LOUDNESS = 0.125;

/** A wave crosses zero far faster, and one sound changes over to the next. */
const SHORTEST_SILENCE_SECONDS = 0.002;
/** Leaps that lie closer together are one click. */
const CLICK_SECONDS = 0.01;

/** Each silence after the tone has begun: the second at which it ends, and how long it lasts. */
export function silencesOf({ samples, sampleRate }: Recording) {
  const silences: { end: number; milliseconds: number }[] = [];
  let quiet = Number.NEGATIVE_INFINITY;
  for (const [index, sample] of samples.entries()) {
    if (Math.abs(sample) < LOUDNESS / 10) {
      quiet++;
    } else {
      if (quiet > SHORTEST_SILENCE_SECONDS * sampleRate)
        silences.push({ end: index / sampleRate, milliseconds: (quiet / sampleRate) * 1000 });
      quiet = 0;
    }
  }
  return silences;
}

/** Seconds at which the wave leaps. 1 would be a leap from its top to nothing; a tenth is heard. */
export function clicksOf({ samples, sampleRate }: Recording): number[] {
  const clicks: number[] = [];
  // Each sample of a wave follows from the two before it.
  const factor = 2 * Math.cos((2 * Math.PI * FREQUENCY) / sampleRate);
  let last = 0;
  for (const [index, sample] of samples.entries()) {
    const [before = 0, beforeThat = 0] = [samples[index - 1], samples[index - 2]];
    const leap = Math.abs(sample - factor * before + beforeThat) / LOUDNESS;
    if (leap < 0.1) continue;
    const time = index / sampleRate;
    if (time - last > CLICK_SECONDS) clicks.push(time);
    last = time;
  }
  return clicks;
}
