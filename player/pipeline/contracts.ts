/**
 * What the parts of the pipeline ask of each other.
 *
 * Received bytes go through the dispatcher (which gathers, decrypts and probes them) into one
 * demuxer's `append`. The demuxer fills an audio and a video track with samples and calls `remux`
 * of its remuxer, which empties them and emits segments. All run on one thread, and everything
 * that leaves the pipeline leaves through the emitter.
 */

import type { Logger } from "#logging";
import type { EngineEmitter } from "#player/base";
import type { PipelineEvents, VideoSegment } from "./records/payloads.ts";
import type { AudioSample, VideoSample } from "./records/samples.ts";
import type { DecryptData, RemuxConfig, TransmuxData, TypeSupported } from "./records/settings.ts";
import type { AudioTrack, VideoTrack } from "./records/tracks.ts";

/** Takes a container apart. */
export interface Demuxer {
  /** The next bytes of a source that arrives in pieces come in multiples of this; else in any amount. */
  readonly minChunkSize?: number;
  /** The same for encrypted sources; 16 when absent. */
  readonly encryptedChunkSize?: number;
  /** Nothing went to the remuxer since the last reset. */
  readonly firstRemux?: boolean;
  /**
   * Takes the next bytes of the source, and may keep views of them. `fragEnd` marks the last ones
   * of a fragment: the demuxer answers them with `PARSED_DATA`, also when there are none.
   */
  append(
    data: Uint8Array,
    timeOffset: number,
    contiguous: boolean,
    accurateTimeOffset: boolean,
    fragEnd: boolean,
    fragSn?: number,
  ): void;
  /** The next bytes belong to another track, or lie elsewhere in the source. */
  resetInitSegment(transmuxData: TransmuxData, initSegment?: Uint8Array | null): void;
  resetTimeStamp(): void;
  /** Puts out everything that is held. */
  flush(): void;
  updateConfig(config: Partial<RemuxConfig>): void;
  destroy(): void;
  /**
   * For demuxers that decrypt single samples. Comes before the bytes it is meant for, without a
   * method when they are clear.
   */
  setDecryptData?(decryptdata: DecryptData): void;
}

/** A kind of demuxer, as the dispatcher's registry lists it. */
export interface DemuxerClass {
  new (
    logger: Logger,
    emitter: EngineEmitter<PipelineEvents>,
    remuxer: SampleRemuxer,
    config: RemuxConfig,
    typeSupported: TypeSupported,
    vendor: string,
  ): Demuxer;
  /** Whether the first bytes of a source are of this kind. */
  probe(bytes: Uint8Array): boolean;
  /** Bytes that `probe` needs. */
  readonly probeSize: number;
}

/** One time for each kind of track, in seconds on the output timeline. */
export interface TrackTimes {
  video?: number;
  audio?: number;
}

/** Puts samples on the output timeline and writes segments. `Remuxer` is the one there is. */
export interface SampleRemuxer {
  /** An initialisation was put out since the last `resetInitSegment`. */
  readonly iSGenerated: boolean;

  /**
   * Consumes the tracks' samples. `flush` says that no more data follows for now; `pssh` are the
   * payloads of an encrypted MP4's pssh boxes. Throws when a segment cannot be written.
   */
  remux(
    audioTrack: AudioTrack,
    videoTrack: VideoTrack,
    timeOffset: number,
    contiguous: boolean,
    accurateTimeOffset: boolean,
    flush?: boolean,
    pssh?: Uint8Array[],
  ): void;
  /** Puts out the video sample that is held back for its successor. */
  flush(emit?: boolean): VideoSegment | undefined;
  /** Without a time, the next samples decide where the source's time begins. */
  resetTimeStamp(time?: number): void;
  /** The next samples get a new initialisation; results carry `extra` from now on. */
  resetInitSegment(extra: TransmuxData): void;
  /** Where the next contiguous segments start. */
  getLastDTS(): TrackTimes;
  /** Of the last samples put out. */
  getLastPTS(): TrackTimes;
  /** The source time, in seconds, that becomes `timeOffset` on the output timeline. */
  computeInitPTSDTS(
    timeOffset: number,
    audioSample?: Pick<AudioSample, "pts">,
    videoSample?: Pick<VideoSample, "pts" | "dts">,
    audioTimescale?: number,
    videoTimescale?: number,
  ): { initPTS: number; initDTS: number };
  destroy(): void;
}
