import { readFile } from "node:fs/promises";
import { expect, test } from "vitest";
import { KEvents } from "#player/base";
import { createInlineFeeder } from "#player/testing/feeder";
import { makeMedia } from "#testing";

const video = ["-f", "lavfi", "-i", "testsrc2=s=160x90:r=25:d=2"];
const audio = ["-f", "lavfi", "-i", "sine=frequency=440:sample_rate=48000:duration=2"];
const h264 = ["-c:v", "libx264", "-g", "25", "-pix_fmt", "yuv420p"];
const fragmented = ["-movflags", "frag_keyframe+empty_moov+default_base_moof"];

test.each([
  ["mp4", fragmented],
  ["ts", []],
  ["flv", []],
])(
  "%s: tracks that the source before lacked are played",
  async (type, options) => {
    const make = async (name: string, ...recipe: string[]) =>
      readFile(await makeMedia(`${name}.${type}`, [...recipe, ...options]));
    const film = await make("film", ...video, ...audio, ...h264, "-c:a", "aac");
    const parts = [
      await make("silent", ...video, ...h264),
      await make("tone", ...audio, "-c:a", "aac"),
    ];

    const play = (feeder = createInlineFeeder()) => {
      feeder.replies.length = 0;
      feeder.push(film, { discontinuity: true });
      return (["video", "audio"] as const).map((kind) =>
        feeder
          .segments(kind)
          .map(({ startPTS, endPTS, sampleCount }) => [startPTS, endPTS, sampleCount]),
      );
    };
    const expected = play();
    for (const part of parts) expect(play(createInlineFeeder().push(part))).toEqual(expected);
  },
  30_000,
);

test("mp4: sound that was coded otherwise for a while is described anew", async () => {
  const typeSupported = { mp3: true, mpeg: false };
  const feeder = createInlineFeeder({ typeSupported });
  for (const codec of ["aac", "libopus", "aac", "libmp3lame", "aac"]) {
    const options = [...video, ...audio, ...h264, "-c:a", codec, ...fragmented];
    feeder.push(await readFile(await makeMedia("film.mp4", options)), { discontinuity: true });
  }
  const described = feeder.payloads(KEvents.PARSING_INIT_SEGMENT);
  const codecs = described.map(({ tracks }) => tracks.audio?.codec);
  expect(codecs).toEqual(["mp4a.40.2", "opus", "mp4a.40.2", "mp3", "mp4a.40.2"]);
});
