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
const LOUDEST = 0.7;

/** Plays notes into a file. The service answers between two of them. */
export async function writeSound(
  path: string,
  duration: number,
  notes: Iterable<Note>,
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
  const loudest = samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0);
  const normal = samples.map((sample) => (sample * LOUDEST) / (loudest || 1));
  const raw = ["-f", "f32le", "-ar", String(SYNTH_RATE), "-ac", "1", "-i", "pipe:0"];
  const coded = ["-c:a", "aac", "-b:a", "128k", "-movflags", "+faststart", path];
  await encode([new Uint8Array(normal.buffer)], [...raw, ...coded], signal);
}

function play({ length, sound }: Note): Float32Array {
  const value = sound();
  const count = Math.round(length * SYNTH_RATE);
  return Float32Array.from({ length: count }, (_, at) => {
    const rest = (count - at) / SYNTH_RATE;
    return value(at / SYNTH_RATE) * Math.min(1, rest / FADE);
  });
}
