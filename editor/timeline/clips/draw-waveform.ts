/** The loudness of a film, as the service tells it. */
export interface Waveform {
  /** One amplitude for each equal piece of the duration, from 0 to 1. */
  left: readonly number[];
  right: readonly number[];
  /** In seconds. */
  duration: number;
}

/** A stretch of the canvas and of the film, in pixels. */
interface WaveformPart {
  left: number;
  width: number;
  /** From the film's beginning. */
  filmLeft: number;
}

/**
 * Draws parts of a film's waveform in the context's colour: the left channel above the middle, the right one below.
 *
 * @param scale pixels for each second
 */
export function drawWaveform(
  { left, right, duration }: Waveform,
  context: CanvasRenderingContext2D,
  parts: readonly WaveformPart[],
  scale: number,
): void {
  const { canvas } = context;
  const middle = canvas.height / 2;
  const perPixel = left.length / (duration * scale);
  context.clearRect(0, 0, canvas.width, canvas.height);
  for (const part of parts) {
    const at = (amplitudes: readonly number[], x: number) =>
      amplitudeAt(amplitudes, (part.filmLeft + x) * perPixel);
    context.beginPath();
    context.moveTo(part.left, middle);
    for (let x = 0; x <= part.width; x++) context.lineTo(part.left + x, middle * (1 - at(left, x)));
    for (let x = Math.floor(part.width); x >= 0; x--)
      context.lineTo(part.left + x, middle * (1 + at(right, x)));
    context.globalAlpha = 0.6;
    context.fill();
    context.globalAlpha = 1;
    context.fillRect(part.left, middle - 0.5, part.width, 1);
  }
}

/** Between two amplitudes, what lies between them. */
function amplitudeAt(amplitudes: readonly number[], place: number): number {
  const last = amplitudes.length - 1;
  const index = Math.min(Math.floor(place), last);
  const next = Math.min(index + 1, last);
  const share = place - Math.floor(place);
  return amplitudes[index] * (1 - share) + amplitudes[next] * share;
}
