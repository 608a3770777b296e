import { CodecType, fromHex } from "#player/base";
import { SAMPLES_PER_FRAME } from "../../codecs/aac/object-types.ts";
import { MpegAudioParser } from "../../codecs/mpeg-audio.ts";
import type { AudioSample } from "../../records/samples.ts";
import type { AudioTrack } from "../../records/tracks.ts";

/** One frame of encoded silence for each AAC channel configuration, as it goes into an MP4. */
const silentFrames: Readonly<Record<number, Uint8Array>> = {
  1: fromHex("01182007"),
  2: fromHex("211004608c1c"),
  3: fromHex("011820010880230460e0"),
  4: fromHex("01182001088023046003182007"),
  5: fromHex("011820010880230460231004608c1c"),
  6: fromHex("011820010880230460231004608c0c230000e0"),
  7: fromHex("011820010880230460231004608c04a2008c11818460001c"),
};

/** The same frames serve AAC-LC and HE-AAC: silence needs no upper band. */
const KNOWN_CODEC = /^mp4a\.40\.(2|5|29)$/i;

/** The bytes are shared: they are copied when a segment is written. */
export function getSilentFrame(codec: string, channelCount: number): Uint8Array | undefined {
  return KNOWN_CODEC.test(codec) ? silentFrames[channelCount] : undefined;
}

/** A frame, and how many samples of each channel it stands for. */
interface Silence {
  unit: Uint8Array;
  length: number;
}

/** 20 ms that a decoder of any channels takes: RFC 6716, 3.1. */
const opusSilence: Silence = { unit: fromHex("f8fffe"), length: 960 };

/** In the codec of the track; none while that is unknown. */
export function silenceOf(track: AudioTrack): Silence | undefined {
  const { codecType, samplerate, channelCount, manifestCodec, codec } = track;
  if (codecType === CodecType.opus) return opusSilence;
  if (codecType !== CodecType.mp3) {
    const unit = getSilentFrame(manifestCodec || codec, channelCount);
    return unit && { unit, length: SAMPLES_PER_FRAME };
  }
  const unit = MpegAudioParser.makeSilence(samplerate, channelCount);
  const header = unit && MpegAudioParser.parseMpegAudioHeader(unit, 0);
  return header && { unit, length: header.samplesPerFrame };
}

/** A sample that the source doesn't have. */
export function fillSample(
  unit: Uint8Array,
  time: number,
  originTime: number,
  duration: number,
): AudioSample {
  return {
    unit,
    pts: time,
    dts: time,
    originPTS: originTime,
    originDTS: originTime,
    duration,
    isFill: true,
  };
}
