import { mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect } from "vitest";
import { concatBytes } from "../io/bytes.ts";
import type { Feeder } from "./feeder.ts";
import { type Frame, frames } from "./frames.ts";

/**
 * What the pipeline put out for the two media-source buffers, as ffmpeg reads it with the input
 * options.
 */
export async function outputFrames(
  feeder: Feeder,
  ...options: string[]
): Promise<{ video: Frame[]; audio: Frame[] }> {
  const folder = await mkdtemp(join(tmpdir(), "pipeline-"));
  const read = async (type: "video" | "audio") => {
    const segments = feeder.segments(type);
    if (segments.length === 0) return [];
    const file = join(folder, `${type}.mp4`);
    await writeFile(file, concatBytes(segments.map(({ payload }) => payload)));
    return frames(file, type === "video" ? "v" : "a", ...options);
  };
  try {
    const [video, audio] = await Promise.all([read("video"), read("audio")]);
    return { video, audio };
  } finally {
    await rm(folder, { recursive: true });
  }
}

const sources = new Map<string, Promise<[video: Frame[], audio: Frame[]]>>();

/** Of a film, which is read once for all checks. */
function sourceFrames(film: string) {
  const found = sources.get(film) ?? Promise.all([frames(film, "v"), frames(film, "a")]);
  sources.set(film, found);
  return found;
}

/**
 * Checks that the pictures and sounds are those of a film, at the same times but for `tolerance`
 * seconds. The first picture may last longer: it also covers the time that the sound begins
 * earlier.
 */
export async function expectOutputOf(feeder: Feeder, film: string, tolerance = 0.001) {
  const [[video, audio], output] = await Promise.all([sourceFrames(film), outputFrames(feeder)]);
  const start = Math.min(...[...video, ...audio].map(({ time }) => time));
  const late = (list: Frame[], source: Frame[], from: number) =>
    list.slice(from).map((frame, i) => frame.time - (source[i + from].time - start));
  expect(output.video.map(({ hash }) => hash)).toEqual(video.map(({ hash }) => hash));
  expect(output.audio.map(({ hash }) => hash)).toEqual(audio.map(({ hash }) => hash));
  const delays = [...late(output.video, video, 1), ...late(output.audio, audio, 0)];
  expect(Math.max(...delays.map(Math.abs))).toBeLessThanOrEqual(tolerance);
}
