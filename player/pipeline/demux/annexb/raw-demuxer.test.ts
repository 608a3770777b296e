import { readFile } from "node:fs/promises";
import { expect } from "vitest";
import { concatBytes, KEvents, RawDataType } from "#player/base";
import { allOutputFrames } from "#player/testing/compare";
import { createInlineFeeder, type Feeder } from "#player/testing/feeder";
import { frames, hashes } from "#player/testing/frames";
import { makePcmFilm } from "#player/testing/pcm-film";
import { test } from "#player/testing/test-together";
import { makeMedia } from "#testing";
import type { RawDataPayload } from "../../records/payloads.ts";

const h264 = ["-c:v", "libx264", "-preset", "veryfast", "-bf", "3", "-g", "50"];
const hevc = ["-c:v", "libx265", "-preset", "ultrafast", "-bf", "3", "-g", "50"];
const hevcOptions = (options: string) => [...hevc, "-x265-params", `log-level=0:${options}`];

/** 100 pictures, as MP4 files hold them: the stream begins with side data. */
async function makeStream(extension: string, codec: string[], size = "320x180", rate = "25") {
  const source = ["-f", "lavfi", "-i", `testsrc=s=${size}:r=${rate}`, "-frames:v", "100"];
  const film = await makeMedia("film.mp4", [...source, "-pix_fmt", "yuv420p", ...codec]);
  const stream = await makeMedia(`film.${extension}`, ["-i", film, "-c", "copy"]);
  return { film, bytes: new Uint8Array(await readFile(stream)) };
}

const picturesOf = (feeder: Feeder) =>
  feeder.payloads(KEvents.VIDEO_FRAME_INFO).flatMap(({ videoFramesInfo }) => videoFramesInfo);

test.each([
  ["h264", h264, "30000/1001", 30000 / 1001],
  ["h264", [...h264, "-x264-params", "slices=4"], "25", 25],
  // The order counts have six bits, which run over.
  ["hevc", hevcOptions("slices=3:keyint=-1:log2-max-poc-lsb=4"), "25", 25],
  ["hevc", hevcOptions("open-gop=1"), "25", 25],
])("%s by %s", async (extension, codec, rate, picturesASecond) => {
  const { film, bytes } = await makeStream(extension, codec, "320x180", rate);
  const pictures = await frames(film, "v");
  const feeders = [undefined, 64 * 1024, 4096, 100].map((pieceSize) =>
    createInlineFeeder({ typeSupported: { hevc: true } })
      .push(bytes, { pieceSize })
      .end(),
  );
  for (const { video, audio } of await allOutputFrames(feeders)) {
    expect(hashes(video)).toEqual(hashes(pictures));
    // The first picture also fills the time that reordering takes.
    for (let i = 2; i < video.length; i++) {
      const distance = video[i].time - video[1].time;
      expect(Math.abs(distance - (i - 1) / picturesASecond)).toBeLessThan(0.0011);
    }
    const silence = audio[audio.length - 1].time - video[video.length - 1].time;
    expect(Math.abs(silence)).toBeLessThan(0.05);
  }
  for (const feeder of feeders) {
    expect(picturesOf(feeder).map(({ index }) => index)).toEqual(pictures.map((_, i) => i));
    expect(feeder.payloads(KEvents.ERROR).filter(({ fatal }) => fatal)).toEqual([]);
  }
});

const decodeOrder = [0, 3, 1, 2, 6, 4, 5, 9, 7, 8, 12, 10, 11];

test.each([
  { orderType: 0, inFields: false },
  { orderType: 0, inFields: false, orderStep: 1 },
  { orderType: 0, inFields: true },
  { orderType: 1, inFields: false },
  { orderType: 1, inFields: true },
] as const)(
  "shows H.264 in order: type $orderType, in fields $inFields, by steps of $orderStep",
  (counting) => {
    const later = decodeOrder.slice(1).map((shown) => ({ shown }));
    const film = makePcmFilm({
      ...counting,
      pictures: [
        { shown: 0, isIdr: true },
        ...later,
        { shown: 13, isReset: true },
        ...later,
        { shown: 0, isIdr: true },
        ...later,
      ],
    });
    const pictures = picturesOf(createInlineFeeder().push(film).end());
    const expected = [0, 13, 26].flatMap((start) =>
      decodeOrder.map((_, shown) => start + decodeOrder.indexOf(shown)),
    );
    expect(pictures.map(({ dts }) => Math.round(dts * 25))).toEqual(expected);
    expect(pictures.slice(1).map(({ pts }) => Math.round(pts * 25))).toEqual(
      expected.slice(1).map((_, i) => i + 5),
    );
  },
);

test("pictures that are shown as they are decoded stay apart, referred to or not", () => {
  const film = makePcmFilm({
    orderType: 2,
    inFields: false,
    pictures: Array.from({ length: 9 }, (_, i) => ({
      shown: i,
      isIdr: i === 0,
      isDisposable: i % 3 === 2,
    })),
  });
  const times = picturesOf(createInlineFeeder().push(film).end()).map(({ pts }) => pts);
  expect(times).toHaveLength(9);
  for (let i = 2; i < 9; i++) expect(times[i] - times[i - 1]).toBeCloseTo(0.04);
});

