import {
  CodecType,
  ErrorDetails,
  ErrorTypes,
  isHevcLike,
  isVvcLike,
  KEvents,
  raiseError,
  readUint32,
  timescaleToMs,
} from "#player/base";
import { Av1ObuParser } from "../../codecs/av1/obu.ts";
import { createParamSets } from "../../codecs/shared/param-sets.ts";
import type { Av1ObuContext, NalEntry } from "../../codecs/shared/records.ts";
import { VideoConfig } from "../../codecs/video-config.ts";
import type { PrivNalInfo, SeiMessage, VideoSample, VideoUnit } from "../../records/samples.ts";
import type { VideoTrack } from "../../records/tracks.ts";
import { type NalInspector, newNalInfo } from "../shared/nal-inspector.ts";
import {
  describeBuildin,
  describeDecoderConfig,
  describeDetection,
  describeUnsupported,
  VideoTrackHelper,
} from "../shared/video-track.ts";
import { Mp4BoxReader } from "./box-reader.ts";
import { type LoadedBox, readOptional } from "./boxes.ts";
import { takeBitrates } from "./codec-boxes.ts";
import { type CodecContext, TAG } from "./codec-context.ts";
import type { Mp4SampleRef, Mp4SampleTable } from "./sample-table.ts";

/** Bytes of a VisualSampleEntry in front of its boxes. */
const ENTRY_HEAD_SIZE = 78;
/** Of the length in front of each NAL unit. */
const LENGTH_SIZE = 4;
/** Nominal duration of VVC-like samples while the film's length is not known. */
const DEFAULT_SAMPLE_DURATION = 3003;

const sampleEntries: ReadonlySet<string> = new Set([
  "avc1",
  "hev1",
  "hvc1",
  "qrx3",
  "qrx4",
  "qrx5",
  "qrx6",
  "av01",
  "encv",
  "bvc2",
  "qrx7",
  "vvc1",
]);

/** By the names of sample entries and configuration boxes. */
const codecTypes: Readonly<Record<string, CodecType | undefined>> = {
  hev1: CodecType.hevc,
  hvc1: CodecType.hevc,
  qrx3: CodecType.qrx3,
  qrx4: CodecType.qrx4,
  qrx5: CodecType.qrx5,
  qrx6: CodecType.qrx6,
  qrLC: CodecType.qrx30,
  bv2C: CodecType.bvc2,
  vvcC: CodecType.vvc,
};

/** Those of its relatives that don't write their record as VVC does. */
const ownRecordParsers: { [Codec in CodecType]?: typeof VideoConfig.parseVvcC } = {
  [CodecType.qrx30]: VideoConfig.parseQrLC,
  [CodecType.bvc2]: VideoConfig.parseBV2C,
};

/** Reads how the pictures of an MP4 are coded, and the pictures themselves. */
export class Mp4VideoCodec {
  /** A configuration record came without complete parameter sets. */
  lacksParamSets = false;
  /** Of the movie, in seconds. */
  movieDuration = Number.POSITIVE_INFINITY;

  /** Listed by the movie itself. */
  private sampleCount = 0;
  /** Of the film that was described last. */
  isSupported = true;
  private readonly paramSets = createParamSets();
  private av1Context: Av1ObuContext | undefined;
  /** The parameter sets of each description, where a film that was joined has several. */
  private describedSets: NalEntry[][] = [];

  constructor(
    private readonly context: CodecContext,
    private readonly track: VideoTrack,
    private readonly inspector: NalInspector,
  ) {}

  isKnownEntry({ name }: { name: string }): boolean {
    return sampleEntries.has(name);
  }

  /** Takes the track's codec from its sample entries; without a table there is no such track. */
  readDescription(table: Mp4SampleTable | undefined): void {
    const { logger, emitter, timeOffset } = this.context;
    const entries = table?.description.filter((entry) => this.isKnownEntry(entry)) ?? [];
    if (table) logger.i(TAG, `parse video desc: ${table.description.at(0)?.name}`);
    if (table && entries.length === 0) logger.i(TAG, "video codec unsupported");
    this.isSupported = entries.length > 0;
    this.sampleCount = table?.length ?? 0;
    this.describedSets = [];
    for (const entry of table?.description ?? []) {
      if (table && this.isKnownEntry(entry)) this.readSampleEntry(entry, table);
      this.describedSets.push(this.listSets());
    }
    if (table && this.isSupported) return;
    this.track.active = false;
    if (table) emitter.emit(KEvents.VIDEO_CODEC_DETECTED, describeUnsupported(timeOffset));
  }

  /** Decides again whether the track takes part, after a reset, which only knows what is wanted. */
  limitTrack(): void {
    if (!this.isSupported) this.track.active = false;
    else if (this.track.codecType !== CodecType.unknown) this.detect(this.track.codecType);
  }

