import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Logger } from "#logging";
import { AudioConfigSource, EngineEmitter, KEvents } from "#player/base";
import type { PipelineEvents } from "../../records/payloads.ts";
import type { AudioTrack } from "../../records/tracks.ts";
import { createAudioTrack } from "../../records/tracks.ts";
import { AacParser } from "./aac-parser.ts";

const logger = new Logger();
let errors: string[];
let emitter: EngineEmitter<PipelineEvents>;
let track: AudioTrack;

beforeEach(() => {
  errors = [];
  emitter = new EngineEmitter<PipelineEvents>();
  emitter.on(KEvents.ERROR, ({ reason }) => errors.push(reason));
  track = createAudioTrack(0, 90000);
});
afterEach(() => vi.unstubAllGlobals());

function parse(configuration: number[] = [], codec = "", source = AudioConfigSource.ASC) {
  AacParser.parseAudioConfig(logger, track, emitter, Uint8Array.from(configuration), source, codec);
}

const chrome = "Mozilla/5.0 Chrome/120.0 Safari/537.36";
const firefox = "Mozilla/5.0 (Android 13) Firefox/121.0";
const android = "Mozilla/5.0 (Linux; Android 13) Chrome/120.0 Mobile";

test.each([
  [chrome, "", 44100, 2, "2a120800", "mp4a.40.5", 44100],
  [chrome, "", 22050, 2, "2b920800", "mp4a.40.5", 44100],
  [chrome, "", 44100, 1, "1208", "mp4a.40.2", 44100],
  [chrome, "mp4a.40.2", 48000, 2, "29918800", "mp4a.40.5", 48000],
  [chrome, "mp4a.40.2", 22050, 1, "1388", "mp4a.40.2", 22050],
  [chrome, "mp4a.40.5", 96000, 2, "28100800", "mp4a.40.5", 96000],
  [`${chrome} Vivaldi/6.0`, "mp4a.40.2", 48000, 2, "1190", "mp4a.40.2", 48000],
  [firefox, "", 44100, 2, "1210", "mp4a.40.2", 44100],
  [firefox, "", 22050, 2, "2b920800", "mp4a.40.5", 44100],
  [android, "", 22050, 2, "1390", "mp4a.40.2", 22050],
])("%s, %s, %i Hz, %i channels", (userAgent, codec, rate, channels, config, declared, output) => {
  vi.stubGlobal("navigator", { userAgent });
  parse(AacParser.generateASC(rate, channels), codec);
  expect(Buffer.from(track.config).toString("hex")).toBe(config);
  expect(track).toMatchObject({
    codec: declared,
    samplerate: rate,
    extensionSamplerate: output,
    channelCount: channels,
    manifestCodec: codec || "mp4a.40.2",
    aot: 2,
    configParsed: true,
  });
});

test("refuses what no table knows, and keeps what was there", () => {
  parse([0x12, 0x10]);
  const before = { ...track };
  parse(AacParser.generateASC(11025, 2, "mp4a.40.5"));
  parse([0x12, 0x48]);
  expect(errors).toEqual(["invalid sampling index:13", "invalid chanelConfig:9"]);
  expect(track).toEqual(before);
  expect(AacParser.generateASC(44000, 2)).toBeUndefined();
  expect(AacParser.generateASC(44100, 2, "mp4a.40.29")).toBeUndefined();
});

test("cuts whole ADTS frames and takes their configuration", () => {
  // AAC-LC, 44100 Hz, channels in the stream, 4 bytes of payload behind a checksum.
  const frame = [0xff, 0xf0, 0x50, 0x00, 0x01, 0xa0, 0x00, 0xaa, 0xaa, 1, 2, 3, 4];
  parse(frame.slice(2, 4), "", AudioConfigSource.ADTS);
  expect(track).toMatchObject({ samplerate: 44100, channelCount: 2 });

  const bytes = Uint8Array.from([...frame, ...frame]);
  expect(AacParser.isADTSHeader(bytes, 13)).toBe(true);
  const cut = AacParser.appendADTSFrame(logger, track, bytes, 13, 1000, 2, 500);
  expect(cut?.length).toBe(13);
  expect(cut?.sample.unit).toEqual(Uint8Array.of(1, 2, 3, 4));
  expect(cut?.sample.pts).toBeCloseTo(1000 + (2 * 1024 * 90000) / 44100);
  expect(cut?.sample.originPTS).toBeCloseTo(500 + (2 * 1024 * 90000) / 44100);

  const short = bytes.subarray(0, 25);
  expect(AacParser.appendADTSFrame(logger, track, short, 13, 0, 0, 0)).toBeUndefined();
  expect(track.samples).toEqual([cut?.sample]);
});
