import {
  CodecType,
  createBitReader,
  EngineConstants,
  equalBytes,
  isHevcLike,
  isPtsWrap,
  KEvents,
  mpegTicksToMs,
} from "#player/base";
import { Av1ObuParser } from "../../codecs/av1/obu.ts";
import { createParamSets } from "../../codecs/shared/param-sets.ts";
import type { Av1SequenceHeader } from "../../codecs/shared/records.ts";
import { Av1ObuType, H264NalType, HevcNalType } from "../../codecs/shared/unit-types.ts";
import { VideoConfig } from "../../codecs/video-config.ts";
import type { PrivNalInfo, SeiMessage, VideoSample } from "../../records/samples.ts";
import type { TransmuxData } from "../../records/settings.ts";
import { BaseDemuxer } from "../shared/base-demuxer.ts";
import { takeH264Set, takeHevcSet } from "../shared/in-band-sets.ts";
import { UnitSplitter } from "../shared/unit-splitter.ts";
import {
  describeDecoderConfig,
  describeDetection,
  VideoTrackHelper,
} from "../shared/video-track.ts";
import type { Pes, PesTimes } from "./pes.ts";

const TAG = "ts-demuxer";
/** Ticks between pictures that claim the same time. */
const MIN_DISTANCE = 90;
/** Ticks that times go back at least where the clock begins anew: joined recordings do that. */
const MIN_RESTART = EngineConstants.MPEG_TIMESCALE;
/** Ticks, for video whose rate is unknown. */
const ASSUMED_SAMPLE_DURATION = EngineConstants.MPEG_TIMESCALE / 25;
/** Of slices that refer to no other picture: types I and SI, also where all of a picture are so. */
const intraSliceTypes: ReadonlySet<number> = new Set([2, 4, 7, 9]);

/** The video half of the MPEG-TS demuxer: makes samples out of the PES packets of a stream. */
export abstract class AccessUnitDemuxer extends BaseDemuxer {
  /** Whether the bytes that are being read go on where the ones before ended. */
  protected isContiguous = false;

  private readonly splitter = new UnitSplitter();
  /** Of the packet in which the units that are being read began. */
  private times: PesTimes | undefined;
  /** Of a packet in which no unit has begun yet. */
  private nextTimes: PesTimes | undefined;
  /** A sequence parameter set came in that packet. */
  private hasSpsInPacket = false;
  /** The stream marks where its pictures begin. */
  private hasDelimiters = false;
  /** A key picture came with its parameter sets. Those before it can't be decoded. */
  protected hasStarted = false;

  /** The sample that is being put together, and side data that came in front of it. */
  private openUnit: VideoSample | undefined;
  private sei: SeiMessage[] = [];
  private privNal: PrivNalInfo[] = [];
  private lastOriginPTS = 0;
  /** From the packets' times to those of the samples, since the clock began anew. */
  private clockShift = 0;

  private readonly paramSets = createParamSets();
  private areParamSetsNew = false;
  private readonly av1Context = Av1ObuParser.createCtx();
  private sequenceHeader: Av1SequenceHeader | undefined;

  override resetInitSegment(transmuxData: TransmuxData): void {
    this.splitter.reset();
    this.times = undefined;
    this.nextTimes = undefined;
    this.hasDelimiters = false;
    this.hasStarted = false;
    this.openUnit = undefined;
    this.sei = [];
    this.privNal = [];
    this.lastOriginPTS = 0;
    this.clockShift = 0;
    super.resetInitSegment(transmuxData);
  }

  /** Whether a stream of the program has nothing to put out yet. */
  protected get isTrackMissing(): boolean {
    const { audioTrack: audio, videoTrack: video } = this;
    if (audio.pid < 0 && video.pid < 0) return true;
    // Sound that has stopped may never go on.
    const hasWaited = audio.samplerate > 0 && this.spanSec(video) > this.config.maxRemuxBufferSec;
    const isAudioMissing = audio.pid >= 0 && audio.samples.length === 0 && !hasWaited;
    return isAudioMissing || (video.pid >= 0 && video.samples.length === 0);
  }

