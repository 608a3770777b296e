import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { CodecType, readUint32, readUint64 } from "#player/base";
import {
  aacTrack,
  audioOf,
  type Collector,
  createCollector,
  h264Track,
  videoOf,
} from "#player/testing/collect";
import { boxes, find } from "#player/testing/cut-samples";
import { HevcNalType } from "../codecs/shared/unit-types.ts";
import type { AudioSegment } from "../records/payloads.ts";
import type { AudioSample, VideoSample } from "../records/samples.ts";
import type { AudioTrack, VideoTrack } from "../records/tracks.ts";

const TS = 90000;
const PICTURE = TS / 25;
const SOUND = (1024 * TS) / 48000;

let audio: AudioTrack;
let video: VideoTrack;
let out: Collector;

beforeEach(() => {
  audio = aacTrack(TS);
  video = h264Track(TS, Uint8Array.of(1));
  out = createCollector();
});

function pictures(count: number, start: number, key = true): VideoSample[] {
  return Array.from({ length: count }, (_, i) => {
    const dts = start + i * PICTURE;
    const times = { dts, pts: dts, originDTS: dts, originPTS: dts, cts: 0 };
    return {
      ...times,
      key: key && i === 0,
      size: 3,
      units: [{ type: 5, data: Uint8Array.of(5, 1, 2) }],
    };
  });
}

function sounds(count: number, start: number): AudioSample[] {
  return Array.from({ length: count }, (_, i) => {
    const pts = start + i * SOUND;
    return { pts, dts: pts, originDTS: pts, originPTS: pts, unit: Uint8Array.of(i, 1) };
  });
}

/** The next batch, with what the demuxer says about it. */
function remux(
  samples: { audio?: AudioSample[]; video?: VideoSample[] },
  { offset = 0, contiguous = true, accurate = false, flush = false } = {},
) {
  audio.samples.push(...(samples.audio ?? []));
  video.samples.push(...(samples.video ?? []));
  const before = out.segments.length;
  out.remuxer.remux(audio, video, offset, contiguous, accurate, flush);
  const segments = out.segments.slice(before);
  return { audio: audioOf(segments).at(0), video: videoOf(segments).at(0) };
}

const start = { contiguous: false };

describe("the timeline", () => {
  test("begins where the first sample lies, and keeps sound and pictures apart as they were", () => {
    const first = remux(
      { audio: sounds(20, 5 * TS), video: pictures(10, 5.04 * TS) },
      { offset: 10, contiguous: false },
    );
    expect(first.audio?.startPTS).toBeCloseTo(10);
    expect(first.video?.startDTS).toBeCloseTo(10.04);
    expect(first.video?.originFirstDTS).toBeCloseTo(5.04);
  });

  test("holds the last picture back until the next one says how long it lasts", () => {
    const first = remux({ audio: sounds(20, 0), video: pictures(10, 0) }, start).video;
    expect(first).toMatchObject({ sampleCount: 9, endDTS: expect.closeTo(0.36) });
    const second = remux({
      audio: sounds(20, 20 * SOUND),
      video: pictures(10, 10 * PICTURE),
    }).video;
    expect(second).toMatchObject({ sampleCount: 10, startDTS: first?.endDTS });

    expect(out.remuxer.flush(false)).toMatchObject({ sampleCount: 1, startDTS: second?.endDTS });
    expect(out.remuxer.flush()).toBeUndefined();
    remux({ video: pictures(3, 20 * PICTURE) });
    out.remuxer.flush();
    expect(out.segments.at(-1)?.sampleCount).toBe(1);

    remux({ video: pictures(3, 30 * PICTURE) });
    const jumped = remux({ video: pictures(3, 90 * PICTURE) }, { contiguous: false, offset: 3.6 });
    expect(jumped.video).toMatchObject({ sampleCount: 2, startDTS: expect.closeTo(3.6) });
  });

  test("closes gaps and overlaps between contiguous segments of pictures", () => {
    remux({ video: pictures(10, 0) }, { contiguous: false, flush: true });
    const late = remux({ video: pictures(10, 12 * PICTURE) }, { flush: true }).video;
    expect(late).toMatchObject({
      startDTS: expect.closeTo(0.4),
      adjustedStart: expect.closeTo(0.08),
    });
    const early = remux({ video: pictures(10, 20 * PICTURE) }, { flush: true }).video;
    expect(early?.startDTS).toBe(late?.endDTS);
    expect(early?.endDTS).toBeCloseTo(1.2, 1);
  });

  test("ends with a still that lasts as long as it says", () => {
    const [first, still] = pictures(2, 0);
    remux({ video: [first, { ...still, duration: 6 * TS }] }, start);
    expect(out.remuxer.flush()?.endDTS).toBeCloseTo(6.04);
  });

  test("goes on when the MPEG clock runs over", () => {
    const end = 2 ** 33;
    remux(
      { audio: sounds(48, end - TS), video: pictures(25, end - TS) },
      { ...start, flush: true },
    );
    const next = remux(
      { audio: sounds(48, 48 * SOUND - TS), video: pictures(25, 0) },
      { flush: true },
    );
    expect(next.video).toMatchObject({ startDTS: expect.closeTo(1), endDTS: expect.closeTo(2) });
    expect(next.audio).toMatchObject({ startPTS: expect.closeTo(1.024), sampleCount: 48 });
  });

  test("is kept over a new initialisation, and found anew after a reset", () => {
    remux({ audio: sounds(48, 5 * TS) }, start);
    out.remuxer.resetInitSegment({ remuxId: 2 });
    expect(out.remuxer.iSGenerated).toBe(false);
    expect(remux({ audio: sounds(48, 6.024 * TS) }).audio?.startPTS).toBeCloseTo(1.024);
    out.remuxer.resetInitSegment({ remuxId: 3 });
    out.remuxer.resetTimeStamp();
    expect(remux({ audio: sounds(48, 0) }, { ...start, offset: 7 }).audio?.startPTS).toBe(7);
    expect(out.inits).toHaveLength(3);
  });
});