  private readSampleEntry(entry: LoadedBox, table: Mp4SampleTable): void {
    const { track } = this;
    for (const box of Mp4BoxReader.readBoxes(entry.data.subarray(ENTRY_HEAD_SIZE))) {
      switch (box.name) {
        case "avcC":
          this.readAvcC(box.data.slice(), table);
          break;
        case "hvcC":
          this.readHvcC(box.data.slice(), entry.name, table);
          break;
        case "av1C":
          this.readAv1C(box.data.slice(), table);
          break;
        case "vvcC":
        case "bv2C":
        case "qrLC":
          this.readVvcC(box.data.slice(), codecTypes[box.name] ?? CodecType.vvc, table);
          break;
        case "btrt":
          readOptional(this.context.logger, box, () => takeBitrates(track, box));
          break;
        case "pasp": {
          const aspect = readOptional(this.context.logger, box, () => Mp4BoxReader.pasp(box));
          const isSquare = track.sar.width === track.sar.height;
          if (!aspect || !isSquare || !aspect.hSpacing || !aspect.vSpacing) break;
          track.sar = { width: aspect.hSpacing, height: aspect.vSpacing };
        }
      }
    }
  }

  /** `code` is the byte of the record that ends with the size of unit lengths, less one. */
  private checkLengthSize(code: number): void {
    if ((code & 3) + 1 === LENGTH_SIZE) return;
    this.context.logger.i(TAG, "length size unsupported: ", (code & 3) + 1);
    this.isSupported = false;
  }

  private readAvcC(record: Uint8Array, table: Mp4SampleTable): void {
    const { logger, emitter, timeOffset } = this.context;
    this.checkLengthSize(record[4]);
    this.detect(CodecType.h264);
    this.track.outputRaw = false;
    const sets = VideoConfig.parseAVCC(logger, record)?.paramSets;
    if (sets && VideoConfig.isParamSetsReady(sets)) {
      this.paramSets.h264 = sets;
      this.updateTrack(record);
    } else this.noteMissingSets("parse avcc no sps/pps.");
    this.takeFrameRate(table);
    emitter.emit(KEvents.VIDEO_CODEC_DETECTED, describeBuildin(CodecType.h264, timeOffset));
  }

  private readHvcC(record: Uint8Array, entryName: string, table: Mp4SampleTable): void {
    const { logger } = this.context;
    const { track } = this;
    // An encrypted entry does not say which codec it is.
    const known = isHevcLike(track.codecType) ? track.codecType : CodecType.hevc;
    this.detect(codecTypes[entryName] ?? known);
    logger.i(TAG, "parse hvcc");
    // The maker's codecs leave this part of the record open.
    if (track.codecType === CodecType.hevc) this.checkLengthSize(record[21]);
    const { paramSets: sets } = VideoConfig.parseHVCC(logger, record, track.codecType);
    if (VideoConfig.isParamSetsReady(sets)) {
      this.paramSets.hevc = sets;
      this.updateTrack(record);
      if (track.outputRaw && entryName === "encv") this.refuseProtected();
      else if (track.outputRaw) this.putOutConfig(VideoConfig.hevDecoderConfigToSample(sets, 0));
    } else this.noteMissingSets("parse hvcc no vps/sps/pps.");
    this.takeFrameRate(table);
  }

  private readVvcC(record: Uint8Array, codecType: CodecType, table: Mp4SampleTable): void {
    const { logger } = this.context;
    this.detect(codecType);
    logger.i(TAG, "parse vvcC");
    const parse = ownRecordParsers[codecType] ?? VideoConfig.parseVvcC;
    const { paramSets: sets } = parse(logger, record);
    if (VideoConfig.isParamSetsReady(sets)) {
      this.paramSets.vvc = sets;
      this.updateTrack(record);
      if (this.track.outputRaw) this.putOutConfig(VideoConfig.vvcDecoderConfigToSample(sets, 0));
    } else this.noteMissingSets("parse vvcc no vps/sps/pps.");
    this.takeFrameRate(table);
  }

  private readAv1C(record: Uint8Array, table: Mp4SampleTable): void {
    const { logger, emitter } = this.context;
    this.detect(CodecType.av1);
    this.av1Context = Av1ObuParser.createCtx();
    if (record.length < 4) {
      const reason = "Invalid AV1DecoderConfigurationRecord";
      raiseError(emitter, ErrorTypes.MUX_ERROR, ErrorDetails.PARSING_ERROR, reason);
    } else {
      const { sh } = VideoConfig.parseAV1C(logger, record, this.av1Context);
      VideoTrackHelper.updateAV1Track(logger, this.track, sh, record);
    }
    this.takeFrameRate(table);
  }

  /** Only the browser's own decoders get the keys of protected films. */
  private refuseProtected(): void {
    const reason = `protected ${this.track.codecType} can't be decoded by this browser`;
    raiseError(
      this.context.emitter,
      ErrorTypes.DECODER_ERROR,
      ErrorDetails.DECODER_UNSUPPORTED,
      reason,
    );
  }

  private detect(codecType: CodecType): void {
    const { logger, config, typeSupported, videoWanted } = this.context;
    this.track.codecType = codecType;
    VideoTrackHelper.onCodecDetected(logger, this.track, config, typeSupported, videoWanted);
  }

  private noteMissingSets(message: string): void {
    this.context.logger.i(TAG, message);
    this.lacksParamSets = true;
  }