  /** Puts out what the tracks' present description is for. The next samples get another one. */
  protected endDescription(): void {
    if (!this.firstRemux || !this.isTrackMissing) this.remuxTracks(true);
    this.renewInitSegment();
  }

  /** A packet without times goes on with the picture of the one before. */
  protected readVideo({ times, payload }: Pes): void {
    if (this.videoTrack.codecType === CodecType.av1) this.readObus(payload, times);
    else this.readNalUnits(payload, times);
  }

  /** The stream ends or is interrupted here. */
  protected endVideo(): void {
    const unit = this.splitter.end();
    this.splitter.reset();
    if (unit) this.takeNalUnit(unit);
    this.pushOpenUnit();
  }

  private readNalUnits(payload: Uint8Array, times?: PesTimes): void {
    const { rest, units, open } = this.splitter.split(payload);
    if (rest) this.takeNalUnit(rest);
    this.nextTimes = times ?? this.nextTimes;
    if (open && this.nextTimes) {
      this.times = this.nextTimes;
      this.nextTimes = undefined;
      this.hasSpsInPacket = false;
      if (!this.goesOn([...units, open])) this.startNextUnit();
    }
    for (const unit of units) this.takeNalUnit(unit);
  }

  /**
   * Whether the first units of a packet belong to the picture that is open: a delimiter would end
   * it. A stream may also stop having delimiters, and go on with whole pictures.
   */
  private goesOn(units: Uint8Array[]): boolean {
    if (!this.hasDelimiters) return false;
    return (
      this.times?.originPTS === this.openUnit?.originPTS ||
      units.some((unit) => this.isDelimiter(unit)) ||
      !units.some((unit) => this.isFirstSlice(unit))
    );
  }

  private startNextUnit(): void {
    if (!this.openUnit?.frame) return;
    this.pushOpenUnit();
    this.open();
  }

  private get isHevc(): boolean {
    return isHevcLike(this.videoTrack.codecType);
  }

  private typeOf(unit: Uint8Array): number {
    return this.isHevc ? (unit[0] & 0x7e) >> 1 : unit[0] & 0x1f;
  }

  private isDelimiter(unit: Uint8Array): boolean {
    return (
      this.typeOf(unit) === (this.isHevc ? HevcNalType.HEVC_NAL_AUD : H264NalType.H264_NAL_AUD)
    );
  }

  /** H.264 begins a slice with the number of its first block, HEVC with a flag. */
  private isFirstSlice(unit: Uint8Array): boolean {
    const type = this.typeOf(unit);
    if (this.isHevc) return type < HevcNalType.HEVC_NAL_VPS && unit[2] >= 0x80;
    const { H264_NAL_SLICE, H264_NAL_IDR_SLICE } = H264NalType;
    return (type === H264_NAL_SLICE || type === H264_NAL_IDR_SLICE) && unit[1] >= 0x80;
  }

  private takeNalUnit(data: Uint8Array): void {
    if (this.isDelimiter(data)) {
      this.hasDelimiters = true;
      this.pushOpenUnit();
      this.open();
      return;
    }
    const type = this.typeOf(data);
    const belongsToSample = this.isHevc
      ? this.takeHevcUnit(type, data)
      : this.takeH264Unit(type, data);
    if (belongsToSample) this.addToOpenUnit(type, data);
  }

  private addToOpenUnit(type: number, data: Uint8Array): void {
    const unit = this.openUnit;
    if (!unit) return;
    unit.units.push({ type, data });
    unit.size += data.length;
    const streamTimestamp = mpegTicksToMs(unit.originPTS);
    if (this.sei.length > 0) {
      unit.sei ??= { sei: [], streamTimestamp };
      unit.sei.sei.push(...this.sei);
      this.sei = [];
    }
    if (this.privNal.length > 0) {
      unit.privNal ??= { info: [], streamTimestamp };
      unit.privNal.info.push(...this.privNal);
      this.privNal = [];
    }
  }