describe("the drift of AAC frames", () => {
  beforeEach(() => {
    video.active = false;
    remux({ audio: sounds(10, TS) }, start);
  });

  test("a gap is filled with silence of its length", () => {
    const next = remux({ audio: sounds(10, TS + 16 * SOUND) }).audio;
    expect(next).toMatchObject({
      sampleCount: 16,
      startPTS: expect.closeTo((10 * SOUND) / TS),
      endPTS: expect.closeTo((26 * SOUND) / TS),
      fillDuration: expect.closeTo((6 * SOUND) / TS),
    });
    expect(audio.fillDuration).toBe(0);
  });

  test("frames that come too early are dropped, even all of them", () => {
    const next = remux({ audio: sounds(10, TS + 3 * SOUND) }).audio;
    expect(next).toMatchObject({
      sampleCount: 7,
      droppedDuration: expect.closeTo((3 * SOUND) / TS),
    });
    expect(remux({ audio: sounds(2, TS + 5 * SOUND) }).audio).toBeUndefined();
    expect(audio.samples).toEqual([]);
  });

  test("a jump of the clock gives no silence", () => {
    const next = remux({ audio: sounds(10, 120 * TS) }).audio;
    expect(next).toMatchObject({ sampleCount: 10, startPTS: expect.closeTo((10 * SOUND) / TS) });
  });

  // Two sources whose frames do not last a whole number of units, as MPEG-TS and FLV give them.
  test.each([
    { timescale: TS, rate: 44100, index: 4, batch: 500, round: (time: number) => time },
    { timescale: 1000, rate: 48000, index: 3, batch: 45, round: Math.round },
  ])("minutes of frames at $rate Hz stay with their time stamps", (source) => {
    const { timescale, rate, index, batch, round } = source;
    audio = aacTrack(timescale, index);
    out = createCollector({ maxAudioFramesDrift: 1 });
    const count = 30 * 500;
    let last: AudioSegment | undefined;
    for (let at = 0; at < count; at += batch) {
      const frames = sounds(Math.min(batch, count - at), 0).map((sample, i) => {
        const pts = round(((at + i) * 1024 * timescale) / rate);
        return { ...sample, pts, dts: pts };
      });
      last = remux({ audio: frames }, { contiguous: at > 0 }).audio;
      expect(last?.sampleCount).toBe(frames.length);
    }
    expect(last?.endPTS).toBeCloseTo((count * 1024) / rate, 2);
  });
});

test("sound that begins minutes after the first picture keeps its distance", () => {
  const next = remux({ audio: sounds(48, 120 * TS), video: pictures(3000, 0) }, start).audio;
  expect(next).toMatchObject({ startPTS: 0, endPTS: expect.closeTo(120 + (48 * SOUND) / TS, 1) });
});

describe("on Safari", () => {
  beforeEach(() => {
    vi.stubGlobal("navigator", { userAgent: "Version/17.0 Safari/605.1.15" });
    out = createCollector({}, {}, "Apple Computer, Inc.");
  });
  afterEach(() => vi.unstubAllGlobals());

  test("decode times have one distance", () => {
    const uneven = pictures(5, 0);
    uneven[2].dts += 1000;
    remux({ video: uneven }, { ...start, flush: true });
    const [segment] = videoOf(out.segments);
    const trun = find(boxes(segment.payload, "moof")[0], "traf", "trun");
    const durations = [0, 1, 2, 3, 4].map((i) => readUint32(trun, 12 + 16 * i));
    expect(durations).toEqual(new Array(5).fill(PICTURE));
  });

  test("a single picture keeps its time", () => {
    video.sampleDuration = PICTURE;
    remux({ video: pictures(2, 0) }, start);
    expect(out.remuxer.flush()).toMatchObject({ startDTS: expect.closeTo(0.04), sampleCount: 1 });
  });
});