  private putOutConfig(sample: VideoSample): void {
    const { emitter, transmuxData } = this.context;
    emitter.emit(KEvents.RAW_DATA, describeDecoderConfig(this.track, sample, transmuxData));
  }

  /** `record` holds the sets, unless they came between the pictures. */
  private updateTrack(record?: Uint8Array): void {
    const { logger, emitter, timeOffset } = this.context;
    const { track, movieDuration } = this;
    VideoTrackHelper.updateTrack(logger, track, this.paramSets, record);
    if (isVvcLike(track.codecType)) {
      const perSample = Math.round((movieDuration * track.inputTimescale) / this.sampleCount);
      track.sampleDuration = Number.isFinite(perSample) ? perSample : DEFAULT_SAMPLE_DURATION;
      track.duration = movieDuration;
    }
    emitter.emit(KEvents.VIDEO_CODEC_DETECTED, describeDetection(track, timeOffset));
  }

  /** Of the sample table, where the parameter sets give no constant one. */
  private takeFrameRate({ fps }: Mp4SampleTable): void {
    const { track } = this;
    if (track.fps && track.cfr !== false) return;
    if (Number.isFinite(fps) && fps > 0) track.fps = fps;
  }

  /** Nothing for a sample without a single unit. */
  readSample(bytes: Uint8Array, place: Mp4SampleRef): VideoSample | undefined {
    const seiList: SeiMessage[] = [];
    const privNalList: PrivNalInfo[] = [];
    const { units, key } =
      this.track.codecType === CodecType.av1
        ? this.readObus(bytes)
        : this.readNals(bytes, seiList, privNalList);
    if (units.length === 0) return undefined;

    const { dts, cts, duration, auxiliaryInfo, description } = place;
    if (key && description !== undefined && !auxiliaryInfo) {
      // Copies: raw units are given away.
      const sets = this.describedSets[description - 1] ?? [];
      units.unshift(...sets.map(({ type, data }) => ({ type, data: data.slice() })));
    }
    const pts = dts + cts;
    const sample: VideoSample = {
      units,
      dts,
      cts,
      pts,
      originDTS: dts,
      originPTS: pts,
      key,
      duration,
      auxiliaryInfo,
      size: units.reduce((size, { data }) => size + data.length, 0),
    };
    const streamTimestamp = timescaleToMs(pts, this.track.inputTimescale);
    if (seiList.length > 0) sample.sei = { sei: seiList, streamTimestamp };
    if (privNalList.length > 0) sample.privNal = { info: privNalList, streamTimestamp };
    return sample;
  }

  private readObus(bytes: Uint8Array): { units: VideoUnit[]; key: boolean } {
    this.av1Context ??= Av1ObuParser.createCtx();
    const units: VideoUnit[] = [];
    let key = false;
    for (const { data, content } of Av1ObuParser.parseOBU(bytes, this.av1Context)) {
      units.push({ type: 0, data });
      if (!content) continue;
      if ("keyframe" in content) key ||= content.keyframe;
      else VideoTrackHelper.updateAV1Track(this.context.logger, this.track, content);
    }
    return { units, key };
  }

  private readNals(
    bytes: Uint8Array,
    seiList: SeiMessage[],
    privNalList: PrivNalInfo[],
  ): { units: VideoUnit[]; key: boolean } {
    const { codecType } = this.track;
    const hasLayers = isVvcLike(codecType);
    const units: VideoUnit[] = [];
    let key = false;
    let hasNewSets = false;
    for (let at = 0; at + LENGTH_SIZE <= bytes.length; ) {
      const length = readUint32(bytes, at);
      const start = at + LENGTH_SIZE;
      if (start + length > bytes.length) {
        this.context.logger.w(TAG, "nalu size error. ", length, bytes.length);
        break;
      }
      at = start + length;
      if (length === 0) continue;
      const info = newNalInfo(bytes.subarray(start, at));
      this.inspector.inspect(info, codecType, seiList, privNalList, this.paramSets);
      key ||= info.keyframe;
      hasNewSets ||= info.psUpdated;
      const unit: VideoUnit = { type: info.naluType, data: info.data };
      if (hasLayers) unit.temporalId = info.temporalId;
      units.push(unit);
    }
    if (hasNewSets && this.hasSets()) {
      this.context.logger.i(TAG, "dec param sets update.");
      this.updateTrack();
    }
    return { units, key };
  }

  /** The current ones, as units. */
  private listSets(): NalEntry[] {
    const { codecType } = this.track;
    const { h264, hevc, vvc } = this.paramSets;
    if (codecType === CodecType.av1) return [];
    if (isVvcLike(codecType)) return VideoConfig.vvcDecoderConfigToNalu(vvc);
    return isHevcLike(codecType)
      ? VideoConfig.hevDecoderConfigToNalu(hevc)
      : VideoConfig.avcDecoderConfigToNalu(h264);
  }

  private hasSets(): boolean {
    const { codecType } = this.track;
    const { h264, hevc, vvc } = this.paramSets;
    if (isVvcLike(codecType)) return VideoConfig.isParamSetsReady(vvc);
    return VideoConfig.isParamSetsReady(isHevcLike(codecType) ? hevc : h264);
  }
}
