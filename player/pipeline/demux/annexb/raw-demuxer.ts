import {
  CodecType,
  DemuxerType,
  EngineConstants,
  ErrorDetails,
  ErrorTypes,
  KEvents,
  readUint32,
} from "#player/base";
import { createParamSets } from "../../codecs/shared/param-sets.ts";
import type { H264ParamSets, HevcParamSets } from "../../codecs/shared/records.ts";
import { H264NalType, HevcNalType } from "../../codecs/shared/unit-types.ts";
import { VideoConfig } from "../../codecs/video-config.ts";
import type { VideoSample, VideoUnit } from "../../records/samples.ts";
import type { TransmuxData } from "../../records/settings.ts";
import type { AudioTrack, VideoTrack } from "../../records/tracks.ts";
import { takeH264Set, takeHevcSet } from "../shared/in-band-sets.ts";
import { UnindexedDemuxer } from "../shared/unindexed-demuxer.ts";
import { UnitSplitter } from "../shared/unit-splitter.ts";
import {
  describeBuildin,
  describeDecoderConfig,
  describeDetection,
  VideoTrackHelper,
} from "../shared/video-track.ts";
import { H264SliceReader } from "./h264-slices.ts";
import { HevcSliceReader } from "./hevc-slices.ts";
import { PictureTimes } from "./picture-times.ts";
import type { Slice } from "./slice.ts";

const START_CODE = 1;
const { DEFAULT_TIMESCALE } = EngineConstants;
/** Pictures a second; others than these can't be meant. */
const DEFAULT_FRAME_RATE = 25;
const MIN_FRAME_RATE = 0.1;
const MAX_FRAME_RATE = 240;

/** The maker's codecs look like HEVC: only the file's name tells. */
const codecsBySuffix: Partial<Record<string, CodecType>> = {
  ".qrx3": CodecType.qrx3,
  ".qrx4": CodecType.qrx4,
  ".qrx5": CodecType.qrx5,
  ".qrx6": CodecType.qrx6,
};

/**
 * Video without a container: the byte streams of Rec. ITU-T H.264 and H.265, annex B. They carry no
 * times, so pictures are counted and shown by their order counts, at the rate of the parameter
 * sets. Silence runs under them.
 */
export class RawDemuxer extends UnindexedDemuxer {
  static readonly probeSize = 4;
  protected readonly demuxerType = DemuxerType.RAW;

  private readonly splitter = new UnitSplitter();
  private paramSets = createParamSets();
  private h264Slices = new H264SliceReader(this.logger, this.paramSets.h264);
  private hevcSlices = new HevcSliceReader(this.logger, this.paramSets.hevc);
  /** The parameter sets changed since pictures were put out. */
  private setsChanged = false;
  /** The next picture comes with parameter sets in front. */
  private isSetUp = false;
  private isUnknownReported = false;

  /** The picture whose slices are coming in. */
  private picture: VideoSample | undefined;
  /** What goes in front of the next picture. */
  private nextUnits: VideoUnit[] = [];
  private readonly times = new PictureTimes(DEFAULT_TIMESCALE / DEFAULT_FRAME_RATE);

  static probe(bytes: Uint8Array): boolean {
    return bytes.length > RawDemuxer.probeSize && readUint32(bytes) === START_CODE;
  }

  override resetInitSegment(transmuxData: TransmuxData): void {
    this.initTracks(transmuxData.duration || undefined);
    super.resetInitSegment(transmuxData);
    this.splitter.reset();
    this.setsChanged = false;
    this.isSetUp = false;
    this.isUnknownReported = false;
    this.picture = undefined;
    this.nextUnits = [];
    this.times.reset();
    this.listedPictures = 0;
  }

  protected take(data: Uint8Array, fragEnd: boolean): void {
    const { rest, units } = this.splitter.split(data);
    if (rest) this.takeUnit(rest);
    for (const unit of units) this.takeUnit(unit);
    if (fragEnd) this.endData();
    else if (this.isVideoFull && !this.config.gopRemux) {
      this.times.settle();
      super.remuxTracks(false);
    }
  }

  protected override remuxTracks(flush: boolean): void {
    this.closePicture();
    this.times.settle();
    super.remuxTracks(flush);
  }

  protected override fillSilentAudio(audio: AudioTrack, video: VideoTrack): void {
    this.addSilence(audio, video);
  }

