/**
 * The media pipeline: any stream in, segments for the browser's media-source buffers out.
 *
 *   bytes -> demux/dispatcher -> a demuxer -> audio and video track -> remux/remuxer -> events
 *
 * The dispatcher gathers pushed bytes, decrypts them (`crypto/`) and picks a demuxer by the first
 * ones. The demuxer reads codec configurations with the parsers of `codecs/`, and collects samples
 * in the two tracks of `records/tracks`. The remuxer puts them on one timeline and writes
 * fragmented MP4, or hands out access units for software decoding. `records/payloads` lists what
 * comes out. `worker/` runs all of it off the page's thread.
 *
 * The player's other folders also take the engine's vocabulary (`vocab/`) and base classes
 * (`base/`) from here.
 */

export {
  createWorkerLogger,
  DEFAULT_LOG_LEVEL,
  DefaultLogger,
  Logger,
  LogLevel,
  type LogSink,
  printVersion,
  replayWorkerLog,
  VeskLocalStorage,
  type WorkerLogRecord,
  WorkerLogSink,
} from "#logging";
export { AbstractDestroyable, type Destroyable, DestroyableList } from "./base/destroyable.ts";
export { EngineEmitter } from "./base/emitter.ts";
export { type BrowserInfo, parseUserAgent, UserAgentInfo } from "./base/user-agent.ts";
export { vvcChromaFormatName, vvcLevelName, vvcProfileName } from "./codecs/vvc/names.ts";
export { DemuxerInline } from "./demux/dispatcher.ts";
export { buildVideoFrameList, KeyframeIndex } from "./demux/keyframe-index.ts";
export { ChunkQueue } from "./io/chunk-queue.ts";
export { binarySearch, type SearchComparator } from "./io/search.ts";
export * from "./io/timescale.ts";
export type * from "./records/payloads.ts";
export type * from "./records/samples.ts";
export type * from "./records/settings.ts";
export * from "./records/tracks.ts";
export * from "./records/worker-messages.ts";
export type * from "./records/yuv-frame.ts";
export { AudioHelper } from "./remux/fill/audio-helper.ts";
export { SilentAudioFiller } from "./remux/fill/silent-audio-filler.ts";
export { Remuxer } from "./remux/remuxer.ts";
export type { AspectRatio } from "./vocab/aspect-ratio.ts";
export { exposesCodecInfo, isHevcLike, isVvcLike } from "./vocab/codec-family.ts";
export {
  type ColorInfo,
  ColorPrimaries,
  ColorRange,
  ColorSpace,
  ColorTransferCharacteristic,
  describeColorInfo,
  sameColorInfo,
} from "./vocab/color.ts";
export { EngineConstants } from "./vocab/constants.ts";
export * from "./vocab/enums.ts";
export * from "./vocab/errors.ts";
export { KEvents } from "./vocab/events.ts";
export * from "./vocab/pixel-format.ts";
export { createEngineWorker, MuxWorker, TickWorker } from "./worker/create-engine-worker.ts";
export { WorkerClock } from "./worker/worker-clock.ts";
