import { clamp } from "../../util/numbers.ts";
import type { SoundSpan } from "./sound-run.ts";

/** What a draft does to the sound of an asset. Times are seconds. */
export interface AudioEffects {
  volume: number;
  fadeInDuration: number;
  fadeOutDuration: number;
}

/** The gain at a time on the timeline. Between two points it changes evenly. */
export interface GainPoint {
  time: number;
  gain: number;
}

/** Sound begins, ends and changes its volume within this time, so that it doesn't click. */
export const RAMP_SECONDS = 0.005;

/** How loud spans are that follow each other. The last one falls silent right after its end. */
export function gainCurve(
  spans: readonly SoundSpan[],
  effectsOf: (refId: string) => AudioEffects,
): GainPoint[] {
  const curve: GainPoint[] = [];
  const add = (time: number, gain: number) => {
    const before = curve.at(-2);
    const last = curve.at(-1);
    // A film cut in hundreds of places needs no more points than a whole one.
    if (before?.gain === gain && last?.gain === gain) last.time = time;
    else curve.push({ time, gain });
  };
  add(spans[0]?.start ?? 0, 0);
  for (const { refId, start, end } of spans) {
    const effects = effectsOf(refId);
    const duration = end - start;
    const { fadeIn, fadeOut } = fadeLengths(effects, duration);
    const gainAfter = (seconds: number) => {
      const rising = fadeIn > 0 ? seconds / fadeIn : 1;
      const falling = fadeOut > 0 ? (duration - seconds) / fadeOut : 1;
      return effects.volume * clamp(Math.min(rising, falling), 0, 1);
    };
    const changes = [RAMP_SECONDS, fadeIn, duration - fadeOut, duration];
    for (const seconds of changes)
      if (start + seconds > (curve.at(-1)?.time ?? 0) && seconds <= duration)
        add(start + seconds, gainAfter(seconds));
  }
  const end = spans.at(-1)?.end ?? 0;
  add(end + RAMP_SECONDS, 0);
  return curve;
}

/** Before the first point and after the last one it is silent. */
export function gainAt(curve: readonly GainPoint[], time: number): number {
  const index = curve.findIndex((point) => point.time > time);
  const from = curve[index - 1];
  const to = curve[index];
  if (!from || !to) return 0;
  return from.gain + ((to.gain - from.gain) * (time - from.time)) / (to.time - from.time);
}

/** The same curve, silent until a time. */
export function silentUntil(curve: readonly GainPoint[], time: number): GainPoint[] {
  const begin = time + RAMP_SECONDS;
  const rest = curve.filter((point) => point.time > begin);
  return [{ time, gain: 0 }, { time: begin, gain: gainAt(curve, begin) }, ...rest];
}

/** The same curve, silent from a time on. */
export function silentFrom(curve: readonly GainPoint[], time: number): GainPoint[] {
  const rest = curve.filter((point) => point.time < time);
  return [...rest, { time, gain: gainAt(curve, time) }, { time: time + RAMP_SECONDS, gain: 0 }];
}

/** Two fades that don't fit into the span get half of it each. */
function fadeLengths({ fadeInDuration, fadeOutDuration }: AudioEffects, duration: number) {
  const room = fadeInDuration > 0 && fadeOutDuration > 0 ? duration / 2 : duration;
  return { fadeIn: Math.min(fadeInDuration, room), fadeOut: Math.min(fadeOutDuration, room) };
}
