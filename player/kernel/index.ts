/**
 * Plays remote films, streams and live feeds in a media element.
 *
 *   a source -> source/ -> descriptions with levels -> a core (core/) -> the element
 *
 * `kernel` is what callers see. It makes the context (`context/`), which owns what all parts share,
 * with their common state in `context.stat` (`context/kernel-stat.ts` says who writes what), and the
 * core that fits the source: the element itself, media-source buffers, or WebRTC. For buffers
 * `stream/` requests the bytes through `net/`, sends them through the media pipeline and follows the
 * live edge; `abr/` chooses among levels. Everything that happens travels on one bus (`bus/`), where
 * `fallback/` hears of errors first, and `stats/` makes reports of the rest.
 */

export { LogLevel } from "#logging";
export {
  AbstractDestroyable,
  CanvasContextType,
  CodecType,
  Decoder,
  DemuxerType,
  DestroyableList,
  ErrorDetails,
  ErrorTypes,
  HttpRangeType,
  KEvents,
  LiveShiftType,
  MediaBox,
  StereoType,
  VideoDecBlockPolicy,
  VideoDropFramePolicy,
  VideoRendererType,
  WasmDecoder,
} from "#player/base";
export { AbrAlgorithmType } from "./abr/abr-config.ts";
export type {
  AudioTrackInfo,
  LevelSwitchData,
  ManifestParsedData,
  Report,
} from "./bus/kernel-events.ts";
export type { MediaInfoReport } from "./bus/media-info.ts";
export { Events, type PublicEvents } from "./bus/public-events.ts";
export { ReportTypes } from "./bus/report-types.ts";
export type { KernelConfig, KernelOptions } from "./context/config.ts";
export { InstanceCounter } from "./context/instance-id.ts";
export { createKernel, VeskPlayerKernel, VeskPlayerKernel as default } from "./kernel.ts";
export { DownloadStatus } from "./net/download-report.ts";
export type { LevelInfo, LevelTimeInfo } from "./source/level.ts";
export type { KernelSource } from "./source/media-desc.ts";
export { readWebVttTime } from "./stream/webvtt.ts";
