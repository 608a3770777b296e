import { mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect } from "vitest";
import { concatBytes } from "#player/base";
import { Feeder } from "./feeder.ts";
import { type Frame, type FrameSource, hashes, heardFrames, readFrames } from "./frames.ts";

interface FilmFrames {
  video: Frame[];
  audio: Frame[];
}

/**
 * What the pipeline put out for the two media-source buffers, as ffmpeg reads it with the input
 * options.
 */
export async function outputFrames(feeder: Feeder, ...options: string[]): Promise<FilmFrames> {
  const [output] = await allOutputFrames([feeder], ...options);
  return output;
}

/** The same for several feeders. */
export async function allOutputFrames(
  feeders: readonly Feeder[],
  ...options: string[]
): Promise<FilmFrames[]> {
  const folder = await mkdtemp(join(tmpdir(), "pipeline-"));
  const sources: FrameSource[] = [];
  const write = async (feeder: Feeder, type: "video" | "audio") => {
    const segments = feeder.segments(type);
    if (segments.length === 0) return undefined;
    const file = join(folder, `${sources.length}.mp4`);
    const source: FrameSource = { file, kind: type === "video" ? "v" : "a" };
    sources.push(source);
    await writeFile(file, concatBytes(segments.map(({ payload }) => payload)));
    return source;
  };
  try {
    const written = await Promise.all(
      feeders.map((feeder) => Promise.all([write(feeder, "video"), write(feeder, "audio")])),
    );
    const lists = await readFrames(sources, ...options);
    const framesOf = (source?: FrameSource) => (source ? lists[sources.indexOf(source)] : []);
    return written.map(([video, audio]) => ({ video: framesOf(video), audio: framesOf(audio) }));
  } finally {
    await rm(folder, { recursive: true });
  }
}

const films = new Map<string, Promise<Frame[][]>>();

/** Of a film with picture and sound, which is read once for all checks. */
function filmFrames(file: string): Promise<Frame[][]> {
  const found =
    films.get(file) ??
    readFrames([
      { file, kind: "v" },
      { file, kind: "a" },
    ]);
  films.set(file, found);
  return found;
}

/**
 * Checks that the pictures and sounds are those of a film, at the same times but for `tolerance`
 * seconds. The first picture may last longer: it also covers the time that the sound begins
 * earlier.
 */
export async function expectOutputOf(
  feeders: Feeder | readonly Feeder[],
  film: string,
  tolerance = 0.001,
) {
  const outputsRead = allOutputFrames(feeders instanceof Feeder ? [feeders] : feeders);
  const [[video, audio], outputs] = await Promise.all([filmFrames(film), outputsRead]);
  const heard = heardFrames(audio);
  for (const output of outputs) {
    // Only MP4 says that the first sound isn't to be heard.
    const sound = output.audio.length === heard.length ? heard : audio;
    const start = Math.min(...[...video, ...sound].map(({ time }) => time));
    const late = (list: Frame[], source: Frame[], from: number) =>
      list.slice(from).map((frame, i) => frame.time - (source[i + from].time - start));
    expect(hashes(output.video)).toEqual(hashes(video));
    expect(hashes(output.audio)).toEqual(hashes(sound));
    const delays = [...late(output.video, video, 1), ...late(output.audio, sound, 0)];
    expect(Math.max(...delays.map(Math.abs))).toBeLessThanOrEqual(tolerance);
  }
}
