import type { Logger } from "#logging";
import type { AudioSample } from "../records/samples.ts";
import type { AudioTrack } from "../records/tracks.ts";
import { fillSample, silenceOf } from "./fill/silent-frames.ts";

const TAG = "remuxer";

/**
 * Media-source buffers play AAC frames back to back, so time stamps that drift away from the sound
 * would part it from the picture. Walks the frames with the time at which each should start: drops
 * those that come too early, fills what is missing with silence, up to `maxGap` in all, and lays the
 * rest one after the other. Times are in `inputTimescale` units.
 */
export function correctDrift(
  logger: Logger,
  track: AudioTrack,
  expected: number,
  frameDuration: number,
  maxFramesDrift: number,
  maxGap: number,
): AudioSample[] {
  const { samples, inputTimescale: timescale } = track;
  const drift = maxFramesDrift * frameDuration;
  const corrected: AudioSample[] = [];
  const seconds = (time: number) => (time / timescale).toFixed(3);
  let next = expected;
  let filled = 0;

  for (let i = 0; i < samples.length; i++) {
    const sample = samples[i];
    const late = sample.pts - next;
    if (late <= -drift) {
      logger.w(TAG, `Dropping 1 audio frame @ ${seconds(next)}s`);
      track.droppedDuration += frameDuration;
      continue;
    }
    if (late >= drift && late + filled < maxGap && next !== 0) {
      const missing = Math.round(late / frameDuration);
      const { manifestCodec, codec } = track;
      logger.i(
        TAG,
        `Injecting ${missing} audio frame @ ${seconds(next)}s due to ` +
          `${Math.round((late * 1000) / timescale)} ms gap. ${i} ${manifestCodec} ${codec}`,
      );
      next = injectSilence(logger, track, corrected, sample, next, missing, frameDuration);
      filled += late;
    } else {
      const following = samples.at(i + 1);
      if (following) {
        sample.duration = durationUpTo(following, sample, frameDuration, drift, timescale);
        // What rounding to whole units left must not add up from batch to batch.
        if (Math.abs(late) <= 1) sample.duration += late;
      }
    }
    sample.pts = next;
    sample.dts = next;
    corrected.push(sample);
    next += sample.duration || frameDuration;
  }
  return corrected;
}

function durationUpTo(
  following: AudioSample,
  sample: AudioSample,
  frameDuration: number,
  drift: number,
  timescale: number,
): number {
  const gap = Math.round(following.pts - sample.pts);
  if (gap < 1) {
    following.pts = sample.pts + 1;
    return timescale / 1000;
  }
  return gap > drift ? frameDuration : gap;
}

/**
 * The frames of other codecs keep their time stamps. What is missing between them becomes silence, and what
 * comes after silence has taken its place is dropped.
 */
export function fillGaps(
  logger: Logger,
  track: AudioTrack,
  expected: number,
  maxFramesDrift: number,
  maxGap: number,
): AudioSample[] {
  const { samples, inputTimescale: timescale, samplerate } = track;
  const silence = silenceOf(track);
  if (!silence) return samples;
  const frameDuration = (silence.length * timescale) / samplerate;
  const drift = maxFramesDrift * frameDuration;
  const filled: AudioSample[] = [];
  let next = expected;
  for (const sample of samples) {
    const gap = sample.pts - next;
    if (gap <= -drift) {
      track.droppedDuration += frameDuration;
      continue;
    }
    if (gap >= drift && gap < maxGap) {
      const missing = Math.floor(gap / frameDuration);
      injectSilence(logger, track, filled, sample, next, missing, frameDuration);
    }
    filled.push(sample);
    next = sample.pts + (sample.duration || frameDuration);
  }
  return filled;
}

/** Answers where the silence ends. */
function injectSilence(
  logger: Logger,
  track: AudioTrack,
  corrected: AudioSample[],
  before: AudioSample,
  start: number,
  count: number,
  frameDuration: number,
): number {
  // A frame that is to be decrypted must be one that was encrypted.
  const silence = before.auxiliaryInfo ? undefined : silenceOf(track)?.unit;
  if (!silence) {
    logger.v(
      TAG,
      "Unable to get silent frame for given audio codec; duplicating last frame instead.",
    );
  }
  for (let i = 0; i < count; i++) {
    const pts = Math.max(0, start + i * frameDuration);
    const origin = before.originDTS - (count - i) * frameDuration;
    corrected.push({
      ...fillSample(silence ?? before.unit, pts, origin, frameDuration),
      auxiliaryInfo: before.auxiliaryInfo,
    });
  }
  track.fillDuration += count * frameDuration;
  return start + count * frameDuration;
}
