import {
  AudioConfigSource,
  CodecType,
  DemuxerType,
  EngineConstants,
  KEvents,
  TrackType,
} from "#player/base";
import { AacParser } from "../../codecs/aac/aac-parser.ts";
import { MpegAudioParser } from "../../codecs/mpeg-audio.ts";
import type { AudioSample } from "../../records/samples.ts";
import type { TransmuxData } from "../../records/settings.ts";
import { addAacPrivateData } from "../shared/aac-private-data.ts";
import type { BaseDemuxer } from "../shared/base-demuxer.ts";
import { AmfParser } from "./amf.ts";
import { readMetadata } from "./metadata.ts";
import { type FlvTag, FlvTagReader, FlvTagType } from "./tag-reader.ts";
import { TAG } from "./time-repair.ts";
import { FlvVideoDemuxer } from "./video-demuxer.ts";

const AAC = 10;
const MP3 = 2;
const MP3_8_KHZ = 14;

enum AacPacketType {
  CONFIGURATION = 0,
  FRAME = 1,
}

/** Hz, by the two bits of a sound tag. AAC has no 5.5 kHz. */
const soundRates = [undefined, 11025, 22050, 44100];

/** Reads FLV files and live streams: Adobe Flash Video File Format Specification, version 10.1. */
export class FlvDemuxer extends FlvVideoDemuxer {
  static readonly probeSize = 188;
  protected readonly demuxerType = DemuxerType.FLV;

  private readonly reader = new FlvTagReader(this.logger, () =>
    this.emitParsingError("Flv: wrong head"),
  );
  private hasSeenVideo = false;

  constructor(...settings: ConstructorParameters<typeof BaseDemuxer>) {
    super(...settings);
    this.initTracks(this.sourceDuration, EngineConstants.FLV_TIMESCALE);
    this.videoTrack.sampleSorting = "dts";
  }

  static probe(bytes: Uint8Array): boolean {
    return bytes[0] === 0x46 && bytes[1] === 0x4c && bytes[2] === 0x56; // "FLV"
  }

  override resetInitSegment(transmuxData: TransmuxData): void {
    super.resetInitSegment(transmuxData);
    this.sourceDuration = transmuxData.duration ?? 0;
    this.reader.reset();
  }

  protected take(data: Uint8Array, fragEnd: boolean): void {
    const tags = this.reader.append(data);
    this.activateTracks();
    for (const tag of tags) this.readTag(tag);
    if (!fragEnd) {
      if (tags.length > 0 && !this.gopHold) this.remuxTracks(false);
      return;
    }
    this.remuxAll();
    this.reader.reset();
    this.emitParsed();
  }

  override flush(): void {
    this.logger.i(TAG, "flush");
    this.remuxAll();
    this.pendingRemuxParams = undefined;
  }

  /** Where nothing else decides, the file header says which tracks there are. */
  private activateTracks(): void {
    const { videoTrack, audioTrack, reader } = this;
    if (!reader.trackInfo) return;
    const { hasVideo, hasAudio } = reader.trackInfo;
    if (videoTrack.active === undefined) {
      videoTrack.active = this.videoWanted !== false && hasVideo;
      if (!videoTrack.active) this.gopHold = false;
    }
    audioTrack.active ??= this.audioWanted !== false && hasAudio;
  }

  private readTag(tag: FlvTag): void {
    const { videoTrack, audioTrack } = this;
    if (tag.tagType === FlvTagType.SCRIPT) this.readScriptTag(tag);
    else if (tag.tagType === FlvTagType.AUDIO && audioTrack.active) this.readAudioTag(tag);
    else if (tag.tagType === FlvTagType.VIDEO && videoTrack.active) {
      if (!this.hasSeenVideo && audioTrack.samples.length > 0) this.endDescription();
      this.hasSeenVideo = true;
      this.readVideoTag(tag);
      if (!this.gopHold && this.isVideoFull) {
        this.logger.i(TAG, "max size remux");
        this.remuxTracks(true);
      }
    }
  }

