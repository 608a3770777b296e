/**
 * The two records in which a demuxer describes what it found and collects the samples. The demuxer
 * owns them and hands them to the remuxer by reference; the remuxer empties the sample lists.
 * Demuxers extend the records by what only they need.
 */

import {
  type AspectRatio,
  CodecType,
  type ColorInfo,
  EngineConstants,
  TrackId,
  TrackType,
} from "#player/base";
import type { AudioSample, Mp4AudioSample, Mp4VideoSample, VideoSample } from "./samples.ts";

interface Track<Sample, LaidOutSample> {
  /** Track id in the written MP4. */
  id: number;
  /** MPEG-TS elementary PID, -1 while unknown. */
  pid: number;
  /** Units a second of the sample times. */
  inputTimescale: number;
  /** Units a second in the written MP4. The remuxer takes the sample rate for audio. */
  timescale: number;
  /** For the media-source buffer, such as "mp4a.40.2". */
  codec: string;
  codecType: CodecType;
  /** Number of the next movie fragment. */
  sequenceNumber: number;
  /** In decode order. */
  samples: Sample[];
  mp4Samples: LaidOutSample[];
  /** Of the source, in `inputTimescale` units. Infinite while unknown. */
  duration: number;
  /** Nominal duration of one sample in `inputTimescale` units, 0 while unknown. */
  sampleDuration: number;
  /** `inputTimescale` units of generated samples since the last segment. */
  fillDuration: number;
  /** `inputTimescale` units of dropped samples since the last segment. */
  droppedDuration: number;
  /** Samples dropped by the base demuxer's filter since the last segment. */
  droppedFrames: number;
  /** Whether the track takes part; undecided while not set. */
  active?: boolean;
  /** Average and maximum, in kbit/s. */
  bitrate?: number;
  maxBitrate?: number;
  /** Payload of the stsd box of an encrypted MP4, which the written MP4 repeats. */
  stsd?: Uint8Array;
  /** The sample description that a fragmented MP4 uses, from 1. */
  sampleDescIndex?: number;
  /** The samples' `auxiliaryInfo` lists sub-samples. */
  useSubSampleEnc?: boolean;
}

export interface VideoTrack extends Track<VideoSample, Mp4VideoSample> {
  type: typeof TrackType.VIDEO;
  /** The picture in pixels. */
  codedWidth: number;
  codedHeight: number;
  /** Degrees: 0, 90, 180 or 270. */
  rotation: number;
  sar: AspectRatio;
  profile: string;
  level: string;
  chromaFormat: string;
  /** 0 while unknown. */
  fps: number;
  /** Constant frame rate, as an H.264 SPS says. */
  cfr?: boolean;
  /** Decoded-picture buffer, in pictures. */
  dpb: number;
  /** Of luma. */
  bitDepth?: number;
  colorInfo?: ColorInfo;
  /** Decoder configuration record (content of avcC, hvcC or av1C), once the sets are known. */
  decConf?: Uint8Array;
  /** The track leaves the pipeline as raw access units, for software decoding. */
  outputRaw?: boolean;
  /** The remuxer sorts by decode time alone. */
  sampleSorting?: "dts";
  /** Came in FLV tags with an enhanced header. */
  enhancedFlv?: boolean;
  /** Came in a fragmented MP4. */
  fmp4?: boolean;
}

export interface AudioTrack extends Track<AudioSample, Mp4AudioSample> {
  type: typeof TrackType.AUDIO;
  /** AudioSpecificConfig to declare: 2 or 4 bytes, empty without one. */
  config: number[];
  /** Hz. */
  samplerate: number;
  channelCount: number;
  /** Hz that HE-AAC puts out; equal to `samplerate` otherwise. */
  extensionSamplerate?: number;
  /** As the manifest gave it, else as the stream's own configuration reads. */
  manifestCodec?: string;
  /** Sampling-frequency index of the stream. */
  aacSampleingIndex?: number;
  /** Audio object type of the stream. */
  aot?: number;
  /** The configuration bytes accepted last, as one 16-bit number. */
  asc?: number;
  configParsed?: boolean;
}

function newTrack(duration: number, inputTimescale: number) {
  return {
    pid: -1,
    inputTimescale,
    timescale: inputTimescale,
    codec: "",
    codecType: CodecType.unknown,
    sequenceNumber: 0,
    samples: [],
    mp4Samples: [],
    duration,
    sampleDuration: 0,
    fillDuration: 0,
    droppedDuration: 0,
    droppedFrames: 0,
  };
}

export function createVideoTrack(
  duration: number,
  inputTimescale: number = EngineConstants.DEFAULT_TIMESCALE,
): VideoTrack {
  return {
    ...newTrack(duration, inputTimescale),
    type: TrackType.VIDEO,
    id: TrackId.video,
    codedWidth: 0,
    codedHeight: 0,
    rotation: 0,
    sar: { width: 1, height: 1 },
    profile: "",
    level: "",
    chromaFormat: "",
    fps: 0,
    dpb: 16,
  };
}

export function createAudioTrack(
  duration: number,
  inputTimescale: number = EngineConstants.DEFAULT_TIMESCALE,
): AudioTrack {
  return {
    ...newTrack(duration, inputTimescale),
    type: TrackType.AUDIO,
    id: TrackId.audio,
    config: [],
    samplerate: 0,
    channelCount: 0,
  };
}
