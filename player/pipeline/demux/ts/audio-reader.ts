import type { Logger } from "#logging";
import {
  AudioConfigSource,
  CodecType,
  concatBytes,
  EngineConstants,
  type EngineEmitter,
  ErrorDetails,
  ErrorTypes,
  mpegTicksToMs,
  raiseError,
} from "#player/base";
import { AacParser } from "../../codecs/aac/aac-parser.ts";
import { samplingRates } from "../../codecs/aac/object-types.ts";
import { MpegAudioParser } from "../../codecs/mpeg-audio.ts";
import type { PipelineEvents } from "../../records/payloads.ts";
import type { RemuxConfig, TransmuxStat } from "../../records/settings.ts";
import type { AudioTrack } from "../../records/tracks.ts";
import { addAacPrivateData } from "../shared/aac-private-data.ts";
import { type Pes, type PesTimes, PTS_RANGE } from "./pes.ts";

const TAG = "ts-demuxer";
/** Ticks by which sound may leave the times of its packets before it is heard. */
const MAX_DEVIATION = EngineConstants.MPEG_TIMESCALE / 4;
/** Ticks that times go back at least where the clock begins anew. */
const MIN_RESTART = 2 * MAX_DEVIATION;
/** Bytes of an ADTS header up to the frame's length. */
const ADTS_LENGTH_END = 6;
const ADTS_HEADER_SIZE = 7;
const MPEG_AUDIO_HEADER_SIZE = 4;
/** Of a frame whose header goes on in the next packet. */
const UNKNOWN_LENGTH = Number.POSITIVE_INFINITY;

/** Cuts the frames out of the PES packets of an AAC or MPEG audio stream. */
export class AudioReader {
  /** The beginning of a frame that goes on in the next packet. */
  private cutFrame: Uint8Array | undefined;
  /** Where the last packet's frames ended, which is where a cut frame begins. */
  private nextTime: number | undefined;

  constructor(
    private readonly logger: Logger,
    private readonly emitter: EngineEmitter<PipelineEvents>,
    private readonly config: RemuxConfig,
    private readonly stat: TransmuxStat,
    /** Called before the track's configuration changes. */
    private readonly onNewConfiguration: () => void,
    /** Called when the browser can't play the stream. */
    private readonly onUnplayable: () => void,
  ) {}

  reset(): void {
    this.cutFrame = undefined;
    this.nextTime = undefined;
    this.stat.aacOverhead = 0;
    this.stat.audioNonMonotonous = 0;
  }

  /** A packet without times goes on where the one before ended. */
  read({ times, payload }: Pes, track: AudioTrack, manifestCodec?: string): void {
    const { cutFrame, nextTime } = this;
    if (!times) {
      if (nextTime === undefined) return;
      const originPTS = nextTime % PTS_RANGE;
      times = { pts: nextTime, dts: nextTime, originPTS, originDTS: originPTS };
    }
    const bytes = cutFrame ? concatBytes([cutFrame, payload]) : payload;
    this.cutFrame = undefined;
    if (track.codecType === CodecType.aac) {
      this.readAac(bytes, times, cutFrame !== undefined, track, manifestCodec);
    } else {
      const { pts } = times;
      const goesOn = cutFrame !== undefined || isRestart(pts, nextTime);
      const start = goesOn ? cutFrameTime(pts, nextTime, mpegDuration(bytes, track)) : pts;
      this.readMpegAudio(bytes, start, track);
    }
  }

  private readAac(
    bytes: Uint8Array,
    times: PesTimes,
    beginsWithCutFrame: boolean,
    track: AudioTrack,
    manifestCodec?: string,
  ): void {
    let at = 0;
    while (at < bytes.length && aacFrameLength(bytes, at) === 0) at++;
    if (at === bytes.length) {
      this.emitError("no ADTS header found in AAC PES", true);
      return;
    }
    if (at > 0) this.emitError(`AAC PES did not start with ADTS header,offset:${at}`, false);
    if (at + aacFrameLength(bytes, at) > bytes.length) {
      this.cutFrame = bytes.subarray(at);
      if (!beginsWithCutFrame) this.nextTime = times.pts;
      return;
    }

    if (!this.configure(bytes.subarray(at + 2, at + 4), track, manifestCodec)) return;
    const duration = AacParser.getFrameDuration(track.samplerate, track.inputTimescale);
    const start = this.alignTime(times.pts, duration, beginsWithCutFrame);
    let count = 0;
    while (at < bytes.length) {
      const length = aacFrameLength(bytes, at);
      if (at + length > bytes.length) {
        this.cutFrame = bytes.subarray(at);
        break;
      }
      const frame =
        length > 0 &&
        AacParser.appendADTSFrame(this.logger, track, bytes, at, start, count, times.originPTS);
      if (frame) {
        addAacPrivateData(this.logger, this.config, track, frame.sample);
        frame.sample.originPTS = times.originPTS;
        frame.sample.originDTS = times.originDTS;
        count++;
      }
      at += length || 1;
    }
    this.nextTime = start + count * duration;
    if (count > 1) this.stat.aacOverhead = 1;
  }

