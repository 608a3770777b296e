import type { Logger } from "#logging";
import {
  CodecType,
  Decoder,
  exposesCodecInfo,
  isHevcLike,
  isVvcLike,
  RawDataType,
} from "#player/base";
import type {
  Av1SequenceHeader,
  H264ParamSets,
  HevcParamSets,
  TrackParamSets,
  VvcParamSets,
} from "../../codecs/shared/records.ts";
import { VideoConfig } from "../../codecs/video-config.ts";
import type { RawDecoderConfigPayload, VideoCodecDetectedPayload } from "../../records/payloads.ts";
import { samplesToSeconds, type VideoSample } from "../../records/samples.ts";
import type { RemuxConfig, TransmuxData, TypeSupported } from "../../records/settings.ts";
import type { VideoTrack } from "../../records/tracks.ts";

const TAG = "video-track-helper";

/*
 * A codec was met: the first five decide whether the track takes part (`active`, also the answer)
 * and whether it is decoded in software (`outputRaw`). `enabled` is the demuxer's `videoWanted`,
 * where only false disables.
 */

function onAVCDetected(
  logger: Logger,
  track: VideoTrack,
  _config: RemuxConfig,
  _typeSupported: TypeSupported,
  enabled: boolean | undefined,
): boolean {
  logger.i(TAG, `detected avc. enabled: ${enabled}`);
  track.active = enabled !== false;
  return track.active;
}

function onHEVCDetected(
  logger: Logger,
  track: VideoTrack,
  config: RemuxConfig,
  { hevc }: TypeSupported,
  enabled: boolean | undefined,
): boolean {
  const { wasmDecoderEnabled, preferDecoder } = config;
  logger.i(TAG, `detected hevc: ${hevc} wasm: ${wasmDecoderEnabled} enabled: ${enabled}`);
  track.active = enabled !== false && (wasmDecoderEnabled === true || hevc === true);
  if (track.active) track.outputRaw = !hevc || preferDecoder === Decoder.wasm;
  else logger.i(TAG, `HEVC found, disabled. wasmDec:${wasmDecoderEnabled}`);
  return track.active;
}

/** The maker's HEVC-like codecs. */
function onQRXDetected(
  logger: Logger,
  track: VideoTrack,
  config: RemuxConfig,
  enabled: boolean | undefined,
): boolean {
  return decideSoftwareOnly(logger, track, config, enabled, "qrx");
}

/** The VVC-like codecs. */
function onVVCDetected(
  logger: Logger,
  track: VideoTrack,
  config: RemuxConfig,
  enabled: boolean | undefined,
): boolean {
  return decideSoftwareOnly(logger, track, config, enabled, "vvc");
}

/** For codecs that no browser decodes. */
function decideSoftwareOnly(
  logger: Logger,
  track: VideoTrack,
  { wasmDecoderEnabled }: RemuxConfig,
  enabled: boolean | undefined,
  name: string,
): boolean {
  logger.i(TAG, `detected ${name} wasm: ${wasmDecoderEnabled} enabled: ${enabled}`);
  track.active = enabled !== false && wasmDecoderEnabled === true;
  if (enabled !== false) track.outputRaw = track.active;
  if (!track.active) {
    logger.i(TAG, `${name.toUpperCase()} found, disabled. wasmDec:${wasmDecoderEnabled}`);
  }
  return track.active;
}

function onAV1Detected(
  logger: Logger,
  track: VideoTrack,
  _config: RemuxConfig,
  { av1 }: TypeSupported,
  enabled: boolean | undefined,
): boolean {
  logger.i(TAG, `detected av1: ${av1} enabled: ${enabled}`);
  track.active = enabled !== false && av1 === true;
  if (track.active) track.outputRaw = false;
  else logger.i(TAG, "AV1 found, disabled.");
  return track.active;
}

/** Decides by the track's `codecType`. */
function onCodecDetected(
  logger: Logger,
  track: VideoTrack,
  config: RemuxConfig,
  typeSupported: TypeSupported,
  enabled: boolean | undefined,
): boolean {
  const { codecType } = track;
  if (isVvcLike(codecType)) return onVVCDetected(logger, track, config, enabled);
  if (codecType === CodecType.hevc) {
    return onHEVCDetected(logger, track, config, typeSupported, enabled);
  }
  if (isHevcLike(codecType)) return onQRXDetected(logger, track, config, enabled);
  if (codecType === CodecType.av1) {
    return onAV1Detected(logger, track, config, typeSupported, enabled);
  }
  return onAVCDetected(logger, track, config, typeSupported, enabled);
}

/*
 * The rest copies what the parameter sets say about the picture into the track. `record` is the
 * container's decoder configuration record, when there is one.
 */

/** By the names that most sets use. */
type PictureInfo = Pick<
  Av1SequenceHeader,
  | "width"
  | "height"
  | "codec"
  | "profile_string"
  | "level_string"
  | "chroma_format_string"
  | "bit_depth_luma"
  | "color_info"
>;

