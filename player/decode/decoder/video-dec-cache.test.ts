/*
 * Checks the cache of compressed pictures with made-up access units, without a decoder.
 * `createCache` feeds it as the pipeline would, parameter sets first, and the tests then look at
 * which items it kept and where `seek` and `next` have brought its position.
 */
import { expect, test } from "vitest";
import { DefaultLogger } from "#logging";
import { HevcNalType, type RawDataPayload, type VideoSample } from "#player/pipeline";
import { VideoDecCache } from "./video-dec-cache.ts";

const KEY = HevcNalType.HEVC_NAL_IDR_W_RADL;
const OTHER = HevcNalType.HEVC_NAL_TRAIL_R;
const SPS = HevcNalType.HEVC_NAL_SPS;

/** One access unit; time in seconds. */
function sampleOf(time: number, types: number[], data = new Uint8Array(10)): VideoSample {
  // `key` stays false even for key pictures, because the cache goes by the types of the units.
  return {
    units: types.map((type) => ({ type, data })),
    dts: time,
    pts: time,
    originDTS: time,
    originPTS: time,
    cts: 0,
    key: false,
    size: 0,
  };
}

function createCache(samples: VideoSample[], config?: VideoSample): VideoDecCache {
  const cache = new VideoDecCache(DefaultLogger);
  // Has to come before the data: without key types no sample counts as a key picture, and the
  // cache stays empty.
  cache.updateIdrFrame([KEY]);
  const none = { keyTime: [], sei: [], privNal: [] };
  const mediaInfo = { rotation: 0, fps: 0, sar: { width: 1, height: 1 } };
  const payloads: RawDataPayload[] = [
    ...(config ? [{ type: "decoderConfig" as const, samples: [config] }] : []),
    { type: "videoFrame", samples, mediaInfo, ...none },
  ];
  for (const payload of payloads) cache.appendData(payload);
  return cache;
}

/** A key picture each second, and nine others after it. */
const film = (seconds: number, data?: Uint8Array<ArrayBuffer>) =>
  Array.from({ length: seconds * 10 }, (_, index) =>
    sampleOf(index / 10, [index % 10 === 0 ? KEY : OTHER], data),
  );

test("it begins with a key picture, which gets the parameter sets that it lacks", () => {
  const samples = [sampleOf(0, [OTHER]), sampleOf(1, [KEY]), sampleOf(2, [SPS, KEY])];
  const cache = createCache(samples, sampleOf(0, [SPS]));
  expect(cache.data.map(({ data }) => data.units.map(({ type }) => type))).toEqual([
    [SPS, KEY],
    [SPS, KEY],
  ]);
  // Two units of ten bytes in each of two items; the added parameter sets count too.
  expect(cache.size).toBe(40);
});

test("where a stream has a gap, pictures that build on what is missing are left out", () => {
  const between = HevcNalType.HEVC_NAL_RASL_R;
  const groups = [0, 0.1, 4].flatMap((start) => [
    sampleOf(start, [KEY]),
    sampleOf(start + 0.05, [between]),
  ]);
  const cache = createCache([...groups, sampleOf(4.1, [OTHER])]);
  // The picture at 4050 is missing. Its key picture follows a gap of 3850 ms, so what it builds on
  // never came, while the one at 150 has its earlier group.
  expect(cache.data.map(({ pts }) => pts)).toEqual([0, 50, 100, 150, 4000, 4100]);
});

test("a seek goes to the key picture from which its time can be decoded", () => {
  const cache = createCache(film(3));
  expect(cache.frameDuration).toBeCloseTo(100);
  for (const [time, index] of [
    [1550, 10],
    [0, 0],
    [2950, 20],
    // The last picture lasts a moment.
    [3000, 20],
  ] as const) {
    // For 1550 the search finds item 15 and walks back to the key picture at 10. The last picture
    // starts at 2900 and lasts 100 ms, so 3000 is still a hit and 3001 is not.
    expect([cache.hit(time), cache.seek(time), cache.idx]).toEqual([true, true, index]);
  }
  expect(cache.hit(3001)).toBe(false);
});

test("above its limit it keeps the group of pictures before the one that is decoded", () => {
  const cache = createCache(film(4, new Uint8Array(12 * 1024 * 1024)));
  // The 480 MiB are far above the limit of 128, yet everything stays, as nothing has been decoded
  // that could go.
  expect(cache.length).toBe(40);
  for (let count = 0; count < 35; count++) cache.next();
  // Item 35 is in group 4, so groups 1 and 2 go and group 3 stays, although the remaining 240 MiB
  // still exceed the limit.
  expect([cache.getItem(0)?.gopId, cache.current?.pts]).toEqual([3, 3500]);
});
