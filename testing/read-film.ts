import { execFile } from "node:child_process";
import { promisify } from "node:util";
import type { Size } from "#draft";

const run = promisify(execFile);

async function decode(...args: string[]): Promise<Buffer<ArrayBuffer>> {
  const { stdout } = await run("ffmpeg", ["-v", "error", ...args, "pipe:1"], {
    encoding: "buffer",
    maxBuffer: 2 ** 28,
  });
  return Buffer.from(stdout);
}

/** Every frame of a film, as a function that answers the colour at a place in percent of its sides. */
export async function readFrames(film: string, { width, height }: Size) {
  const filter = `scale=${width}:${height}:flags=area,format=rgb24`;
  const pixels = await decode(
    "-i",
    film,
    "-vf",
    filter,
    "-fps_mode",
    "passthrough",
    "-f",
    "rawvideo",
  );
  const size = width * height * 3;
  return Array.from({ length: pixels.length / size }, (_, frame) => (x: number, y: number) => {
    const [column, row] = [Math.floor((x / 100) * width), Math.floor((y / 100) * height)];
    const at = frame * size + (row * width + column) * 3;
    const [red = 0, green = 0, blue = 0] = pixels.subarray(at, at + 3);
    return [red, green, blue] as const;
  });
}

/** The left channel of a film, 48,000 samples a second. */
export async function readSamples(film: string): Promise<Float32Array> {
  const samples = await decode("-i", film, "-af", "pan=mono|c0=c0", "-ar", "48000", "-f", "f32le");
  return new Float32Array(samples.buffer, samples.byteOffset, samples.length / 4);
}

/** What ffprobe tells of the streams of a film. */
export async function readStreams(film: string) {
  const { stdout } = await run("ffprobe", ["-v", "error", "-show_streams", "-of", "json", film]);
  return JSON.parse(stdout).streams;
}