test("an HEVC picture with followers that refer behind it is no place to start", () => {
  Object.assign(video, { codecType: CodecType.hevc, codec: "hev1.1.6.L93.90" });
  const samples = pictures(3, 0);
  samples[0].units[0].type = HevcNalType.HEVC_NAL_CRA_NUT;
  const segment = remux({ video: samples }, start).video;
  expect(segment?.keyTime).toEqual([{ key: true, cra: true, pts: 0, cts: 0, originPTS: 0 }]);
});

describe("software-decoded video", () => {
  beforeEach(() => {
    Object.assign(video, { outputRaw: true, codecType: CodecType.hevc, codec: "hev1.1.6.L93.90" });
  });

  test("leaves as access units, its sound as segments", () => {
    const segments = remux({ audio: sounds(20, TS), video: pictures(10, TS) }, start);
    expect(segments.video).toBeUndefined();
    expect(segments.audio?.startPTS).toBe(0);
    expect(Object.keys(out.inits[0])).toEqual(["audio", "rawVideo"]);
    const [{ samples, keyTime, mediaInfo }] = out.raw;
    expect(samples[9]).toMatchObject({
      dts: expect.closeTo(0.36),
      originDTS: expect.closeTo(1.36),
    });
    expect(keyTime).toHaveLength(1);
    expect(mediaInfo).toMatchObject({ rotation: 0, sar: { width: 1, height: 1 } });
    expect(out.remuxer.getLastPTS().video).toBeCloseTo(0.36);
  });

  test("has silence up to its last picture where no sound has come", () => {
    const segments = remux({ video: pictures(50, TS) }, start);
    expect(segments.audio).toMatchObject({ startPTS: 0, endPTS: expect.closeTo(1.98, 1) });
  });

  test("has black video beside it where the buffers need some", () => {
    out = createCollector({ ensureVideo: true });
    const first = remux({ audio: sounds(48, TS), video: pictures(25, TS) }, start);
    const second = remux({ audio: sounds(48, TS + 48 * SOUND), video: pictures(25, 2 * TS) });
    expect(out.inits).toHaveLength(1);
    expect(out.inits[0]).toMatchObject({
      video: { codec: "avc1.4d4015", metadata: { isFillVideo: true, width: 480 } },
      rawVideo: { codec: "hev1.1.6.L93.90" },
    });
    expect(first.video).toMatchObject({ startDTS: 0, keyTime: [] });
    expect(second.video?.startDTS).toBe(first.video?.endDTS);
    expect(out.raw).toHaveLength(2);
  });

  test.each([
    ["with its sound", false],
    ["that has its sound beside it", true],
  ])("follows H.264 %s: the buffer for pictures never runs dry", (_, disableFillSlientForRaw) => {
    const sound = (start: number) => (disableFillSlientForRaw ? [] : sounds(48, start));
    const raw = video;
    video = h264Track(TS, Uint8Array.of(1));
    remux({ audio: sound(0), video: pictures(25, 0) }, { ...start, flush: true });
    out.remuxer.resetInitSegment({ remuxId: 2, disableFillSlientForRaw });
    video = raw;
    const second = remux({ audio: sound(TS), video: pictures(25, TS) }, { contiguous: true });
    expect(second.video).toMatchObject({ startDTS: 1, endDTS: expect.closeTo(2, 0) });
    expect(out.raw).toHaveLength(1);
  });
});

test("live sound without pictures gets black video until real ones come", () => {
  out = createCollector({ isLive: true });
  video.fps = 25;
  remux({ audio: sounds(48, 0) }, { ...start, flush: true });
  remux({ audio: sounds(48, 48 * SOUND) }, { flush: true });
  remux({ audio: sounds(48, 96 * SOUND), video: pictures(25, 96 * SOUND) }, { flush: true });
  const described = out.inits.map((tracks) => [
    tracks.video?.codec,
    tracks.video?.metadata.isFillVideo,
  ]);
  expect(described).toEqual([
    ["avc1.4d4015", true],
    ["avc1.64001e", false],
  ]);
  const blacks = videoOf(out.segments);
  expect(blacks.map(({ startDTS }) => startDTS)).toEqual([0, blacks[0].endDTS, blacks[1].endDTS]);
});

test("the sound's length is told in its own timescale", () => {
  audio.duration = 3 * TS;
  audio.timescale = 1000;
  const segment = remux({ audio: sounds(5, 0) }, start).audio;
  const header = find(boxes(segment?.payload ?? new Uint8Array(), "moov")[0], "mvhd");
  expect([readUint32(header, 20), readUint64(header, 24)]).toEqual([48000, 3 * 48000]);
});

test("nothing to describe is no reason to stop", () => {
  remux({}, start);
  expect(out.errors).toMatchObject([{ reason: "no audio/video samples found", fatal: false }]);
  expect(remux({ audio: sounds(5, 0) }, start).audio?.sampleCount).toBe(5);
});
