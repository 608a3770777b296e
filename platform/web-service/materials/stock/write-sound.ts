import { setImmediate as nextTurn } from "node:timers/promises";
import { encode } from "../../media/encode.ts";
import { type Sound, SYNTH_RATE } from "./synth.ts";

/** A sound that begins at a second and lasts some seconds. Those of one name are the same. */
export interface Note {
  name: string;
  start: number;
  length: number;
  loudness: number;
  sound: () => Sound;
}

/** Seconds in which a note fades out, so that its end doesn't click. */
const FADE = 0.05;

/**
 * How loud the loudest moments are, in decibels below a full square wave. Speech recorded with a phone lies
 * at some -25: over music and effects it stays clear, without a change of their volume.
 */
export const LOUDNESS = { music: -38, effect: -34 };
/** In seconds: about as long as the ear needs to tell how loud a sound is. */
const MOMENT = 0.4;

interface Played {
  /** In seconds. */
  duration: number;
  /** One of `LOUDNESS`. */
  loudness: number;
  notes: Iterable<Note>;
}

/** Plays notes into a file. The service answers between two of them. */
export async function writeSound(
  path: string,
  { duration, loudness, notes }: Played,
  signal: AbortSignal,
): Promise<void> {
  const samples = new Float32Array(Math.round(duration * SYNTH_RATE));
  const played = new Map<string, Float32Array>();
  for (const note of notes) {
    const sound = played.get(note.name) ?? play(note);
    played.set(note.name, sound);
    const first = Math.round(note.start * SYNTH_RATE);
    const end = Math.min(samples.length, first + sound.length);
    for (let at = first; at < end; at++) {
      samples[at] = (samples[at] ?? 0) + note.loudness * (sound[at - first] ?? 0);
    }
    await nextTurn();
    signal.throwIfAborted();
  }
  const gain = 10 ** (loudness / 20) / (loudestMoment(samples) || 1);
  const normal = samples.map((sample) => sample * gain);
  const raw = ["-f", "f32le", "-ar", String(SYNTH_RATE), "-ac", "1", "-i", "pipe:0"];
  const coded = ["-c:a", "aac", "-b:a", "128k", "-movflags", "+faststart", path];
  await encode([new Uint8Array(normal.buffer)], [...raw, ...coded], signal);
}

/** The effective value of its samples. */
function loudestMoment(samples: Float32Array): number {
  const length = MOMENT * SYNTH_RATE;
  let energy = 0;
  let most = 0;
  for (let at = 0; at < samples.length; at++) {
    energy += (samples[at] ?? 0) ** 2 - (samples[at - length] ?? 0) ** 2;
    most = Math.max(most, energy);
  }
  return Math.sqrt(most / length);
}

function play({ length, sound }: Note): Float32Array {
  const value = sound();
  const count = Math.round(length * SYNTH_RATE);
  return Float32Array.from({ length: count }, (_, at) => {
    const rest = (count - at) / SYNTH_RATE;
    return value(at / SYNTH_RATE) * Math.min(1, rest / FADE);
  });
}
