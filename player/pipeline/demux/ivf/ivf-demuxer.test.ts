import { readFile } from "node:fs/promises";
import { expect } from "vitest";
import { KEvents } from "#player/base";
import { allOutputFrames } from "#player/testing/compare";
import { createInlineFeeder } from "#player/testing/feeder";
import { frames, hashes } from "#player/testing/frames";
import { test } from "#player/testing/test-together";
import { makeMedia } from "#testing";

/** At 29.97 pictures a second, which no whole number of units in a second can say. */
async function makeFilm(...codec: string[]) {
  const source = ["-f", "lavfi", "-i", "testsrc2=s=160x90:r=30000/1001:d=2"];
  const film = await makeMedia("film.ivf", [...source, "-pix_fmt", "yuv420p", ...codec]);
  return { film, bytes: new Uint8Array(await readFile(film)) };
}

test("AV1 keeps its pictures and exact times, in pieces of any size", async () => {
  const { film, bytes } = await makeFilm("-c:v", "libaom-av1", "-cpu-used", "8", "-g", "20");
  const pictures = await frames(film, "v");
  const feeders = [undefined, 64 * 1024, 4096, 100].map((pieceSize) =>
    createInlineFeeder().push(bytes, { pieceSize }).end(),
  );
  for (const { video } of await allOutputFrames(feeders)) {
    expect(hashes(video)).toEqual(hashes(pictures));
    video.forEach(({ time }, i) => {
      expect(time).toBeCloseTo((i * 1001) / 30000, 6);
    });
  }
  for (const feeder of feeders) {
    const listed = feeder
      .payloads(KEvents.VIDEO_FRAME_INFO)
      .flatMap((list) => list.videoFramesInfo);
    expect(listed.map(({ index }) => index)).toEqual(pictures.map((_, i) => i));
    expect(feeder.payloads(KEvents.KEY_FRAME_INDEXS)).toHaveLength(1);
    expect(feeder.payloads(KEvents.METADATA)).toEqual([
      { duration: (60 * 1001) / 30000, keyframes: [{ time: 0, position: 0 }] },
    ]);
    expect(feeder.payloads(KEvents.ERROR)).toEqual([]);
  }
});

test("other codecs and damaged headers end in one error for each push", async () => {
  const { bytes } = await makeFilm("-c:v", "libvpx-vp9");
  const refused = createInlineFeeder().push(bytes).end();
  expect(refused.payloads(KEvents.PARSING_DATA)).toEqual([]);
  const errorsWith = (...changes: [at: number, ...bytes: number[]][]) => {
    const copy = bytes.slice();
    for (const [at, ...values] of changes) copy.set(values, at);
    const feeder = createInlineFeeder().push(copy).end();
    const errors = feeder.payloads(KEvents.ERROR);
    return errors.filter(({ fatal }) => fatal).map(({ reason }) => reason);
  };
  expect(errorsWith()).toEqual(["ivf VP90 unsupported"]);
  expect(errorsWith([6, 7, 0])).toEqual(["ivf start code error"]);
  expect(errorsWith([8, ...Buffer.from("AV01")], [20, 0, 0])).toEqual(["ivf head den: 30000 0"]);
});
