/** What the player kernel tells the pipeline: once, with every push, or when it changes. */

import type { LogLevel } from "#logging";
import type { Decoder } from "#player/base";

/**
 * The remux settings. One record is shared by everything in a pipeline, so a change is seen at once
 * everywhere.
 */
export interface RemuxConfig {
  isLive?: boolean;
  logLevel?: LogLevel;
  /** Decrypt without WebCrypto. The decrypter turns this on itself where it has to. */
  enableSoftwareAES?: boolean;
  /** Put out whole groups of pictures only. */
  gopRemux?: boolean;
  /** `wasm` sends HEVC to software decoding even where the browser decodes it. */
  preferDecoder?: Decoder;
  streamingMux?: boolean;
  /** Fill with black video where the media-source buffer would get none. */
  ensureVideo?: boolean;
  /** Audio frames that time stamps may drift before frames are filled in or dropped. */
  maxAudioFramesDrift: number;
  forceKeyFrameOnDiscontinuity?: boolean;
  /** Software video decoding may be used. */
  wasmDecoderEnabled?: boolean;
  /** Search AAC frames for private data: with id 0 only (true), or with any id ("all"). */
  enableAacPriv?: boolean | "all";
  /** false switches the track off; anything else defers to the `TransmuxData`. */
  audioEnabled?: boolean;
  videoEnabled?: boolean;
  mseDecErrSkip?: number;
  adjustFragTime?: boolean;
  /** Remux early once a track holds more than `maxRemuxBufferSec`. */
  enableRemuxBufferSecLimit?: boolean;
  maxRemuxBufferSec: number;
  /** Seconds to collect before a remux; 0 or absent for any amount. */
  minRemuxSec?: number;
  /** Cut start codes that stand inside length-prefixed NAL units. */
  detectNaluStartCode?: boolean;
}

/** The pictures of films in full HD, and in 4K, of high dynamic range, or both. */
type PicturesSupported = `${"h264" | "hevc" | "av1"}${"" | "4k" | "Hdr" | "Hdr4k"}`;

/** What the browser's media-source buffers accept. "mpeg" is bare MPEG audio, "mp3" the same in MP4. */
export type TypeSupported = {
  [Name in "mpeg" | "mp3" | "opus" | "aac" | PicturesSupported]?: boolean;
};

/** Non-key samples of one group of pictures that are to be left out. */
export interface DropVideoEntry {
  /** Seconds of the key picture that opens the group. */
  keyframePTS: number;
  /** Only in this fragment. */
  fragSn?: number;
}

/** Counters that the MPEG-TS demuxer keeps filling while a `TransmuxData` is current. */
export interface TransmuxStat {
  aacOverhead: number;
  unknownTSPacketCount: number;
  audioNonMonotonous?: number;
}

/** Travels with every push and comes back as the `extra` of the results. */
export interface TransmuxData {
  /** Results of an older number than the feeder's current one are expired. */
  remuxId: number;
  /** The fragment arrives in pieces. */
  progress?: boolean;
  /** Sequence number of the fragment the push belongs to. */
  fragSn?: number;
  hasVideo?: boolean;
  hasAudio?: boolean;
  /** Codec string of the manifest, possibly empty. */
  audioCodec?: string;
  videoCodec?: string;
  /** Of the source, in seconds; 0 or absent while unknown. */
  duration?: number;
  /** Audio comes as a stream of its own: raw video gets no silent audio. */
  disableFillSlientForRaw?: boolean;
  dropVideo?: DropVideoEntry[];
  pushVSampleMode?: "keyframesOnly" | "disableAll";
  /** Lower-case file extension of the source with its dot, such as ".qrx3". */
  suffix?: string;
  stat?: TransmuxStat;
}

/** How a fragment is encrypted. */
export interface DecryptData {
  /** "AES-128" for whole segments, "SAMPLE-AES" for single samples. */
  method?: string | null;
  /** 16 bytes; absent while not loaded. */
  key?: Uint8Array | null;
  /** 16 bytes. */
  iv?: Uint8Array | null;
}

/** One push of received bytes, with what the loader knows about them. */
export interface MuxPush {
  /** May be empty: that is how a fragment ends without further bytes. */
  data: Uint8Array;
  decryptdata: DecryptData | null;
  /** Initialisation data of the fragment. */
  initSegment: Uint8Array | null;
  /** Seconds on the output timeline. */
  timeOffset: number;
  /** Follows the push before without a gap. */
  contiguous: boolean;
  trackSwitch: boolean;
  discontinuity: boolean;
  /** `timeOffset` is exact. */
  accurateTimeOffset: boolean;
  /** The last push of a fragment, or of a whole file. */
  fragEnd: boolean;
  transmuxData: TransmuxData;
}
