import { readFile } from "node:fs/promises";
import { describe, expect, test } from "vitest";
import { makeMedia } from "#testing";
import { expectOutputOf } from "../../testing/compare.ts";
import { createInlineFeeder } from "../../testing/feeder.ts";
import { KEvents } from "../../vocab/events.ts";

const makeFilm = (...codecs: string[]) =>
  makeMedia("film.mp4", [
    ...["-f", "lavfi", "-i", "testsrc=s=320x180:r=25:d=3"],
    ...["-f", "lavfi", "-i", "sine=frequency=440:sample_rate=48000:duration=3"],
    ...["-pix_fmt", "yuv420p", "-g", "25", "-ac", "2", ...codecs],
  ]);

describe.each([
  [["-c:v", "libx264", "-bf", "3", "-c:a", "aac"]],
  [["-c:v", "libx265", "-x265-params", "log-level=0", "-c:a", "libmp3lame"]],
])("%s", (codecs) => {
  test.each([undefined, 64 * 1024, 4096, 100])(
    "in pieces of %s bytes",
    async (pieceSize) => {
      const film = await makeFilm(...codecs);
      const stream = await makeMedia("film.ts", ["-i", film, "-c", "copy"]);
      const feeder = createInlineFeeder({ typeSupported: { hevc: true, mp3: true, mpeg: false } });
      feeder.push(new Uint8Array(await readFile(stream)), { pieceSize }).end();
      await expectOutputOf(feeder, film);
      expect(feeder.payloads(KEvents.ERROR)).toEqual([]);
    },
    30_000,
  );
});
