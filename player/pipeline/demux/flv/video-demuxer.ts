import {
  CodecType,
  equalBytes,
  failureMessage,
  KEvents,
  readUint32,
  TrackType,
} from "#player/base";
import { Av1ObuParser } from "../../codecs/av1/obu.ts";
import { createParamSets } from "../../codecs/shared/param-sets.ts";
import { VideoConfig } from "../../codecs/video-config.ts";
import type { PrivNalInfo, SeiMessage, VideoSample, VideoUnit } from "../../records/samples.ts";
import { newNalInfo } from "../shared/nal-inspector.ts";
import {
  describeBuildin,
  describeDecoderConfig,
  describeDetection,
  VideoTrackHelper,
} from "../shared/video-track.ts";
import type { FlvTag } from "./tag-reader.ts";
import { TAG, TimeRepairDemuxer } from "./time-repair.ts";
import { type FlvVideoCodec, type FlvVideoTag, isEnhanced, readVideoTag } from "./video-tag.ts";

const LENGTH_SIZE = 4;

const recordNames: Readonly<Record<FlvVideoCodec, string>> = {
  [CodecType.h264]: "AVC",
  [CodecType.hevc]: "HEVC",
  [CodecType.av1]: "AV1",
};

/** What a frame tag holds. */
interface FrameContent {
  units: VideoUnit[];
  isKey: boolean;
  hasNewParamSets: boolean;
  sei: SeiMessage[];
  privNal: PrivNalInfo[];
}

/** The video half of the FLV demuxer. */
export abstract class FlvVideoDemuxer extends TimeRepairDemuxer {
  private readonly paramSets = createParamSets();
  private av1Context = Av1ObuParser.createCtx();

  protected readVideoTag({ body, timestamp }: FlvTag): void {
    if (body.length === 0) return;
    const tag = readVideoTag(body);
    if (isEnhanced(body)) this.videoTrack.enhancedFlv = true;
    if (typeof tag === "string") this.emitParsingError(tag);
    else if (tag?.content === "configuration") this.readConfiguration(tag, timestamp);
    else if (tag) this.readFrame(tag, timestamp);
  }

  private readConfiguration({ codec, data }: FlvVideoTag, timestamp: number): void {
    const { logger, emitter, config, typeSupported, videoTrack: track, paramSets } = this;
    // The track keeps the record for longer than the received data should live.
    const record = data.slice();
    if (!this.parseRecord(codec, record)) {
      this.emitParsingError(`Invalid ${recordNames[codec]}DecoderConfigurationRecord`);
      return;
    }
    const isOther = track.decConf !== undefined && !equalBytes(track.decConf, record);
    if (isOther || (codec === CodecType.h264 && track.outputRaw)) this.endDescription();
    if (codec === CodecType.h264) track.outputRaw = false;
    const isNewCodec = track.codecType !== codec;
    track.codecType = codec;
    VideoTrackHelper.onCodecDetected(logger, track, config, typeSupported, this.videoWanted);
    if (codec === CodecType.av1) {
      VideoTrackHelper.updateAV1Track(logger, track, this.av1Context.sh, record);
    } else VideoTrackHelper.updateTrack(logger, track, paramSets, record);
    track.duration = this.sourceDuration * track.inputTimescale;

    if (isNewCodec) {
      const { timeOffset } = this.pendingRemuxParams ?? {};
      const isHevc = codec === CodecType.hevc;
      emitter.emit(
        KEvents.VIDEO_CODEC_DETECTED,
        isHevc ? describeDetection(track, timeOffset) : describeBuildin(codec, timeOffset),
      );
    }
    if (!track.outputRaw) return;
    const sample = VideoConfig.hevDecoderConfigToSample(paramSets.hevc, timestamp);
    emitter.emit(KEvents.RAW_DATA, describeDecoderConfig(track, sample, this.transmuxData));
  }