  private takeH264Unit(type: H264NalType, data: Uint8Array): boolean {
    switch (type) {
      case H264NalType.H264_NAL_IDR_SLICE:
        this.openPicture(true);
        return true;
      case H264NalType.H264_NAL_SLICE:
        // Streams without IDR pictures send their parameter sets in front of intra pictures.
        this.openPicture((this.hasSpsInPacket || !this.hasStarted) && isIntraSlice(data));
        return true;
      case H264NalType.H264_NAL_SEI:
      case H264NalType.PRIV_NAL_MAGIC_H264:
        this.nalInspector.readH264SideData(data, type, this.sei, this.privNal);
        return true;
      case H264NalType.H264_NAL_SPS:
      case H264NalType.H264_NAL_PPS:
        if (type === H264NalType.H264_NAL_SPS) this.hasSpsInPacket = true;
        if (takeH264Set(type, data, this.paramSets.h264)) this.areParamSetsNew = true;
        return true;
      default:
        return false;
    }
  }

  private takeHevcUnit(type: HevcNalType, data: Uint8Array): boolean {
    switch (type) {
      case HevcNalType.HEVC_NAL_VPS:
      case HevcNalType.HEVC_NAL_SPS:
      case HevcNalType.HEVC_NAL_PPS: {
        const { logger, videoTrack, paramSets } = this;
        if (takeHevcSet(logger, type, data, paramSets.hevc, videoTrack.codecType)) {
          this.areParamSetsNew = true;
        }
        break;
      }
      case HevcNalType.HEVC_NAL_BLA_W_LP:
      case HevcNalType.HEVC_NAL_BLA_W_RADL:
      case HevcNalType.HEVC_NAL_BLA_N_LP:
      case HevcNalType.HEVC_NAL_IDR_W_RADL:
      case HevcNalType.HEVC_NAL_IDR_N_LP:
      case HevcNalType.HEVC_NAL_CRA_NUT:
        this.openPicture(true);
        break;
      default:
        this.nalInspector.readHevcSideData(data, type, this.sei, this.privNal);
        this.openPicture(false);
    }
    return true;
  }

  /** A unit of a picture comes: its sample is opened, unless the stream has done so. */
  private openPicture(isKey: boolean): void {
    this.updateTrack();
    if (!this.openUnit) this.open();
    if (!this.openUnit) return;
    this.openUnit.frame = true;
    if (isKey) this.openUnit.key = true;
  }

  /** Describes the track by its parameter sets, when these are new. */
  private updateTrack(): void {
    const { logger, videoTrack: track, paramSets, emitter } = this;
    if (track.decConf && !this.areParamSetsNew) return;
    if (track.decConf) {
      logger.i(TAG, "remux on paramSets update.");
      this.endDescription();
    }
    this.areParamSetsNew = false;
    const { sps, pps, vps } = this.isHevc ? paramSets.hevc : { ...paramSets.h264, vps: true };
    if (!sps || !pps || !vps) return;
    VideoTrackHelper.updateTrack(logger, track, paramSets);
    const { timeOffset } = this.pendingRemuxParams ?? {};
    emitter.emit(KEvents.VIDEO_CODEC_DETECTED, describeDetection(track, timeOffset));
    if (!track.outputRaw || !this.times) return;
    // Sets in front of a stream's first picture are in no sample.
    const sample = VideoConfig.hevDecoderConfigToSample(paramSets.hevc, this.times.pts);
    emitter.emit(KEvents.RAW_DATA, describeDecoderConfig(track, sample, this.transmuxData));
  }