  /** Answers whether the track has a configuration. */
  private configure(configuration: Uint8Array, track: AudioTrack, manifestCodec?: string): boolean {
    const { logger, emitter } = this;
    const isChanged = AacParser.isAudioConfigChanged(track, configuration);
    // The silence that stands for missing sound has a description too.
    if (isChanged && track.samplerate > 0) this.onNewConfiguration();
    const { ADTS } = AudioConfigSource;
    AacParser.parseAudioConfig(logger, track, emitter, configuration, ADTS, manifestCodec);
    return track.configParsed === true;
  }

  /**
   * When the packet's first frame begins. The packet's own time is that of the first frame which
   * begins in it, and is hardly trusted once times went back.
   */
  private alignTime(pts: number, duration: number, beginsWithCutFrame: boolean): number {
    const { nextTime, stat } = this;
    if (nextTime === undefined) return pts;
    const lastTime = nextTime - duration;
    if (pts < lastTime) stat.audioNonMonotonous = 1;
    const isExpected = Math.abs(nextTime - pts) <= 1;
    if (isExpected || !(beginsWithCutFrame || stat.audioNonMonotonous)) return pts;
    if (stat.audioNonMonotonous && isOutOfStep(nextTime - pts)) return pts;
    const time = stat.audioNonMonotonous ? nextTime : cutFrameTime(pts, nextTime, duration);
    const difference = mpegTicksToMs(time - pts, true);
    this.logger.v(TAG, `AAC: align PTS for overlapping frames by ${difference}`);
    return time;
  }

  private readMpegAudio(bytes: Uint8Array, start: number, track: AudioTrack): void {
    let at = 0;
    let count = 0;
    this.nextTime = start;
    while (at < bytes.length) {
      const length = mpegAudioFrameLength(bytes, at);
      // Later on it could only be damage.
      if (track.samplerate === 0 && isUnplayableFrame(bytes, at, at + length)) {
        this.onUnplayable();
        return;
      }
      if (at + length > bytes.length) {
        this.cutFrame = bytes.subarray(at);
        break;
      }
      const frame =
        length > 0 && MpegAudioParser.appendMpegAudioFrame(track, bytes, at, start, count);
      if (frame) {
        this.nextTime = frame.sample.pts + frame.duration;
        count++;
      }
      at += length || 1;
    }
  }

  private emitError(reason: string, fatal: boolean): void {
    this.logger.w(TAG, `parsing error:${reason}`);
    raiseError(this.emitter, ErrorTypes.MUX_ERROR, ErrorDetails.PARSING_ERROR, reason, { fatal });
  }
}

/**
 * Whether times that went back must be followed all the same: what each fragment repeats would add
 * up, and lost sound would bring the rest forward. Further back, the clock began anew.
 */
function isOutOfStep(ahead: number): boolean {
  return ahead < -MAX_DEVIATION || (ahead > MAX_DEVIATION && ahead < MIN_RESTART);
}

function isRestart(pts: number, nextTime = pts): boolean {
  return nextTime - pts >= MIN_RESTART;
}

/**
 * When a frame begins that the packet before cut. This packet's time is that of the frame behind
 * it, and tells whether packets were lost between the two.
 */
function cutFrameTime(pts: number, nextTime = pts, duration = 0): number {
  const isLost = pts - nextTime > 1.5 * duration;
  return isLost ? pts - duration : nextTime;
}

/** Of the frame that the bytes begin with, in ticks. */
function mpegDuration(bytes: Uint8Array, { inputTimescale }: AudioTrack): number | undefined {
  const header = MpegAudioParser.parseMpegAudioHeader(bytes, 0);
  return header && (header.samplesPerFrame * inputTimescale) / header.sampleRate;
}

/** Of the frame that begins at a place of the stream, header included; 0 when none does. */
function aacFrameLength(bytes: Uint8Array, at: number): number {
  if (bytes[at] !== 0xff) return 0;
  if (at + 1 === bytes.length) return UNKNOWN_LENGTH;
  if (!AacParser.isADTSHeader(bytes, at)) return 0;
  if (at + ADTS_LENGTH_END > bytes.length) return UNKNOWN_LENGTH;
  // Bytes behind a loss may look like a header.
  if (((bytes[at + 2] >> 2) & 15) >= samplingRates.length) return 0;
  const length = AacParser.readADTSFrameLength(bytes, at);
  return length > ADTS_HEADER_SIZE ? length : 0;
}

/** Whether there is a frame, with another one or nothing behind it, that browsers refuse. */
function isUnplayableFrame(bytes: Uint8Array, at: number, end: number): boolean {
  const isFrame =
    end > at && (end === bytes.length || MpegAudioParser.isMpegAudioHeader(bytes, end));
  return isFrame && !MpegAudioParser.isPlayable(bytes, at);
}

function mpegAudioFrameLength(bytes: Uint8Array, at: number): number {
  if (bytes[at] !== 0xff) return 0;
  if (at + 1 === bytes.length) return UNKNOWN_LENGTH;
  if (!MpegAudioParser.isMpegAudioHeader(bytes, at)) return 0;
  if (at + MPEG_AUDIO_HEADER_SIZE > bytes.length) return UNKNOWN_LENGTH;
  return MpegAudioParser.parseMpegAudioHeader(bytes, at)?.frameLength ?? 0;
}
