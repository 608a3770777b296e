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

abstract class Track<Sample, LaidOutSample> {
  /** Track id in the written MP4. */
  abstract id: number;
  /** MPEG-TS elementary PID, -1 while unknown. */
  pid = -1;
  /** Units a second in the written MP4. The remuxer takes the sample rate for audio. */
  timescale: number;
  /** For the media-source buffer, such as "mp4a.40.2". */
  codec = "";
  codecType: CodecType = CodecType.unknown;
  /** Number of the next movie fragment. */
  sequenceNumber = 0;
  /** In decode order. */
  samples: Sample[] = [];
  mp4Samples: LaidOutSample[] = [];
  /** Nominal duration of one sample in `inputTimescale` units, 0 while unknown. */
  sampleDuration = 0;
  /** `inputTimescale` units of generated samples since the last segment. */
  fillDuration = 0;
  /** `inputTimescale` units of dropped samples since the last segment. */
  droppedDuration = 0;
  /** Samples dropped by the base demuxer's filter since the last segment. */
  droppedFrames = 0;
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

  constructor(
    /** Of the source, in `inputTimescale` units. Infinite while unknown. */
    public duration: number,
    /** Units a second of the sample times. */
    public inputTimescale: number = EngineConstants.DEFAULT_TIMESCALE,
  ) {
    this.timescale = inputTimescale;
  }
}

export class VideoTrack extends Track<VideoSample, Mp4VideoSample> {
  id: number = TrackId.video;
  readonly type = TrackType.VIDEO;
  /** The picture in pixels. */
  codedWidth = 0;
  codedHeight = 0;
  /** Degrees: 0, 90, 180 or 270. */
  rotation = 0;
  sar: AspectRatio = { width: 1, height: 1 };
  profile = "";
  level = "";
  chromaFormat = "";
  /** 0 while unknown. */
  fps = 0;
  /** Constant frame rate, as an H.264 SPS says. */
  cfr?: boolean;
  /** Decoded-picture buffer, in pictures. */
  dpb = 16;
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

export class AudioTrack extends Track<AudioSample, Mp4AudioSample> {
  id: number = TrackId.audio;
  readonly type = TrackType.AUDIO;
  /** AudioSpecificConfig to declare: 2 or 4 bytes, empty without one. */
  config: number[] = [];
  /** Hz. */
  samplerate = 0;
  channelCount = 0;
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

export const createVideoTrack = (duration: number, inputTimescale?: number) =>
  new VideoTrack(duration, inputTimescale);

export const createAudioTrack = (duration: number, inputTimescale?: number) =>
  new AudioTrack(duration, inputTimescale);