test.each([
  ["hevc", hevcOptions("open-gop=1")],
  ["h264", [...h264, "-x264-params", "open-gop=1:repeat-headers=1"]],
])("a stream of %s may be cut where it has no IDR picture", async (extension, codec) => {
  const { film } = await makeStream(extension, codec);
  const cut = await makeMedia(`cut.${extension}`, ["-ss", "2", "-i", film, "-c", "copy"]);
  const feeder = createInlineFeeder({ typeSupported: { hevc: true } });
  feeder.push(new Uint8Array(await readFile(cut))).end();
  const [, second, ...others] = picturesOf(feeder);
  expect(second.pts).toBeLessThan(0.4);
  // Without a key picture, browsers would show none.
  const [segment] = feeder.segments("video");
  expect(segment.type === "video" && segment.keyTime).toMatchObject([{ pts: 0 }]);
  expect(others[others.length - 1].pts - second.pts).toBeCloseTo(others.length / 25, 1);
});

test.each([
  ["h264", h264, [9, 0xf0], [0x41, 0x9a, 0x24, 0x6c]],
  ["hevc", hevcOptions(""), [0x46, 1, 0x50], [2, 1, 0xd0, 0x10]],
])(
  "pictures of %s in front of the parameter sets are skipped",
  async (...[extension, codec, ...units]) => {
    const { bytes } = await makeStream(extension, codec);
    const early = units.flatMap((unit) => [0, 0, 0, 1, ...unit]);
    const feeder = createInlineFeeder({ typeSupported: { hevc: true } });
    feeder.push(concatBytes([Uint8Array.from(early), bytes])).end();
    expect(feeder.payloads(KEvents.ERROR)).toEqual([]);
    expect(picturesOf(feeder)).toHaveLength(100);
  },
);

test.each([
  ["h264", h264],
  ["hevc", hevcOptions("open-gop=0")],
])("a stream of %s may begin at any of its units", async (extension, codec) => {
  const { bytes } = await makeStream(extension, codec);
  const startCode = Buffer.of(0, 0, 0, 1);
  const seen = new Set<unknown>();
  for (
    let start = 0, i = 0;
    i < 10;
    start = Buffer.from(bytes).indexOf(startCode, start + 1), i++
  ) {
    const feeder = createInlineFeeder({ typeSupported: { hevc: true } });
    feeder.push(bytes.subarray(start)).end();
    const error = feeder.payloads(KEvents.ERROR).find(({ fatal }) => fatal);
    seen.add(error?.reason ?? picturesOf(feeder).length);
  }
  // Where the first parameter sets are missing, it is entered at the second.
  expect([...seen]).toEqual([100, 50]);
});

test("a stream may change its size and rate", async () => {
  const first = await makeStream("h264", h264);
  const second = await makeStream("h264", h264, "480x270", "50");
  const bytes = concatBytes([first.bytes, second.bytes]);
  const feeder = createInlineFeeder().push(bytes, { pieceSize: 4096 }).end();
  const inits = feeder.payloads(KEvents.PARSING_INIT_SEGMENT);
  const widths = inits.map(({ tracks }) => tracks.video?.metadata.codedWidth);
  expect([...new Set(widths)]).toEqual([320, 480]);
  const segments = feeder.segments("video");
  expect(segments.reduce((total, { sampleCount }) => total + sampleCount, 0)).toBe(200);
  expect(segments[segments.length - 1].endDTS).toBeCloseTo(4 + 2, 2);
});

test("codecs that look like HEVC are told by the file's name, and leave for software", async () => {
  const { bytes } = await makeStream("hevc", hevcOptions("keyint=200"));
  const feeder = createInlineFeeder({ config: { wasmDecoderEnabled: true } });
  feeder.push(bytes, { pieceSize: 4096, transmuxData: { suffix: ".qrx4" } }).end();
  const [detected] = feeder.payloads(KEvents.VIDEO_CODEC_DETECTED);
  expect(detected).toMatchObject({ codecType: "qrx4", decoder: "wasm", enabled: true });

  const unitsOf = ({ samples }: RawDataPayload) => samples.flatMap(({ units }) => units);
  const payloads = feeder.payloads(KEvents.RAW_DATA);
  expect(payloads[0].type).toBe(RawDataType.decoderConfig);
  const pictures = payloads.filter(({ type }) => type === RawDataType.videoFrame);
  expect(pictures.flatMap(({ samples }) => samples)).toHaveLength(100);
  for (const { data } of pictures.flatMap(unitsOf)) {
    expect(data.buffer.byteLength).toBe(data.byteLength);
  }
  const startCode = Uint8Array.of(0, 0, 0, 1);
  const sent = concatBytes(pictures.flatMap(unitsOf).flatMap(({ data }) => [startCode, data]));
  expect(Buffer.compare(sent, bytes.subarray(-sent.length))).toBe(0);
});

test("only a stream without a known codec is an error that ends playback", () => {
  const units = Uint8Array.of(0, 0, 0, 1, 0x06, 1, 0x80, 0, 0, 1, 0x01, 2, 0x80);
  const feeder = createInlineFeeder();
  feeder.push(units, { fragEnd: false });
  const unknown = { reason: "unsupport codec", fatal: false };
  expect(feeder.payloads(KEvents.ERROR)).toMatchObject([unknown]);
  feeder.push(new Uint8Array(0), { trackSwitch: false });
  expect(feeder.payloads(KEvents.ERROR)).toMatchObject([unknown, { ...unknown, fatal: true }]);
});
