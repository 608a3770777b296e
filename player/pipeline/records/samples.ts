/**
 * Coded media between the demuxers and the remuxer. Unless a field says otherwise, times count in
 * the `inputTimescale` of the sample's track. Sample bytes are views into received data wherever
 * possible; the remuxer copies them once, into the segment it writes.
 */

import type { YuvFrame } from "./yuv-frame.ts";

/** One NAL unit or OBU of an access unit. */
export interface VideoUnit {
  /** The NAL unit type; 0 for AV1 OBUs and unknown units. */
  type: number;
  /** Without start code or length prefix. */
  data: Uint8Array;
  /** VVC. */
  temporalId?: number;
}

export interface SeiMessage {
  /** The SEI payload type. */
  type: number;
  data: Uint8Array;
}

/** The key/value payload of one private NAL unit. */
export type PrivNalInfo = Record<string, string | number>;

/** A record from the private trailer of an AAC fill element. */
export interface AacPrivData {
  id: number;
  checkSum: number;
  data: Uint8Array;
}

/*
 * Side data as it travels with a sample and its segment until playback reaches `streamTimestamp`,
 * the presentation time in milliseconds. Its bytes are copies: a view would drag its whole buffer
 * along to the page.
 */

export interface SampleSei {
  sei: SeiMessage[];
  streamTimestamp: number;
}

export interface SamplePrivNal {
  info: PrivNalInfo[];
  streamTimestamp: number;
}

export interface SampleAacPriv {
  payload: AacPrivData[];
  streamTimestamp: number;
}

/** What an encrypted MP4 says about one sample: vector and sub-samples, as they lie in senc. */
export interface SampleAuxiliaryInfo {
  enc: Uint8Array;
}

interface SampleTimes {
  dts: number;
  pts: number;
  /** As read from the container, before corrections. */
  originDTS: number;
  originPTS: number;
  duration?: number;
  /** When the FLV demuxer read the sample, in seconds of the thread's performance clock. */
  parseTime?: number;
  /** Made by the pipeline to fill a gap. */
  isFill?: boolean;
  auxiliaryInfo?: SampleAuxiliaryInfo;
}

export type PictureTime = Pick<SampleTimes, "dts" | "pts">;

/** One access unit. */
export interface VideoSample extends SampleTimes {
  units: VideoUnit[];
  /** `pts` - `dts`. */
  cts: number;
  /** A random-access picture. */
  key: boolean;
  /** Bytes in `units`. */
  size: number;
  /** `originPTS` of the key sample that opens the sample's group. Set by the base demuxer. */
  keyframePTS?: number;
  /** Where the pictures begin that came before the first key picture, and can't be decoded. */
  lead?: PictureTime & { /** From there to this sample. */ sec: number };
  /** The sample starts a new time base: the MPEG clock ran over. */
  keyTime?: boolean;
  sei?: SampleSei;
  privNal?: SamplePrivNal;
  /** A raw picture in place of `units`. */
  yuv?: YuvFrame;
  /** MPEG-TS: the unit holds picture data. */
  frame?: boolean;
  /** MPEG-TS: a running number. */
  id?: number;
  /** Annex-B: picture order count. */
  poc?: number;
}

/** One coded audio frame; `dts` equals `pts`. */
export interface AudioSample extends SampleTimes {
  /** AAC without ADTS header, an MP3 frame, or an Opus packet. */
  unit: Uint8Array;
  aacPriv?: SampleAacPriv[];
}

/** ISO/IEC 14496-12, 8.6.4: how a sample depends on others. */
export interface Mp4SampleFlags {
  isLeading: number;
  isDependedOn: number;
  hasRedundancy: number;
  degradPrio: number;
  /** 2 for a sample that needs no other, 1 for one that does. */
  dependsOn: number;
  /** 1 for a sample at which decoding cannot start. */
  isNonSync: number;
}

interface Mp4SampleLayout {
  /** Bytes in mdat, length prefixes included. */
  len: number;
  /** In the track's output `timescale`, as is `cts`. */
  duration: number;
  /** Composition offset; 0 for audio. */
  cts: number;
  flags: Mp4SampleFlags;
  auxiliaryInfo?: SampleAuxiliaryInfo;
}

/** A sample as the remuxer lays it out for the MP4 writer. */
export interface Mp4VideoSample extends Mp4SampleLayout {
  units: VideoUnit[];
}

export interface Mp4AudioSample extends Mp4SampleLayout {
  unit: Uint8Array;
}

export type Mp4Sample = Mp4VideoSample | Mp4AudioSample;

/**
 * Turns the times of samples into seconds, in place, and answers the same list. `originPTS` stays.
 */
export function samplesToSeconds(
  samples: VideoSample[],
  timescale: number,
  offset = 0,
): VideoSample[] {
  for (const sample of samples) {
    sample.dts = Math.max(0, sample.dts + offset) / timescale;
    sample.cts /= timescale;
    sample.pts = sample.dts + sample.cts;
    sample.originDTS /= timescale;
  }
  return samples;
}