  /** Takes the parameter sets of a configuration record. Answers whether it has any. */
  private parseRecord(codec: FlvVideoCodec, record: Uint8Array): boolean {
    const { logger, paramSets } = this;
    if (codec === CodecType.av1) {
      this.av1Context = Av1ObuParser.createCtx();
      if (record.length < 4) return false;
      VideoConfig.parseAV1C(logger, record, this.av1Context);
      return true;
    }
    if (codec === CodecType.hevc) {
      const hevc = VideoConfig.parseHVCC(logger, record).paramSets;
      if (hevc.sps) paramSets.hevc = hevc;
      return hevc.sps !== undefined;
    }
    try {
      const h264 = VideoConfig.parseAVCC(logger, record)?.paramSets;
      if (h264?.sps) paramSets.h264 = h264;
      return h264?.sps !== undefined;
    } catch (failure) {
      logger.i(TAG, failureMessage(failure));
      return false;
    }
  }

  /** Frames of a codec whose configuration has not come can't be decoded. */
  private readFrame({ codec, data, isKey, cts }: FlvVideoTag, timestamp: number): void {
    const { logger, videoTrack: track, paramSets } = this;
    if (track.codecType !== codec) return;
    if (isKey) this.onKeyFrame();
    if (this.lastVideoDts !== undefined) {
      this.checkTime(TrackType.VIDEO, this.lastVideoDts, timestamp);
    }
    // Raw samples are given away with their buffer, which must hold nothing else.
    const bytes = track.outputRaw ? data.slice() : data;
    const content =
      codec === CodecType.av1 ? this.readObus(bytes) : this.readNalUnits(bytes, codec, timestamp);
    if (!content) return;
    if (content.units.length > 0) {
      const offset = timestamp === this.lastVideoDts ? cts + 1 : cts;
      this.pushVideoSample(createSample(content, isKey, timestamp, offset, cts));
    }
    this.lastVideoDts = timestamp;
    if (content.hasNewParamSets) {
      logger.i(TAG, "dec param sets update.");
      VideoTrackHelper.updateTrack(logger, track, paramSets);
    }
    this.onPictureGathered();
  }

  private readObus(bytes: Uint8Array): FrameContent {
    const { logger, videoTrack: track, av1Context } = this;
    const obus = Av1ObuParser.parseOBU(bytes, av1Context);
    if (!track.decConf) VideoTrackHelper.updateAV1Track(logger, track, av1Context.sh);
    const units = obus.map(({ data }) => ({ type: 0, data }));
    return { units, isKey: false, hasNewParamSets: false, sei: [], privNal: [] };
  }

  /** Answers nothing when a unit would be larger than what is left. */
  private readNalUnits(
    bytes: Uint8Array,
    codec: FlvVideoCodec,
    timestamp: number,
  ): FrameContent | undefined {
    const { logger, paramSets, nalInspector } = this;
    const content: FrameContent = {
      units: [],
      isKey: false,
      hasNewParamSets: false,
      sei: [],
      privNal: [],
    };
    let at = 0;
    while (at < bytes.length) {
      if (bytes.length - at <= LENGTH_SIZE) {
        logger.v(TAG, "Malformed Nalu near timestamp ", timestamp, at, bytes.length);
        break;
      }
      const start = at + LENGTH_SIZE;
      const end = start + readUint32(bytes, at);
      if (end > bytes.length) {
        logger.v(TAG, "Malformed Nalus near timestamp ", timestamp, "NaluSize > DataSize!");
        return undefined;
      }
      const info = newNalInfo(bytes.subarray(start, end));
      nalInspector.inspect(info, codec, content.sei, content.privNal, paramSets);
      content.units.push({ type: info.naluType, data: info.data });
      content.isKey ||= info.keyframe;
      content.hasNewParamSets ||= info.psUpdated;
      at = end;
    }
    return content;
  }
}

/** `cts` is the composition offset as it came, `offset` the one that keeps pictures apart. */
function createSample(
  { units, isKey, sei, privNal }: FrameContent,
  isKeyTag: boolean,
  timestamp: number,
  offset: number,
  cts: number,
): VideoSample {
  const sample: VideoSample = {
    units,
    dts: timestamp,
    cts: offset,
    pts: timestamp + offset,
    originDTS: timestamp,
    originPTS: timestamp + cts,
    key: isKeyTag || isKey,
    parseTime: performance.now() / 1000,
    size: units.reduce((size, { data }) => size + data.length, 0),
  };
  if (sei.length > 0) sample.sei = { sei, streamTimestamp: timestamp };
  if (privNal.length > 0) sample.privNal = { info: privNal, streamTimestamp: timestamp };
  return sample;
}
