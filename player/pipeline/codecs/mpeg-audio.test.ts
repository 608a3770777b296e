import { readFile } from "node:fs/promises";
import { expect, test } from "vitest";
import { makeClip } from "#testing";
import { createAudioTrack } from "../records/tracks.ts";
import { MpegAudioParser } from "./mpeg-audio.ts";

test.each([
  ["MPEG-1 Layer III", [0xff, 0xfb, 0x90, 0x00], [44100, 2, 417, 1152]],
  ["with padding, one channel", [0xff, 0xfb, 0x92, 0xc0], [44100, 1, 418, 1152]],
  ["MPEG-1 Layer II", [0xff, 0xfd, 0xc4, 0x00], [48000, 2, 768, 1152]],
  ["MPEG-1 Layer I", [0xff, 0xff, 0xc4, 0x00], [48000, 2, 384, 384]],
  ["MPEG-2 Layer II", [0xff, 0xf5, 0x84, 0x00], [24000, 2, 384, 1152]],
  ["MPEG-2.5 Layer III", [0xff, 0xe3, 0x18, 0x00], [8000, 2, 72, 576]],
])("%s", (_, header, [sampleRate, channelCount, frameLength, samplesPerFrame]) => {
  expect(MpegAudioParser.parseMpegAudioHeader(Uint8Array.from(header), 0)).toEqual({
    sampleRate,
    channelCount,
    frameLength,
    samplesPerFrame,
  });
});

test.each([
  ["free format", [0xff, 0xfb, 0x00, 0x00]],
  ["bitrate index 15", [0xff, 0xfb, 0xf0, 0x00]],
  ["sampling index 3", [0xff, 0xfb, 0x9c, 0x00]],
  ["reserved version", [0xff, 0xeb, 0x90, 0x00]],
  ["reserved layer", [0xff, 0xf9, 0x90, 0x00]],
])("refuses %s", (_, header) => {
  expect(MpegAudioParser.parseMpegAudioHeader(Uint8Array.from(header), 0)).toBeUndefined();
});

test("cuts a file into frames up to the one that is not whole", async () => {
  const file = new Uint8Array(await readFile(await makeClip("tone.mp3")));
  const start = file.findIndex((_, at) => MpegAudioParser.isMpegAudioHeader(file, at));
  const bytes = file.subarray(start, file.length - 1);
  const track = createAudioTrack(0, 90000);
  let at = 0;
  for (let i = 0; at < bytes.length; i++) {
    const cut = MpegAudioParser.appendMpegAudioFrame(track, bytes, at, 500, i);
    if (!cut) break;
    at += cut.length;
  }
  expect(bytes.length - at).toBe(track.samples[track.samples.length - 1].unit.length - 1);
  expect(track).toMatchObject({ samplerate: 44100, channelCount: 1, config: [] });
  expect(track.samples[2].pts).toBeCloseTo(500 + 4702.04, 2);
  expect(track.samples[2].originPTS).toBe(500);
});
