import { expect, test } from "vitest";
import { Logger } from "#logging";
import { CodecType } from "#player/base";
import { appendSegments, once } from "#player/testing/append-segments";
import { type Collector, createCollector, h264Track, remuxAll } from "#player/testing/collect";
import { cutSamples } from "#player/testing/cut-samples";
import { mediaAddress } from "#testing/browser";
import { MpegAudioParser } from "../codecs/mpeg-audio.ts";
import { createAudioTrack, createVideoTrack } from "../records/tracks.ts";
import { AudioHelper } from "./fill/audio-helper.ts";
import { SilentAudioFiller } from "./fill/silent-audio-filler.ts";

const logger = new Logger();

async function fetchClip(name: string) {
  const clip = await fetch(mediaAddress(name));
  return new Uint8Array(await clip.arrayBuffer());
}

/** What the media-source buffers hold when everything was given to them. */
async function append({ inits, segments }: Collector) {
  const { video, buffers } = await appendSegments(inits[0], segments);
  const ranges: Record<string, [start: number, end: number][]> = {};
  for (const { kind, buffer } of buffers) {
    const { buffered } = buffer;
    ranges[kind] = Array.from({ length: buffered.length }, (_, i) => [
      buffered.start(i),
      buffered.end(i),
    ]);
  }
  return { video, ranges };
}

async function playEnd(video: HTMLVideoElement) {
  video.currentTime = video.duration - 0.5;
  await video.play();
  await once(video, "ended");
}

/** One range, up to a tenth of a second. */
const range = (start: number, end: number) => [[expect.closeTo(start, 1), expect.closeTo(end, 1)]];

test("plays a film", async () => {
  const collector = createCollector({}, {}, navigator.vendor);
  remuxAll(collector, cutSamples(await fetchClip("film.mp4")), 1);
  const { video, ranges } = await append(collector);
  expect(ranges).toEqual({ audio: range(0, 10), video: range(0, 10) });
  await playEnd(video);
  expect(video.videoWidth).toBe(640);
});

test("plays sound under black video", async () => {
  const collector = createCollector({ ensureVideo: true }, {}, navigator.vendor);
  const source = cutSamples(await fetchClip("film.mp4"));
  const raw = Object.assign(h264Track(source.videoTimescale, source.decConf), { outputRaw: true });
  remuxAll(collector, source, 1, undefined, raw);
  const { video, ranges } = await append(collector);
  expect(ranges).toEqual({ audio: range(0, 10), video: range(0, 10) });
  await playEnd(video);
  expect([video.videoWidth, video.videoHeight]).toEqual([480, 270]);
});

test("plays silence under software-decoded video", async () => {
  const collector = createCollector({}, {}, navigator.vendor);
  const source = cutSamples(await fetchClip("film.mp4"));
  const video = Object.assign(h264Track(source.videoTimescale, source.decConf), {
    outputRaw: true,
  });
  const audio = createAudioTrack(0);
  AudioHelper.initAudioForFillSilent(logger, audio);
  const filler = new SilentAudioFiller(logger);
  for (let i = 0; i < source.video.length; i += 50) {
    video.samples.push(...source.video.slice(i, i + 50));
    filler.update(audio, video);
    collector.remuxer.remux(audio, video, 0, i > 0, false);
  }
  expect(collector.inits[0].audio).toMatchObject({ codec: "mp4a.40.5", metadata: { channel: 2 } });
  expect(collector.raw).toHaveLength(5);
  const appended = await append(collector);
  expect(appended.ranges).toEqual({ audio: range(0, 10) });
  await playEnd(appended.video);
});

test("plays bare MPEG audio", async () => {
  const collector = createCollector({}, { mpeg: true }, navigator.vendor);
  const bytes = await fetchClip("tone.mp3");
  const audio = Object.assign(createAudioTrack(0), { codecType: CodecType.mp3, active: true });
  let at = bytes.findIndex((_, i) => MpegAudioParser.isMpegAudioHeader(bytes, i));
  for (let i = 0; ; i++) {
    const cut = MpegAudioParser.appendMpegAudioFrame(audio, bytes, at, 0, i);
    if (!cut) break;
    at += cut.length;
  }
  collector.remuxer.remux(audio, createVideoTrack(0), 0, false, false);
  expect(collector.inits[0].audio).toMatchObject({ container: "audio/mpeg", codec: "" });
  expect(collector.segments).toMatchObject([{ updateTimestampOffset: true }]);
  const { video, ranges } = await append(collector);
  expect(ranges).toEqual({ audio: range(0, 10) });
  await playEnd(video);
});
