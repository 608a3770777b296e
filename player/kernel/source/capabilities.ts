import type { CodecType, MediaBox, VideoDefinition } from "#player/base";
import type { TypeSupported } from "#player/pipeline";
import type { Level } from "./level.ts";
import type { CodecCompatibility } from "./media-desc.ts";

/** What this browser can play. Answers that can't change are found once for each page. */
export declare const MediaCapabilities: {
  isMSEAvailable(): boolean;
  /** Media-source playback works, at least for H.264. */
  isMSECodecCapabilityNormal(): boolean;
  isSupported(codec?: CodecType): boolean;
  isMSECodecSupported(codec?: CodecType, definition?: VideoDefinition, hdr?: boolean): boolean;
  isVideoCodecSupported(codec?: CodecType, definition?: VideoDefinition, hdr?: boolean): boolean;
  isVideoBoxSupported(box?: MediaBox): boolean;
  isVideoCodecStrSupportedInMp4(codecs: string, kind?: string): boolean;
  isMSECodecStrSupportedInMp4(codecs: string, kind?: string): boolean;
  isMSECodecStrSupported(mime: string): boolean;
  isWebRTCSupported(): boolean;
  /** Source buffers can go on with another codec. */
  isChangeTypeSupported(): boolean;
  getVideoCodecCompatibilityByCodec(
    codec: CodecType,
    definition?: VideoDefinition,
    hdr?: boolean,
  ): CodecCompatibility;
  getPlayTestDefinition(
    level: Pick<Level, "width" | "height" | "qualityType">,
  ): Exclude<VideoDefinition, "unknown">;
  readonly isSupportSimd: boolean;
  readonly isSupportThreads: boolean;
  readonly wasmSmooth: boolean;
  readonly isSupportHW: boolean;
  /** Whether the element really decoded HEVC; absent while nobody has tried. */
  playHEVCTest: Record<"fhd" | "4k", boolean> | undefined;
  readonly TYPE_SUPPORTED: Readonly<TypeSupported>;
};
