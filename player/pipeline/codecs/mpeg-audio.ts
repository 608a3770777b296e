import { readUserAgent } from "#player/base";
import type { AudioSample } from "../records/samples.ts";
import type { AudioTrack } from "../records/tracks.ts";

/** Frame header of ISO/IEC 11172-3 and 13818-3, as far as it matters here. */
interface MpegAudioHeader {
  /** Hz. */
  sampleRate: number;
  channelCount: number;
  /** Bytes, header included. */
  frameLength: number;
  samplesPerFrame: number;
}

/** A frame that ends within fewer bytes is not looked at. */
const MIN_FRAME_BYTES = 24;
const SINGLE_CHANNEL = 3;
const STEREO = 0;

/** Values of the version and layer fields. */
const VERSION_RESERVED = 1;
const VERSION_1 = 3;
const LAYER_RESERVED = 0;
const LAYER_3 = 1;
const LAYER_2 = 2;
const LAYER_1 = 3;

type RatesOfLayers = Readonly<Record<number, readonly number[]>>;

/** kbit/s by bitrate index, from 1 to 14. */
const bitrates: Record<"version1" | "version2", RatesOfLayers> = {
  version1: {
    [LAYER_1]: [32, 64, 96, 128, 160, 192, 224, 256, 288, 320, 352, 384, 416, 448],
    [LAYER_2]: [32, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320, 384],
    [LAYER_3]: [32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320],
  },
  version2: {
    [LAYER_1]: [32, 48, 56, 64, 80, 96, 112, 128, 144, 160, 176, 192, 224, 256],
    [LAYER_2]: [8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160],
    [LAYER_3]: [8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160],
  },
};

/** kbit/s that Layer II has for one channel alone, or for two: ISO/IEC 11172-3, 2.4.2.3. */
const monoRates: readonly (number | undefined)[] = [32, 48, 56, 80];
const stereoRates: readonly (number | undefined)[] = [224, 256, 320, 384];

/** Hz by version field and sampling index. */
const sampleRates: readonly (readonly number[])[] = [
  [11025, 12000, 8000],
  [],
  [22050, 24000, 16000],
  [44100, 48000, 32000],
];

const chromeVersion = Number(/Chrome\/(\d+)/i.exec(readUserAgent())?.[1] ?? 0);
/** Chrome up to 87 refuses loud Layer II stereo, but plays it when it is called dual channel. */
const isOldChrome = chromeVersion >= 1 && chromeVersion <= 87;

function isMpegAudioHeader(bytes: Uint8Array, offset: number): boolean {
  return (
    offset + 1 < bytes.length &&
    bytes[offset] === 0xff &&
    (bytes[offset + 1] & 0xe0) === 0xe0 &&
    (bytes[offset + 1] & 0x06) !== 0
  );
}

function parseMpegAudioHeader(bytes: Uint8Array, offset: number): MpegAudioHeader | undefined {
  if (offset + 4 > bytes.length) return undefined;
  const version = (bytes[offset + 1] >> 3) & 3;
  const layer = (bytes[offset + 1] >> 1) & 3;
  const sampleRate = sampleRates[version][(bytes[offset + 2] >> 2) & 3];
  const padding = (bytes[offset + 2] >> 1) & 1;
  const channelMode = bytes[offset + 3] >> 6;
  if (version === VERSION_RESERVED || layer === LAYER_RESERVED || sampleRate === undefined) {
    return undefined;
  }
  const kilobits = readBitrate(bytes, offset);
  if (kilobits === undefined) return undefined;

  if (layer === LAYER_2 && kilobits >= 224 && channelMode === STEREO && isOldChrome) {
    bytes[offset + 3] |= 0x80;
  }
  const slotSize = layer === LAYER_1 ? 4 : 1;
  const coefficient = coefficientOf(layer, version);
  return {
    sampleRate,
    channelCount: channelMode === SINGLE_CHANNEL ? 1 : 2,
    frameLength: Math.floor((coefficient * kilobits * 1000) / sampleRate + padding) * slotSize,
    samplesPerFrame: 8 * coefficient * slotSize,
  };
}

/** An eighth of the samples that a slot of each frame stands for. */
function coefficientOf(layer: number, version: number): number {
  if (layer === LAYER_1) return 12;
  return layer === LAYER_3 && version !== VERSION_1 ? 72 : 144;
}

/** In kbit/s. */
function readBitrate(bytes: Uint8Array, offset: number): number | undefined {
  const isVersion1 = ((bytes[offset + 1] >> 3) & 3) === VERSION_1;
  const rates = isVersion1 ? bitrates.version1 : bitrates.version2;
  const layer = (bytes[offset + 1] >> 1) & 3;
  return rates[layer][(bytes[offset + 2] >> 4) - 1];
}

/**
 * Whether browsers take a frame with such a header. Encoders also write Layer II at rates that it
 * doesn't allow, and Chromium then stops the pictures too.
 */
function isPlayable(bytes: Uint8Array, offset: number): boolean {
  if (((bytes[offset + 1] >> 1) & 3) !== LAYER_2) return true;
  const isMono = bytes[offset + 3] >> 6 === SINGLE_CHANNEL;
  return !(isMono ? stereoRates : monoRates).includes(readBitrate(bytes, offset));
}

/** `time` is that of the frame with index 0. */
function appendMpegAudioFrame(
  track: AudioTrack,
  bytes: Uint8Array,
  offset: number,
  time: number,
  frameIndex: number,
): { sample: AudioSample; duration: number; length: number; missing: number } | undefined {
  if (offset + MIN_FRAME_BYTES > bytes.length) return undefined;
  const header = parseMpegAudioHeader(bytes, offset);
  if (!header || offset + header.frameLength > bytes.length) return undefined;
  const { sampleRate, samplesPerFrame, frameLength, channelCount } = header;
  const duration = (samplesPerFrame * track.inputTimescale) / sampleRate;
  const pts = time + frameIndex * duration;
  const unit = bytes.subarray(offset, offset + frameLength);
  const sample = { unit, pts, dts: pts, originDTS: time, originPTS: time };
  track.config = [];
  track.asc = undefined; // AAC that comes later is configured anew.
  track.channelCount = channelCount;
  track.samplerate = sampleRate;
  track.samples.push(sample);
  return { sample, duration, length: frameLength, missing: 0 };
}

/** A frame of Layer III at its lowest bitrate whose channels hold nothing; none for unknown rates. */
function makeSilence(sampleRate: number, channelCount: number): Uint8Array | undefined {
  const version = sampleRates.findIndex((rates) => rates.includes(sampleRate));
  if (version < 0) return undefined;
  const mode = channelCount === 1 ? SINGLE_CHANNEL : STEREO;
  const head = [
    0xff,
    0xe0 | (version << 3) | (LAYER_3 << 1) | 1,
    0x10 | (sampleRates[version].indexOf(sampleRate) << 2),
    mode << 6,
  ];
  const header = parseMpegAudioHeader(Uint8Array.from(head), 0);
  const frame = new Uint8Array(header?.frameLength ?? 0);
  frame.set(head);
  return frame;
}

/** MPEG-1, 2 and 2.5 audio frames of all three layers. */
export const MpegAudioParser = {
  makeSilence,
  isMpegAudioHeader,
  parseMpegAudioHeader,
  isPlayable,
  appendMpegAudioFrame,
};