/** What the sets of all codecs tell. */
function takePictureInfo(track: VideoTrack, info: PictureInfo): void {
  track.codedWidth = info.width;
  track.codedHeight = info.height;
  track.codec = info.codec;
  track.profile = info.profile_string;
  track.level = info.level_string;
  track.chromaFormat = info.chroma_format_string;
  track.bitDepth = info.bit_depth_luma;
  track.colorInfo = info.color_info;
}

function updateAVCTrack(
  logger: Logger,
  track: VideoTrack,
  paramSets: H264ParamSets,
  record?: Uint8Array,
): void {
  const { sps } = paramSets;
  if (!sps) return;
  takePictureInfo(track, { ...sps, ...sps.codec_size });
  track.sar = { ...sps.sar };
  track.cfr = sps.frame_rate.fixed;
  if (sps.frame_rate.fps > 0) track.fps = sps.frame_rate.fps;
  track.dpb = VideoConfig.getDPB264(paramSets);
  if (track.cfr) setSampleDuration(track);
  track.decConf = record ?? VideoConfig.generateAVCC(logger, paramSets);
}

function updateHEVCTrack(
  logger: Logger,
  track: VideoTrack,
  paramSets: HevcParamSets,
  record?: Uint8Array,
): void {
  const { sps, vps } = paramSets;
  if (!sps) return;
  takePictureInfo(track, sps);
  track.profile ||= vps?.ptl.general_ptl.profile_string ?? "";
  track.level ||= vps?.ptl.general_ptl.level_string ?? "";
  track.sar = { ...sps.sar };
  track.fps = sps.fps || vps?.fps || track.fps;
  track.dpb = VideoConfig.getDPBHEVC(paramSets);
  setSampleDuration(track);
  track.decConf = record ?? VideoConfig.generateHVCC(logger, paramSets);
}

function updateVVCTrack(
  _logger: Logger,
  track: VideoTrack,
  { sps }: VvcParamSets,
  record?: Uint8Array,
): void {
  if (!sps) return;
  if (exposesCodecInfo(track.codecType)) {
    takePictureInfo(track, { ...sps, bit_depth_luma: sps.bitdepth });
    if (sps.fps) track.fps = sps.fps;
  }
  track.decConf = record;
}

/** Updates with the sets of the track's own codec, AV1 apart. */
function updateTrack(
  logger: Logger,
  track: VideoTrack,
  paramSets: TrackParamSets,
  record?: Uint8Array,
): void {
  if (isVvcLike(track.codecType)) updateVVCTrack(logger, track, paramSets.vvc, record);
  else if (isHevcLike(track.codecType)) updateHEVCTrack(logger, track, paramSets.hevc, record);
  else updateAVCTrack(logger, track, paramSets.h264, record);
}

function updateAV1Track(
  logger: Logger,
  track: VideoTrack,
  header: Av1SequenceHeader | undefined,
  record?: Uint8Array,
): void {
  if (!header) return;
  takePictureInfo(track, header);
  track.dpb = VideoConfig.getDPBLenAV1();
  track.decConf = record ?? VideoConfig.generateAV1C(logger, header);
}

function setSampleDuration(track: VideoTrack): void {
  if (track.fps) track.sampleDuration = Math.floor(track.inputTimescale / track.fps);
}

/** What to do with a video codec, and what its parameter sets say about the picture. */
export const VideoTrackHelper = {
  onAVCDetected,
  onHEVCDetected,
  onQRXDetected,
  onVVCDetected,
  onAV1Detected,
  onCodecDetected,
  updateAVCTrack,
  updateHEVCTrack,
  updateVVCTrack,
  updateAV1Track,
  updateTrack,
};

/** How the track is decoded, as `VIDEO_CODEC_DETECTED` tells it. `timeOffset` is of the push. */
export function describeDetection(track: VideoTrack, timeOffset = 0): VideoCodecDetectedPayload {
  return {
    codecType: track.codecType,
    enabled: track.active === true,
    decoder: track.outputRaw ? Decoder.wasm : Decoder.buildin,
    bitDepth: track.bitDepth,
    timeOffset,
  };
}

/** The same for a codec that every browser decodes. */
export function describeBuildin(codecType: CodecType, timeOffset = 0): VideoCodecDetectedPayload {
  return { enabled: true, decoder: Decoder.buildin, codecType, timeOffset };
}

/** The same for pictures that nobody here can decode. */
export function describeUnsupported(timeOffset = 0): VideoCodecDetectedPayload {
  const { unsupported: decoder } = Decoder;
  return { enabled: false, decoder, codecType: CodecType.unknown, timeOffset };
}

/** What sets up a software decoder for the track, as `RAW_DATA` tells it. */
export function describeDecoderConfig(
  track: VideoTrack,
  sample: VideoSample,
  extra: TransmuxData | undefined,
): RawDecoderConfigPayload {
  const samples = samplesToSeconds([sample], track.inputTimescale);
  return { type: RawDataType.decoderConfig, samples, extra };
}
