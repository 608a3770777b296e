import type { Logger } from "#logging";
import {
  AudioConfigSource,
  type EngineEmitter,
  ErrorDetails,
  ErrorTypes,
  failureMessage,
  raiseError,
  readUint16,
} from "#player/base";
import type { PipelineEvents } from "../../records/payloads.ts";
import type { AacPrivData, AudioSample } from "../../records/samples.ts";
import type { AudioTrack } from "../../records/tracks.ts";
import { chooseDeclaration } from "./declared-config.ts";
import {
  AacObjectType,
  type AudioConfig,
  SAMPLES_PER_FRAME,
  samplingRates,
} from "./object-types.ts";
import { AacRawBlockParser } from "./raw-block.ts";

const TAG = "adts";

function generateASC(
  sampleRate: number,
  channelCount: number,
  codec?: string,
): [number, number] | undefined {
  let index = samplingRates.indexOf(sampleRate);
  if (index < 0) return undefined;
  let objectType = AacObjectType.AOT_AAC_LC;
  if (codec === "mp4a.40.5") {
    objectType = AacObjectType.AOT_SBR;
    index += 3; // the core runs at half the rate
  } else if (codec && codec !== "mp4a.40.2") {
    return undefined;
  }
  return [(objectType << 3) + ((index >> 1) & 7), ((index & 1) << 7) + ((channelCount & 15) << 3)];
}

function isADTSHeader(bytes: Uint8Array, offset: number): boolean {
  return offset + 1 < bytes.length && bytes[offset] === 0xff && (bytes[offset + 1] & 0xf6) === 0xf0;
}

/** Bytes of the frame whose ADTS header lies at `offset`, header included. */
function readADTSFrameLength(bytes: Uint8Array, offset: number): number {
  return ((bytes[offset + 3] & 3) << 11) | (bytes[offset + 4] << 3) | (bytes[offset + 5] >> 5);
}

function isAudioConfigChanged(track: AudioTrack, configuration: Uint8Array): boolean {
  return readUint16(configuration) !== track.asc;
}

/** Bytes 2 and 3 of an ADTS header, or the first two of an AudioSpecificConfig. */
function readAudioConfig([first, second]: Uint8Array, source: AudioConfigSource): AudioConfig {
  return source === AudioConfigSource.ADTS
    ? {
        objectType: (first >> 6) + 1,
        sampleingIndex: (first >> 2) & 15,
        chanelConfig: ((first & 1) << 2) | (second >> 6),
      }
    : {
        objectType: first >> 3,
        sampleingIndex: ((first & 7) << 1) | (second >> 7),
        chanelConfig: (second >> 3) & 15,
      };
}

function parseAudioConfig(
  logger: Logger,
  track: AudioTrack,
  emitter: EngineEmitter<PipelineEvents>,
  configuration: Uint8Array,
  source: AudioConfigSource,
  manifestCodec?: string,
): void {
  const changed = isAudioConfigChanged(track, configuration);
  if (!changed && track.samplerate !== 0 && track.configParsed) return;

  const config = readAudioConfig(configuration, source);
  const refuse = (reason: string) =>
    raiseError(emitter, ErrorTypes.MUX_ERROR, ErrorDetails.PARSING_ERROR, reason);
  if (config.sampleingIndex >= samplingRates.length) {
    refuse(`invalid sampling index:${config.sampleingIndex}`);
    return;
  }
  if (config.chanelConfig > 7) {
    refuse(`invalid chanelConfig:${config.chanelConfig}`);
    return;
  }
  if (config.chanelConfig === 0) {
    logger.i(TAG, "init track channelConfig:", 0);
    config.chanelConfig = 2;
  }
  updateAACTrack(logger, track, config, manifestCodec);
  track.asc = readUint16(configuration);
  track.configParsed = true;
}

/** Fills the track, and chooses what is declared to the browser. */
function updateAACTrack(
  logger: Logger,
  track: AudioTrack,
  config: AudioConfig,
  manifestCodec?: string,
): void {
  const { objectType, sampleingIndex, chanelConfig } = config;
  const rate = samplingRates[sampleingIndex];
  logger.v(
    TAG,
    `manifest codec:${manifestCodec},data:type:${objectType},` +
      `sampleingIndex:${sampleingIndex}[${rate}Hz],channelConfig:${chanelConfig}`,
  );
  const declared = chooseDeclaration(config, manifestCodec);
  track.config = declared.config;
  track.codec = `mp4a.40.${declared.objectType}`;
  track.samplerate = rate;
  track.extensionSamplerate = samplingRates[declared.extensionIndex];
  track.channelCount = chanelConfig;
  track.manifestCodec = manifestCodec || `mp4a.40.${objectType}`;
  track.sampleDuration = getFrameDuration(rate, track.inputTimescale);
  track.aacSampleingIndex = sampleingIndex;
  track.aot = objectType;
  logger.v(TAG, `parsed codec:${track.codec},rate:${rate},nb channel:${chanelConfig}`);
}

function getFrameDuration(sampleRate: number, timescale: number): number {
  return (SAMPLES_PER_FRAME * timescale) / sampleRate;
}

/**
 * Cuts out the frame whose ADTS header lies at `offset`. Times are those of the first frame of the
 * packet. Answers nothing for a frame that the bytes do not hold whole.
 */
function appendADTSFrame(
  _logger: Logger,
  track: AudioTrack,
  bytes: Uint8Array,
  offset: number,
  pts: number,
  frameIndex: number,
  originPTS: number,
): { sample: AudioSample; length: number } | undefined {
  const isProtectionAbsent = (bytes[offset + 1] & 1) === 1;
  const headerLength = isProtectionAbsent ? 7 : 9;
  const length = readADTSFrameLength(bytes, offset);
  if (length <= headerLength || offset + length > bytes.length) return undefined;

  const sinceFirst = frameIndex * getFrameDuration(track.samplerate, track.inputTimescale);
  const time = pts + sinceFirst;
  const originTime = originPTS + sinceFirst;
  const sample = {
    unit: bytes.subarray(offset + headerLength, offset + length),
    pts: time,
    dts: time,
    originPTS: originTime,
    originDTS: originTime,
  };
  track.samples.push(sample);
  return { sample, length };
}

/** The private records in the fill elements of a frame. `mode` is the setting `enableAacPriv`. */
function parseAacPriv(
  logger: Logger,
  frame: Uint8Array,
  samplingIndex: number,
  objectType: number,
  mode: boolean | "all",
): { priv: AacPrivData[] } | undefined {
  if (objectType > AacObjectType.AOT_SBR) return undefined;
  try {
    const priv = AacRawBlockParser.decode(logger, frame, samplingIndex, objectType, mode);
    return priv.length > 0 ? { priv } : undefined;
  } catch (failure) {
    logger.v(TAG, "aac raw error", failureMessage(failure));
    return undefined;
  }
}

/** AAC configurations and ADTS frames (ISO/IEC 14496-3). What it keeps lies in the track. */
export const AacParser = {
  generateASC,
  isADTSHeader,
  readADTSFrameLength,
  isAudioConfigChanged,
  parseAudioConfig,
  updateAACTrack,
  getFrameDuration,
  appendADTSFrame,
  parseAacPriv,
};
