import { Logger } from "#logging";
import { CodecType, EngineEmitter, type ErrorRecord, KEvents, RawDataType } from "#player/base";
import { AacParser } from "../pipeline/codecs/aac/aac-parser.ts";
import type {
  AudioSegment,
  MediaSegment,
  ParsingInitSegmentPayload,
  PipelineEvents,
  RawVideoFramePayload,
  VideoSegment,
} from "../pipeline/records/payloads.ts";
import type { RemuxConfig, TypeSupported } from "../pipeline/records/settings.ts";
import {
  type AudioTrack,
  createAudioTrack,
  createVideoTrack,
  type VideoTrack,
} from "../pipeline/records/tracks.ts";
import { Remuxer } from "../pipeline/remux/remuxer.ts";
import type { CutSamples } from "./cut-samples.ts";

/** A remuxer, and everything that it put out. */
export interface Collector {
  remuxer: Remuxer;
  inits: ParsingInitSegmentPayload["tracks"][];
  segments: MediaSegment[];
  raw: RawVideoFramePayload[];
  errors: ErrorRecord[];
}

export function createCollector(
  config: Partial<RemuxConfig> = {},
  supported: TypeSupported = {},
  vendor = "",
): Collector {
  const emitter = new EngineEmitter<PipelineEvents>();
  const settings = { maxAudioFramesDrift: 5, maxRemuxBufferSec: 10, ...config };
  const remuxer = new Remuxer(new Logger(), emitter, settings, supported, vendor);
  const collector: Collector = { remuxer, inits: [], segments: [], raw: [], errors: [] };
  emitter.on(KEvents.PARSING_INIT_SEGMENT, ({ tracks }) => collector.inits.push(tracks));
  emitter.on(KEvents.PARSING_DATA, ({ segments }) => collector.segments.push(...segments));
  emitter.on(KEvents.ERROR, (error) => collector.errors.push(error));
  emitter.on(KEvents.RAW_DATA, (payload) => {
    if (payload.type === RawDataType.videoFrame) collector.raw.push(payload);
  });
  return collector;
}

export function videoOf(segments: MediaSegment[]): VideoSegment[] {
  return segments.filter((segment) => segment.type === "video");
}

export function audioOf(segments: MediaSegment[]): AudioSegment[] {
  return segments.filter((segment) => segment.type === "audio");
}

export function aacTrack(timescale = 48000, sampleingIndex = 3): AudioTrack {
  const track = createAudioTrack(0, timescale);
  const config = { objectType: 2, sampleingIndex, chanelConfig: 2 };
  AacParser.updateAACTrack(new Logger(), track, config, "");
  track.codecType = CodecType.aac;
  track.active = true;
  return track;
}

export function h264Track(timescale: number, decConf: Uint8Array): VideoTrack {
  const track = createVideoTrack(0, timescale);
  Object.assign(track, {
    decConf,
    active: true,
    codec: "avc1.64001e",
    codecType: CodecType.h264,
    codedWidth: 640,
    codedHeight: 360,
  });
  return track;
}

/** Feeds the samples in batches of so many seconds. */
export function remuxAll(
  { remuxer }: Pick<Collector, "remuxer">,
  source: CutSamples,
  batchSeconds: number,
  audioTrack = aacTrack(source.audioTimescale),
  videoTrack = h264Track(source.videoTimescale, source.decConf),
): void {
  const audio = [...source.audio];
  const video = [...source.video];
  for (let end = batchSeconds, contiguous = false; audio.length + video.length > 0; ) {
    const until = (timescale: number) => (sample: { dts: number }) => sample.dts >= end * timescale;
    audioTrack.samples.push(...takeUntil(audio, until(source.audioTimescale)));
    videoTrack.samples.push(...takeUntil(video, until(source.videoTimescale)));
    const isLast = audio.length + video.length === 0;
    remuxer.remux(audioTrack, videoTrack, 0, contiguous, false, isLast);
    contiguous = true;
    end += batchSeconds;
  }
}

function takeUntil<Item>(list: Item[], isBehind: (item: Item) => boolean): Item[] {
  const end = list.findIndex(isBehind);
  return list.splice(0, end < 0 ? list.length : end);
}
