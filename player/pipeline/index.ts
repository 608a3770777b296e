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
 */

export { HevcNalType, VvcNalType } from "./codecs/shared/unit-types.ts";
export { vvcChromaFormatName, vvcLevelName, vvcProfileName } from "./codecs/vvc/names.ts";
export { decryptInitSegment } from "./crypto/init-segment.ts";
export { Mp4BoxReader } from "./demux/mp4/box-reader.ts";
export { buildVideoFrameList, KeyframeIndex } from "./demux/shared/keyframe-index.ts";
export type * from "./records/payloads.ts";
export type * from "./records/samples.ts";
export type * from "./records/settings.ts";
export * from "./records/tracks.ts";
export * from "./records/worker-messages.ts";
export type * from "./records/yuv-frame.ts";
export { AudioHelper } from "./remux/fill/audio-helper.ts";
export { SilentAudioFiller } from "./remux/fill/silent-audio-filler.ts";
export { Remuxer } from "./remux/remuxer.ts";
export { createEngineWorker, MuxWorker, TickWorker } from "./worker/create-engine-worker.ts";
export { createMuxCommands } from "./worker/mux-commands.ts";
