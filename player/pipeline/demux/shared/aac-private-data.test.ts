import { readFile } from "node:fs/promises";
import { expect, test } from "vitest";
import { concatBytes } from "#player/base";
import { type CutSamples, cutSamples } from "#player/testing/cut-samples";
import { toTs } from "#player/testing/elementary";
import { createInlineFeeder } from "#player/testing/feeder";
import { writeFlv } from "#player/testing/flv-writer";
import { makeMedia } from "#testing";
import { fletcher16 } from "../../codecs/aac/private-trailer.ts";

/** An AAC frame of fill elements, the last of which is a private record without data. */
function frameWithRecord(): Uint8Array {
  const fills = Uint8Array.of(0xc1, 0x83, 0x06, 0x0c, 0x18, 0x30, 0x67);
  const record = Uint8Array.of(0, 0, 2, 0x56, 0x51);
  const sum = fletcher16(record);
  return concatBytes([fills, record, Uint8Array.of(sum >> 8, sum, 0xe0)]);
}

test.each<[string, startMs: number, (film: CutSamples, file: Uint8Array) => Uint8Array]>([
  ["MP4", 0, (_, file) => file],
  ["MPEG-TS", 1000, (film) => toTs(film)],
  ["FLV", 100, (film) => writeFlv(film, 7)],
])("private records in the sound of %s come with their time", async (_, startMs, write) => {
  const film = await makeMedia("film.mp4", [
    "-f",
    "lavfi",
    "-i",
    "testsrc=s=160x90:r=25:d=2",
    "-f",
    "lavfi",
    "-i",
    "sine=frequency=440:sample_rate=48000:duration=2",
    "-pix_fmt",
    "yuv420p",
    "-c:v",
    "libx264",
    "-bf",
    "0",
  ]);
  const file = new Uint8Array(await readFile(film));
  const samples = cutSamples(file);
  // The samples are views of the file.
  samples.audio[47].unit.set(frameWithRecord());
  const feeder = createInlineFeeder({ config: { enableAacPriv: true } });
  feeder.load(write(samples, file));
  const found = feeder
    .segments("audio")
    .flatMap((segment) => (segment.type === "audio" ? (segment.aacPriv ?? []) : []));
  expect(found).toMatchObject([{ payload: [{ id: 0 }] }]);
  expect(found[0].streamTimestamp).toBeCloseTo(startMs + samples.audio[47].dts / 48, 0);
});