  private readScriptTag({ body }: FlvTag): void {
    const script = AmfParser.parseMetadata(this.logger, body);
    if (!("onMetaData" in script)) return;
    const metadata = readMetadata(script.onMetaData);
    const { videoTrack, audioTrack } = this;
    this.sourceDuration ||= metadata.duration ?? 0;
    const { framerate, videodatarate, audiodatarate } = metadata;
    if (typeof framerate === "number" && framerate > 0) {
      videoTrack.fps ||= framerate;
      videoTrack.sampleDuration = Math.floor(videoTrack.inputTimescale / videoTrack.fps);
    }
    if (typeof videodatarate === "number") videoTrack.bitrate = videodatarate;
    if (typeof audiodatarate === "number") audioTrack.bitrate = audiodatarate;
    this.logger.i(TAG, "Parsed onMetaData");
    this.emitter.emit(KEvents.METADATA, metadata);
  }

  private readAudioTag({ body, timestamp }: FlvTag): void {
    const { logger, audioTrack: track } = this;
    if (body.length < 2) {
      if (body.length === 1) {
        logger.v(TAG, "Flv: Invalid audio packet, missing SoundData payload!");
      }
      return;
    }
    const format = body[0] >> 4;
    if (format !== AAC && format !== MP3 && format !== MP3_8_KHZ) {
      logger.w(TAG, "audio unsupported codec ", format);
      track.active = false;
      return;
    }
    const codecType = format === AAC ? CodecType.aac : CodecType.mp3;
    if (track.codecType !== codecType && track.samplerate > 0) this.endDescription();
    track.codecType = codecType;
    if (codecType === CodecType.aac && !this.isAacFrame(body)) return;

    track.duration = this.sourceDuration * track.inputTimescale;
    if (track.sampleDuration && this.videoTrack.active && this.lastAudioDts !== undefined) {
      this.checkTime(TrackType.AUDIO, this.lastAudioDts, timestamp);
    }
    if (codecType === CodecType.aac) this.pushAacFrame(body.subarray(2), timestamp);
    else MpegAudioParser.appendMpegAudioFrame(track, body, 1, timestamp, 0);
    this.lastAudioDts = timestamp;
  }

  /** Takes the configuration of an AAC tag. Answers whether the tag has a frame that can be used. */
  private isAacFrame(body: Uint8Array): boolean {
    const { logger, audioTrack: track } = this;
    const type = body[1];
    if (type === AacPacketType.CONFIGURATION) {
      if (body.length >= 4) this.configureAac(body.subarray(2, 4));
      return false;
    }
    if (type !== AacPacketType.FRAME) {
      logger.v(TAG, "Flv: Unsupported AAC data type ", type);
      return false;
    }
    if (track.configParsed) return true;
    const rate = soundRates[(body[0] >> 2) & 3];
    if (rate === undefined) return false;
    const channelCount = 1 + (body[0] & 1);
    const codec = this.transmuxData?.audioCodec;
    logger.i(TAG, "missing AACPacketType 0. generate samplerate:", rate, channelCount, codec);
    const configuration = AacParser.generateASC(rate, channelCount, codec);
    if (configuration) return this.configureAac(Uint8Array.from(configuration));
    logger.v(TAG, "generate ASC fail.");
    return false;
  }

  /** Answers whether the track has a configuration now. */
  private configureAac(configuration: Uint8Array): boolean {
    const { logger, emitter, audioTrack: track, transmuxData } = this;
    const isChanged = AacParser.isAudioConfigChanged(track, configuration);
    // Also when nothing is gathered: what was put out before has the old description. The silence that
    // stands for missing sound has one too.
    if (isChanged && track.samplerate > 0) this.endDescription();
    const { ASC } = AudioConfigSource;
    AacParser.parseAudioConfig(
      logger,
      track,
      emitter,
      configuration,
      ASC,
      transmuxData?.audioCodec,
    );
    return track.configParsed === true;
  }

  private pushAacFrame(unit: Uint8Array, time: number): void {
    const { logger, config, audioTrack: track } = this;
    let sample: AudioSample | undefined;
    if (unit.length > 2 && unit[0] === 0xff && unit[1] >> 4 === 0xf) {
      logger.i(TAG, "adts header detected.");
      sample = AacParser.appendADTSFrame(logger, track, unit, 0, time, 0, time)?.sample;
    } else {
      sample = { unit, pts: time, dts: time, originPTS: time, originDTS: time };
      track.samples.push(sample);
    }
    if (!sample) return;
    sample.parseTime = performance.now() / 1000;
    addAacPrivateData(logger, config, track, sample);
  }
}
