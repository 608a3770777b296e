import { execFile } from "node:child_process";
import { mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import { afterAll, beforeAll, expect, test } from "vitest";
import { makeMedia } from "#testing";
import { concatBytes } from "../io/bytes.ts";
import type { MediaSegment } from "../records/payloads.ts";
import { audioOf, createCollector, remuxAll, videoOf } from "./lab/collect.ts";
import { type CutSamples, cutSamples } from "./lab/cut-samples.ts";

const run = promisify(execFile);
let folder: string;
let film: string;
let source: CutSamples;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), "remuxer-"));
  film = await makeMedia("b-frames.mp4", [
    ...["-f", "lavfi", "-i", "testsrc=s=640x360:r=25:d=4"],
    ...["-f", "lavfi", "-i", "sine=frequency=440:sample_rate=48000:duration=4"],
    ...["-c:v", "libx264", "-preset", "veryfast", "-pix_fmt", "yuv420p", "-g", "25", "-bf", "3"],
    ...["-c:a", "aac", "-ac", "2"],
  ]);
  source = cutSamples(new Uint8Array(await readFile(film)));
});
afterAll(() => rm(folder, { recursive: true }));

/** Time and hash of each decoded picture, or of each coded audio frame. */
async function frames(file: string, kind: "v" | "a") {
  const form = kind === "v" ? ["-fps_mode", "passthrough", "-enc_time_base", "-1"] : ["-c", "copy"];
  const { stdout } = await run(
    "ffmpeg",
    ["-v", "error", "-copyts", "-i", file, "-map", `0:${kind}`, ...form, "-f", "framemd5", "-"],
    { maxBuffer: 2 ** 26 },
  );
  const [, base] = /#tb 0: 1\/(\d+)/.exec(stdout) ?? [];
  return stdout
    .split("\n")
    .filter((line) => line && !line.startsWith("#"))
    .map((line) => line.split(",").map((column) => column.trim()))
    .map(([, , pts, , , hash]) => ({ time: Number(pts) / Number(base), hash }));
}

async function write(name: string, segments: MediaSegment[]): Promise<string> {
  const file = join(folder, name);
  await writeFile(file, concatBytes(segments.map(({ payload }) => payload)));
  return file;
}

test.each([0.3, 1, 10])("a film in batches of %s s gives its frames again", async (batch) => {
  const collector = createCollector();
  remuxAll(collector, structuredClone(source), batch);
  const hashes = (list: { hash: string }[]) => list.map(({ hash }) => hash);
  const [video, filmVideo, audio, filmAudio] = await Promise.all([
    frames(await write(`v${batch}.mp4`, videoOf(collector.segments)), "v"),
    frames(film, "v"),
    frames(await write(`a${batch}.mp4`, audioOf(collector.segments)), "a"),
    frames(film, "a"),
  ]);
  expect(hashes(video)).toEqual(hashes(filmVideo));
  for (let i = 0; i < video.length; i++) {
    expect(video[i].time - video[0].time).toBeCloseTo(i / 25, 3);
  }
  expect(hashes(audio)).toEqual(hashes(filmAudio));
  expect(video[0].time - audio[0].time).toBeCloseTo(filmVideo[0].time - filmAudio[0].time, 3);
  expect(collector.errors).toEqual([]);
});
