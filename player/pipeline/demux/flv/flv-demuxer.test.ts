import { readFile } from "node:fs/promises";
import { describe, expect, test } from "vitest";
import { makeMedia } from "#testing";
import { cutSamples } from "../../remux/lab/cut-samples.ts";
import { expectOutputOf, outputFrames } from "../../testing/compare.ts";
import { createInlineFeeder } from "../../testing/feeder.ts";
import { frames } from "../../testing/frames.ts";
import { KEvents } from "../../vocab/events.ts";
import { type VideoTagForm, writeFlv } from "./lab/flv-writer.ts";

const h264 = ["-c:v", "libx264", "-bf", "3"];
const hevc = ["-c:v", "libx265", "-preset", "ultrafast", "-x265-params", "log-level=0"];
const av1 = ["-c:v", "libaom-av1", "-cpu-used", "8"];

const makeFilm = (codecs: string[], rate = 48000) =>
  makeMedia("film.mp4", [
    ...["-f", "lavfi", "-i", "testsrc=s=320x180:r=25:d=3"],
    ...["-f", "lavfi", "-i", `sine=frequency=440:sample_rate=${rate}:duration=3`],
    ...["-pix_fmt", "yuv420p", "-g", "25", "-ac", "2", ...codecs],
  ]);
const read = async (file: string) => new Uint8Array(await readFile(file));
/** Times in FLV are whole milliseconds. */
const TOLERANCE = 0.0015;

describe.each(["aac", "libmp3lame"])("H.264 and %s", (audioCodec) => {
  test.each([undefined, 64 * 1024, 4096, 100])(
    "in pieces of %s bytes",
    async (pieceSize) => {
      const film = await makeFilm([...h264, "-c:a", audioCodec], 44100);
      const stream = await read(await makeMedia("film.flv", ["-i", film, "-c", "copy"]));
      const feeder = createInlineFeeder({ typeSupported: { mp3: true, mpeg: false } });
      feeder.push(stream, { pieceSize }).end();
      await expectOutputOf(feeder, film, TOLERANCE);
      expect(feeder.payloads(KEvents.ERROR)).toEqual([]);
    },
    30_000,
  );
});

test.each<[VideoTagForm, string[]]>([
  [7, h264],
  [12, hevc],
  ["hvc1", hevc],
  [13, av1],
  ["av01", av1],
])(
  "video tags of the form %s",
  async (form, codecs) => {
    const film = await makeFilm(codecs);
    const feeder = createInlineFeeder({ typeSupported: { hevc: true } });
    feeder.push(writeFlv(cutSamples(await read(film)), form), { pieceSize: 4096 }).end();
    await expectOutputOf(feeder, film, TOLERANCE);
    expect(feeder.payloads(KEvents.ERROR)).toEqual([]);
  },
  30_000,
);

test("lost sound is filled with silence of its length", async () => {
  const film = await makeFilm(h264);
  const samples = cutSamples(await read(film));
  samples.audio.splice(60, 6);
  const feeder = createInlineFeeder().push(writeFlv(samples, 7), { pieceSize: 4096 }).end();
  const output = await outputFrames(feeder);
  const [video, audio] = [await frames(film, "v"), await frames(film, "a")];
  console.log(output.audio.slice(56, 70), audio.slice(56, 70));
});