  private readObus(payload: Uint8Array, times?: PesTimes): void {
    const obus = Av1ObuParser.parseOBU(payload, this.av1Context);
    if (times) this.times = times;
    if (times && obus.length > 0) this.startNextUnit();
    for (const { obu_type: type, content, data } of obus) {
      if (!this.openUnit) this.open();
      if (!this.openUnit) return;
      if (content && "seq_profile" in content) this.takeSequenceHeader(content);
      else if (content?.keyframe) this.openUnit.key = true;
      if (type === Av1ObuType.AV1_OBU_FRAME || type === Av1ObuType.AV1_OBU_FRAME_HEADER) {
        this.openUnit.frame = true;
      }
      this.addToOpenUnit(0, data);
    }
  }

  private takeSequenceHeader(header: Av1SequenceHeader): void {
    const { sequenceHeader: last, videoTrack: track } = this;
    const isNew = !last || !equalBytes(last.data, header.data);
    if (isNew && track.decConf) this.endDescription();
    this.sequenceHeader = header;
    if (isNew || !track.decConf) VideoTrackHelper.updateAV1Track(this.logger, track, header);
  }

  /** Begins a sample at the packet's times, or behind the last one where they would not ascend. */
  private open(): void {
    if (!this.times) return;
    const { originPTS, originDTS } = this.times;
    const { lastVideoDts: last, lastOriginPTS } = this;
    let dts = this.times.dts + this.clockShift;
    if (last !== undefined) {
      if (dts < last - MIN_RESTART) {
        const distance = this.videoTrack.sampleDuration || ASSUMED_SAMPLE_DURATION;
        this.clockShift += last + distance - dts;
        dts = last + distance;
      }
      dts = Math.max(dts, last + MIN_DISTANCE);
    }
    const pts = this.times.pts + dts - this.times.dts;
    this.openUnit = {
      units: [],
      size: 0,
      pts,
      dts,
      cts: pts - dts,
      originPTS,
      originDTS,
      key: false,
    };
    if (isPtsWrap(lastOriginPTS, originPTS)) {
      this.logger.i(TAG, "pts overflow last: ", lastOriginPTS, originPTS);
      this.openUnit.keyTime = true;
    }
  }

  /** Gives the open sample to the track. One that holds no picture is dropped. */
  private pushOpenUnit(): void {
    const unit = this.openUnit;
    this.openUnit = undefined;
    if (!unit?.frame) return;
    const { config, videoTrack: track } = this;
    this.hasStarted ||= unit.key && track.decConf !== undefined;
    if (!this.hasStarted) {
      this.noteLead(unit);
      return;
    }
    this.lastVideoDts = unit.dts;
    this.lastOriginPTS = unit.originPTS;

    if (config.forceKeyFrameOnDiscontinuity && !unit.key) {
      const goesOn = track.samples.length > 0 || this.isContiguous;
      if (!track.decConf || !goesOn) return;
    }
    if (config.gopRemux && unit.key && track.samples.length > 1 && this.pendingRemuxParams) {
      this.remuxTracks(false);
    }
    if (track.outputRaw) separate(unit);
    unit.id = track.samples.length;
    this.pushVideoSample(unit);
    if (!config.gopRemux && this.isVideoFull) {
      this.logger.i(TAG, "max size remux");
      this.remuxTracks(true);
    }
  }
}

function isIntraSlice(slice: Uint8Array): boolean {
  if (slice.length <= 4) return false;
  const reader = createBitReader(slice.subarray(1, 16));
  reader.readUe(); // first_mb_in_slice
  return intraSliceTypes.has(reader.readUe());
}

/** Raw samples are given away with their buffer, which must hold nothing else. */
function separate(sample: VideoSample): void {
  const bytes = new Uint8Array(sample.size);
  let at = 0;
  for (const unit of sample.units) {
    bytes.set(unit.data, at);
    unit.data = bytes.subarray(at, at + unit.data.length);
    at += unit.data.length;
  }
}