  private endData(): void {
    const unit = this.splitter.end();
    this.splitter.reset();
    if (unit) this.takeUnit(unit);
    if (this.videoTrack.codecType === CodecType.unknown) this.emitUnsupported("unsupport codec");
    this.flush();
    const { largestPts, duration: last } = this.times;
    const duration = (largestPts + last) / this.videoTrack.inputTimescale;
    this.emitter.emit(KEvents.METADATA, { duration });
  }

  private takeUnit(unit: Uint8Array): void {
    const { videoTrack: track } = this;
    if (track.codecType === CodecType.unknown) track.codecType = this.detectCodec(unit);
    if (track.codecType === CodecType.h264) this.takeH264Unit(unit);
    else if (track.codecType !== CodecType.unknown) this.takeHevcUnit(unit);
  }

  private detectCodec(unit: Uint8Array): CodecType {
    const h264Type = unit[0] & 0x1f;
    const hevcType = (unit[0] & 0x7e) >> 1;
    // Pictures of each codec may look like parameter sets of the other.
    const isHevcHeader = layerOf(unit) === 0;
    const isH264 =
      !isHevcHeader && h264Type >= H264NalType.H264_NAL_SPS && h264Type <= H264NalType.H264_NAL_AUD;
    const isHevcSet = hevcType >= HevcNalType.HEVC_NAL_VPS && hevcType <= HevcNalType.HEVC_NAL_AUD;
    const isHevcSei =
      hevcType === HevcNalType.HEVC_NAL_SEI_PREFIX || hevcType === HevcNalType.HEVC_NAL_SEI_SUFFIX;
    const isHevc = isHevcHeader && (isHevcSet || isHevcSei);
    if (!isH264 && !isHevc) {
      this.reportUnknown();
      return CodecType.unknown;
    }
    this.paramSets = createParamSets();
    this.h264Slices = new H264SliceReader(this.logger, this.paramSets.h264);
    this.hevcSlices = new HevcSliceReader(this.logger, this.paramSets.hevc);
    if (!isH264) return codecsBySuffix[this.transmuxData?.suffix ?? ""] ?? CodecType.hevc;
    this.emitter.emit(KEvents.VIDEO_CODEC_DETECTED, describeBuildin(CodecType.h264));
    return CodecType.h264;
  }

  /** Not fatal: many a stream begins with side data, which does not tell the codec. */
  private reportUnknown(): void {
    if (this.isUnknownReported) return;
    this.isUnknownReported = true;
    this.emitUnsupported("unsupport codec", false);
  }

  private emitUnsupported(reason: string, fatal = true): void {
    this.emitError(ErrorTypes.MUX_ERROR, ErrorDetails.REMUX_ERROR, reason, fatal);
  }

  private takeH264Unit(unit: Uint8Array): void {
    const { logger, videoTrack, config, typeSupported, videoWanted } = this;
    const type = unit[0] & 0x1f;
    switch (type) {
      case H264NalType.H264_NAL_SLICE:
      case H264NalType.H264_NAL_IDR_SLICE:
        // A recording may be cut anywhere: its first pictures then have no parameter sets.
        if (!hasSets(this.paramSets.h264)) break;
        this.addSlice(unit, type, this.h264Slices.read(unit));
        break;
      case H264NalType.H264_NAL_SPS:
        VideoTrackHelper.onAVCDetected(logger, videoTrack, config, typeSupported, videoWanted);
        this.renewSetUp(takeH264Set(type, unit, this.paramSets.h264));
        break;
      case H264NalType.H264_NAL_PPS:
        this.renewSetUp(takeH264Set(type, unit, this.paramSets.h264));
    }
  }

  private takeHevcUnit(unit: Uint8Array): void {
    const type: HevcNalType = (unit[0] & 0x7e) >> 1;
    if (layerOf(unit) > 0) return;
    if (type <= HevcNalType.HEVC_NAL_RASL_R || isRandomAccess(type)) {
      if (!hasSets(this.paramSets.hevc)) return;
      this.addSlice(unit, type, this.hevcSlices.read(unit, type));
      return;
    }
    switch (type) {
      case HevcNalType.HEVC_NAL_SEI_PREFIX:
      case HevcNalType.HEVC_NAL_SEI_SUFFIX:
        this.takeHevcSei(unit, type);
        break;
      case HevcNalType.HEVC_NAL_VPS:
      case HevcNalType.HEVC_NAL_SPS:
      case HevcNalType.HEVC_NAL_PPS:
        this.takeHevcSet(unit, type);
    }
  }

