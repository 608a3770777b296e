import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { Logger } from "#logging";
import { CodecType } from "#player/base";
import { aacTrack } from "#player/testing/collect";
import type { AudioSample, VideoSample } from "../../records/samples.ts";
import {
  type AudioTrack,
  createAudioTrack,
  createVideoTrack,
  type VideoTrack,
} from "../../records/tracks.ts";
import { AudioHelper } from "./audio-helper.ts";
import { FillVideo } from "./fill-video.ts";
import { SilentAudioFiller } from "./silent-audio-filler.ts";

const logger = new Logger();
/** Of the video track; the audio track counts in samples. */
const TS = 90000;
const RATE = 48000;
let audio: AudioTrack;
let video: VideoTrack;

beforeEach(() => {
  audio = aacTrack(RATE);
  video = Object.assign(createVideoTrack(0, TS), { active: true });
});
afterEach(() => vi.unstubAllGlobals());

const sound = (seconds: number): AudioSample => {
  const pts = seconds * RATE;
  return { pts, dts: pts, originDTS: pts, originPTS: pts, unit: Uint8Array.of(1) };
};
const picture = (seconds: number, duration = 0): VideoSample => {
  const dts = seconds * TS;
  const times = { dts, pts: dts, cts: 0, originDTS: dts + TS, originPTS: dts + TS };
  return { ...times, duration: duration * TS, units: [], key: true, size: 0 };
};
const times = () => audio.samples.map(({ pts, isFill }) => [pts / audio.inputTimescale, isFill]);

test("a track without a codec becomes one of silent AAC", () => {
  const silent = createAudioTrack(0);
  expect(AudioHelper.fillAACFrameByCount(logger, silent, 2, 3)).toBeCloseTo(2 + (3 * 1024) / 22050);
  expect(silent).toMatchObject({ codec: "mp4a.40.5", samplerate: 22050, channelCount: 2 });
  expect(AudioHelper.fillAACFrameByCount(logger, silent, 5, 0)).toBe(5);
  expect(silent.samples).toHaveLength(3);

  vi.stubGlobal("navigator", { userAgent: "Firefox/121.0" });
  const other = createAudioTrack(0);
  AudioHelper.initAudioForFillSilent(logger, other);
  expect(other.manifestCodec).toBe("mp4a.40.2");
});

test("an MP3 track stays one, also before its codec text is known", () => {
  const mp3 = Object.assign(createAudioTrack(0), { codecType: CodecType.mp3 });
  expect(AudioHelper.fillAACFrameByCount(logger, mp3, 2, 3)).toBe(2);
  expect(mp3).toMatchObject({ codec: "", codecType: CodecType.mp3, samples: [] });
});

describe("single silent frames", () => {
  test("stand where video begins and ends without sound", () => {
    video.samples.push(picture(4), picture(5.5));
    AudioHelper.ensureAudioFrame(logger, audio, video, "", false);
    expect(times()).toEqual([[4, true]]);
    expect(audio.samples[0].originDTS).toBe(5 * RATE);
    AudioHelper.ensureAudioFrame(logger, audio, video, "", true);
    expect(times()).toEqual([
      [4, true],
      [5.5, true],
    ]);
    AudioHelper.ensureAudioFrame(logger, audio, video, "", true);
    expect(audio.samples).toHaveLength(2);
  });

  test.each([
    [0.01, 1],
    [1024 / RATE, 2],
    [3, 2],
  ])("sound %f s behind the video's start gives %i frames", (gap, count) => {
    video.samples.push(picture(4));
    audio.samples.push(sound(4 + gap));
    AudioHelper.alignStartByVideo(logger, audio, video);
    expect(audio.samples).toHaveLength(count);
    expect(times()[0][0]).toBeCloseTo(count === 2 ? 4 : 4 + gap);
  });
});

test.each([
  [{ audio: 3, video: 4 }, true, [5 + 1024 / RATE, 6]],
  [{ audio: 4, video: 4 }, true, []],
  [{ video: 4 }, true, []],
  [{ audio: 3, video: 4 }, false, []],
])("behind last times %j, raw video %s, silence lies at %j", (last, outputRaw, ends) => {
  video.outputRaw = outputRaw;
  AudioHelper.alignEndByRemuxer(logger, audio, video, { getLastPTS: () => last }, 2);
  const silent = times().map(([time]) => time);
  expect(silent.filter((_, i) => i === 0 || i === silent.length - 1)).toEqual(
    ends.map((time) => expect.closeTo(time, 1)),
  );
});

test("silence runs on under the video, up to the first sound", () => {
  const filler = new SilentAudioFiller(logger);
  const frame = 1024 / RATE;
  video.samples = [picture(1), picture(1.5, 0.5)];
  filler.update(audio, video);
  expect(audio.samples).toHaveLength(Math.ceil(1 / frame));
  const end = 1 + audio.samples.length * frame;

  audio.samples = [];
  video.samples = [picture(2), picture(2.5, 0.5)];
  filler.update(audio, video);
  expect(times()[0][0]).toBeCloseTo(end);
  expect(audio.samples[0].originDTS / RATE).toBeCloseTo(end + 1);

  filler.reset();
  audio.samples = [sound(4 + 2 * frame)];
  video.samples = [picture(4, 1)];
  filler.update(audio, video);
  expect(audio.samples).toHaveLength(3);
});

test("black pictures cover the sound", () => {
  expect(FillVideo.getFillTrackBySamples(video, audio)).toBeUndefined();
  audio.samples = [sound(10), sound(11), sound(12)];
  const filled = FillVideo.getFillTrackBySamples(video, audio);
  expect(filled).toMatchObject({ codec: "avc1.4d4015", fps: 15, sampleDuration: 6000 });
  expect(filled?.samples.map(({ dts }) => dts)).toEqual(
    Array.from({ length: 31 }, (_, i) => 10 * TS + i * 6000),
  );
});
