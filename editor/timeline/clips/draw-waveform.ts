/** The loudness of a film, as the service tells it. */
export interface Waveform {
  /** One amplitude for each equal piece of the duration, from 0 to 1. */
  left: readonly number[];
  right: readonly number[];
  /** In seconds. */
  duration: number;
}

/**
 * Fills the canvas with the waveform from one place on, in pixels from the film's beginning: the left
 * channel above the middle, the right one below.
 *
 * @param scale pixels for each second
 */
export function drawWaveform(
  { left, right, duration }: Waveform,
  canvas: HTMLCanvasElement,
  start: number,
  scale: number,
): void {
  const context = canvas.getContext("2d");
  if (!context) return;
  const { width, height } = canvas;
  const middle = height / 2;
  const perPixel = left.length / (duration * scale);
  const colour = getComputedStyle(canvas).color;

  context.clearRect(0, 0, width, height);
  context.fillStyle = colour;
  context.globalAlpha = 0.6;
  context.beginPath();
  context.moveTo(0, middle);
  for (let x = 0; x < width; x++)
    context.lineTo(x, middle * (1 - amplitudeAt(left, (start + x) * perPixel)));
  for (let x = width - 1; x >= 0; x--)
    context.lineTo(x, middle * (1 + amplitudeAt(right, (start + x) * perPixel)));
  context.fill();
  context.globalAlpha = 1;
  context.fillRect(0, middle - 0.5, width, 1);
}

/** Between two amplitudes, what lies between them. */
function amplitudeAt(amplitudes: readonly number[], place: number): number {
  const last = amplitudes.length - 1;
  const index = Math.min(Math.floor(place), last);
  const next = Math.min(index + 1, last);
  const share = place - Math.floor(place);
  return amplitudes[index] * (1 - share) + amplitudes[next] * share;
}