  private takeHevcSei(unit: Uint8Array, type: HevcNalType): void {
    if (this.videoTrack.decConf) {
      this.closePicture();
      this.nextUnits.push(this.toUnit(unit, HevcNalType.HEVC_NAL_SEI_PREFIX));
    } else {
      this.paramSets.hevc.seiList ??= [];
      this.paramSets.hevc.seiList.push({ type, data: unit.slice() });
    }
  }

  private takeHevcSet(unit: Uint8Array, type: HevcNalType): void {
    const { logger, videoTrack: track, config, typeSupported, videoWanted } = this;
    const isNew = takeHevcSet(logger, type, unit, this.paramSets.hevc, track.codecType);
    const isRefused =
      type === HevcNalType.HEVC_NAL_SPS &&
      !VideoTrackHelper.onCodecDetected(logger, track, config, typeSupported, videoWanted);
    if (isRefused) this.emitUnsupported("unsupport codec hevc");
    else this.renewSetUp(isNew);
  }

  /** Parameter sets came, which may be the same again: they end a group of pictures. */
  private renewSetUp(isNew: boolean): void {
    if (this.videoTrack.decConf) {
      this.setsChanged ||= isNew;
      // What was coded with other sets can't wait.
      this.remuxTracks(this.setsChanged);
    }
    this.isSetUp = false;
  }

  private addSlice(unit: Uint8Array, type: number, slice: Slice | undefined): void {
    if (!slice) return;
    if (slice.startsPicture || !this.picture) {
      this.closePicture();
      if (slice.startsGroup) {
        if (this.videoTrack.decConf) this.remuxTracks(false);
        this.times.startGroup();
      }
      if (!this.isSetUp) this.setUpTrack();
      this.picture = this.openPicture(slice);
    }
    const { picture } = this;
    picture.units.push(this.toUnit(unit, type));
    picture.size += unit.length;
  }

  /** Software decoders are given the buffers of units, so those must hold nothing else. */
  private toUnit(unit: Uint8Array, type: number): VideoUnit {
    return { type, data: this.videoTrack.outputRaw ? unit.slice() : unit };
  }

  private setUpTrack(): void {
    const { logger, videoTrack: track, paramSets } = this;
    if (this.setsChanged) this.renewInitSegment();
    VideoTrackHelper.updateTrack(logger, track, paramSets);
    if (!track.decConf) return;
    this.isSetUp = true;
    if (!(track.fps >= MIN_FRAME_RATE && track.fps <= MAX_FRAME_RATE)) {
      track.fps = DEFAULT_FRAME_RATE;
    }
    this.times.duration = track.inputTimescale / track.fps;
    track.sampleDuration = Math.floor(this.times.duration);
    if (track.codecType === CodecType.h264) {
      this.nextUnits.push(...VideoConfig.avcDecoderConfigToNalu(paramSets.h264));
      return;
    }
    this.emitter.emit(KEvents.VIDEO_CODEC_DETECTED, describeDetection(track));
    if (!track.outputRaw) return;
    const sample = VideoConfig.hevDecoderConfigToSample(paramSets.hevc, this.times.next);
    this.emitter.emit(KEvents.RAW_DATA, describeDecoderConfig(track, sample, this.transmuxData));
  }

  private openPicture(slice: Slice): VideoSample {
    const units = this.nextUnits;
    this.nextUnits = [];
    const size = units.reduce((total, { data }) => total + data.length, 0);
    const times = { dts: 0, pts: 0, originDTS: 0, originPTS: 0, cts: 0 };
    const picture = { ...times, units, size, key: slice.key, poc: slice.poc };
    this.times.add(picture, slice);
    return picture;
  }

  private closePicture(): void {
    if (this.picture) this.pushVideoSample(this.picture);
    this.picture = undefined;
  }
}

/** The `nuh_layer_id` of an HEVC unit. */
function layerOf(unit: Uint8Array): number {
  return ((unit[0] & 1) << 5) | (unit[1] >> 3);
}

function hasSets({ spsList, ppsList }: H264ParamSets | HevcParamSets): boolean {
  return spsList.length > 0 && ppsList.length > 0;
}

function isRandomAccess(type: HevcNalType): boolean {
  return type >= HevcNalType.HEVC_NAL_BLA_W_LP && type <= HevcNalType.HEVC_NAL_CRA_NUT;
}
